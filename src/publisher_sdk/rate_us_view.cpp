#include "publisher_sdk/rate_us_view.h"

#include "platform/interface/button.h"
#include "platform/interface/image.h"
#include "platform/interface/text.h"
#include "platform/services/desktop_programs.h"
#include "platform/services/services.h"
#include "publisher_sdk/quellory_sdk_settings.h"

namespace kv {

KV_COMPONENT(RateUsView);

void RateUsView::OnCreate() {
    appIcon->sprite = QuellorySDKSettings::Load().appIcon;
    gameNameText->text = "Enjoying " + std::string(Services::kProductName);
    SetRate(kMiddlingRate);
    cancelButton->onClick.Connect(this, [this] { Close(); });
    submitButton->onClick.Connect(this, [this] {
        Close();
        if (rateValue > kMiddlingRate) OpenAddress(QuellorySDKSettings::Load().googlePlayLink);
    });
    Panel::OnCreate();
}

void RateUsView::SetRate(int stars) {
    rateValue = stars;
    for (int number = 1; Object * star : enabledStars) star->SetActive(number++ <= stars);
}

}  // namespace kv
