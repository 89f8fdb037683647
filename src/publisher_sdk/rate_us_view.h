#pragma once

#include "publisher_sdk/sdk_view.h"

namespace kv {

class Text;

// The publisher's own, plainer way of asking for a rating. The game uses RateUs.
class RateUsView : public SDKView {
public:
    static RateUsView* Create() { return FromTemplate("RateUsView")->Get<RateUsView>(); }

    // scene
    Image* appIcon = nullptr;
    Text* gameNameText = nullptr;
    std::vector<Object*> enabledStars;
    Button *submitButton = nullptr, *cancelButton = nullptr;

    void Describe(auto& fields) {
        Panel::Describe(fields);
        KV_FIELDS(appIcon, gameNameText, enabledStars, submitButton, cancelButton);
        KV_OPERATION(SetRate);
    }
    void OnCreate() override;

private:
    static constexpr int kMiddlingRate = 3;

    void SetRate(int stars);

    int rateValue = kMiddlingRate;
};

}  // namespace kv
