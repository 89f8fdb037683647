#pragma once

#include <optional>

#include "core/remote/remote_config_values.h"
#include "platform/base/json.h"
#include "platform/scene/component.h"

namespace kv {

// Fetches the remote values once and fills RemoteConfigValues. Nothing waits for it, and nothing is tried again.
// It also joins the messaging topic and reports a running A/B test.
class FirebaseManager : public Component {
public:
    static constexpr Signal<>& OnRemoteConfigValuesReceived = RemoteConfigValues::received;
    static inline PerRun<bool> IsInitialized;
    static std::optional<Json> Defaults();  // of what it fetches; none if a name stands twice

private:
    void OnCreate() override;
    void OnFirstFrame() override;
    void OnValuesReceived();
};

}  // namespace kv
