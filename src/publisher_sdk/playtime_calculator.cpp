#include "publisher_sdk/playtime_calculator.h"

#include "core/saturating.h"
#include "platform/storage/preferences.h"
#include "publisher_sdk/quellory_sdk_settings.h"

namespace kv {

KV_COMPONENT(PlaytimeCalculator);

PerRun<PlaytimeCalculator::SinceLevelStart> PlaytimeCalculator::sinceLevelStart;

void PlaytimeCalculator::OnCreate() {
    constexpr std::string_view kSessionKey = "sessionNumber";
    sessionNumber = TruncateToInt(Preferences::GetFloat(kSessionKey));
    if (QuellorySDKSettings::inst == nullptr || !QuellorySDKSettings::inst->AdjustBasic) return;
    sessionNumber = SaturatingAdd(sessionNumber, 1);
    Preferences::SetFloat(kSessionKey, static_cast<float>(*sessionNumber));
    outsideLevelsSince = Calendar::Now();
}

}  // namespace kv
