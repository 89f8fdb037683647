#pragma once

#include "platform/scene/component.h"

namespace kv {

// Fetches the remote values once, fills RemoteConfigValues and raises its `received`. Nothing waits
// for it, and nothing is tried again.
class FirebaseManager : public Component {
public:
    void OnFirstFrame() override;
};

}  // namespace kv
