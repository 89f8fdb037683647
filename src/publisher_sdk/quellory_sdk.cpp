#include "publisher_sdk/quellory_sdk.h"

#include "platform/base/journal.h"
#include "platform/base/number_text.h"
#include "platform/services/services.h"
#include "publisher_sdk/playtime_calculator.h"
#include "publisher_sdk/quellory_sdk_settings.h"

namespace kv {
namespace {

using Playtime = PlaytimeCalculator;
using Settings = QuellorySDKSettings;

constexpr const char* kSdkVersion = "1.3.9";

std::string WholeSeconds(double seconds) { return ToText(RoundToInt(static_cast<float>(seconds))); }

void Report(std::string Settings::*token, const Attribution::Parameters& parameters, LevelStatus status, int level) {
    const Settings* settings = Settings::inst;
    if (settings != nullptr && settings->AdjustBasic) Services::attribution().Track(settings->*token, parameters);
    Services::analytics().LogProgression(EnumName(status), "level" + PaddedText(level, 4));
}

}  // namespace

KV_COMPONENT(QuellorySDKSettings);

void QuellorySDK::SendLevelDataStartEvent(int leveNumberStart, int coinsAmount, std::string_view purchaseIDs) {
    const Playtime::SinceLevelStart counted = std::exchange(*Playtime::sinceLevelStart, {});
    Playtime::levelStartDateTime = Calendar::Now();
    Attribution::Parameters parameters{
        {"level_number_start", ToText(leveNumberStart)},
        {"interstitialCalled", ToText(counted.interstitialCalled)},
        {"interstitialsShow", ToText(counted.interstitialsShow)},
        {"interstitialsComplete", ToText(counted.interstitialsComplete)},
        {"rewardedVideoData", counted.rewardedVideoData},
        {"time_in_store", WholeSeconds(counted.secondsInStore)},
        {"not_level_time", WholeSeconds(Calendar::Now().SecondsSince(Playtime::outsideLevelsSince))},
        {"coins_amount", ToText(coinsAmount)},
        {"last_purchase_ID", std::string(purchaseIDs)},
    };
    if (Playtime::sessionNumber == 1) parameters.emplace_back("quellory_sdk_version", kSdkVersion);
    Report(&Settings::adjustLevelDataStartEventToken, parameters, LevelStatus::start, leveNumberStart);
    Log::Info("Level Event: Level data start event was sent");
}

void QuellorySDK::SendLevelDataCompleteEvent(LevelStatus status, int levelNumber, LevelResult result, bool if_continue,
                                             int coinsAmount, int moves) {
    Playtime::outsideLevelsSince = Calendar::Now();
    Attribution::Parameters parameters{
        {"status", ToText(status)},
        {"level_number_end", ToText(levelNumber)},
        {"result", ToText(result)},
        {"level_playtime", WholeSeconds(std::abs(Calendar::Now().SecondsSince(Playtime::levelStartDateTime)))},
        {"if_continue", ToText(if_continue)},
        {"coins_amount", ToText(coinsAmount)},
    };
    if (moves >= 0) parameters.emplace_back("moves", ToText(moves));
    Report(&Settings::adjustLevelDataCompleteEventToken, parameters, status, levelNumber);
    Log::Info("Level Event: Level data complete event was sent");
}

}  // namespace kv
