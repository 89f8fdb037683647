#pragma once

#include "platform/scene/component.h"

namespace kv {

// The publisher's switches and tokens. Without one in the scene, every service is off.
class QuellorySDKSettings : public Component {
public:
    static inline Ref<QuellorySDKSettings> inst;

    // scene
    bool Firebase = true;     // remote values are fetched
    bool AdjustBasic = true;  // sessions are counted, and levels reported
    std::string adjustLevelDataStartEventToken;
    std::string adjustLevelDataCompleteEventToken;
    Json customRemoteConfig;  // defaults by key, beside the built-in ones

    void Describe(auto& fields) {
        KV_FIELDS(Firebase, AdjustBasic, adjustLevelDataStartEventToken, adjustLevelDataCompleteEventToken,
                  customRemoteConfig);
    }
    void OnLoaded(Reader&) override { inst = this; }
};

}  // namespace kv
