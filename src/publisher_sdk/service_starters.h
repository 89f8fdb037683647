#pragma once

#include "platform/scene/component.h"

// Each of these starts one outside service, or removes its own object if the settings have that service off.
namespace kv {

class AttributionStarter : public Component {
    void OnCreate() override;
};

class FacebookManager : public Component {
    void OnCreate() override;
};

class GameAnalyticsManager : public Component {
    void OnFirstFrame() override;
};

// The place for an auction of the publisher's own. It holds none: the mediation service decides.
class InternalBidding : public Component {};

// Stands in the game scene. Where that is started without the first scene, it starts the services at once.
class SDKRootFallback : public Component {
    void OnCreate() override;
};

// Marks the object on which all of the publisher's services live.
class SDKRoot : public Component {
public:
    static inline Ref<SDKRoot> inst;  // once it has been switched on

private:
    void OnCreate() override { inst = this; }
};

}  // namespace kv
