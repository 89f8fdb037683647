#include "game/autoplay/service_steps.h"

#include "core/player_prefs_controller.h"
#include "core/remote/my_firebase_remote_config.h"
#include "platform/base/calendar.h"
#include "platform/base/number_text.h"
#include "platform/services/simulation.h"
#include "publisher_sdk/ads_controller.h"

namespace kv {
namespace {

bool MoveCalendar(std::string_view amount, std::string_view unit) {
    constexpr std::pair<std::string_view, double> kUnits[] = {
        {"second", 1.}, {"minute", 60.}, {"hour", 3600.}, {"day", 86400.}};
    const std::optional<double> count = ParseDouble(amount);
    if (unit.ends_with('s')) unit.remove_suffix(1);
    for (const auto& [name, seconds] : kUnits) {
        if (!count || name != unit) continue;
        Calendar::Set(Calendar::Now().PlusSeconds(*count * seconds));
        return true;
    }
    return false;
}

template <class Value>
bool With(const std::optional<Value>& value, auto use) {
    if (value) use(*value);
    return value.has_value();
}

std::optional<bool> ParseSwitch(std::string_view word) {
    return word == "on" || word == "off" ? std::optional(word == "on") : std::nullopt;
}

bool TellStore(std::string_view word) {
    if (word == "pay") {
        Simulation::PayDeferredPurchases();
    } else if (word == "unsubscribe") {
        Simulation::CancelSubscriptions();
    } else {
        return With(ParseSwitch(word), [](bool on) { Simulation::storeAnswers = on; });
    }
    return true;
}

bool SwitchBannerOn() {
    if (AdsController::inst == nullptr) return false;
    PlayerPrefsController::bannerActivated = true;
    MyFirebaseRemoteConfig::show_banner_in_menu = true;
    AdsController::inst->ShowBanner();
    return true;
}

}  // namespace

bool TakeServiceStep(std::string_view verb, std::span<const std::string_view> arguments) {
    if (verb == "banner" && arguments.empty()) return SwitchBannerOn();
    if (verb == "calendar" && arguments.size() == 2) return MoveCalendar(arguments[0], arguments[1]);
    if (arguments.size() != 1) return false;

    const std::string_view word = arguments[0];
    if (verb == "calendar") return With(DateTime::FromIsoText(std::string(word) + "T12:00:00"), Calendar::Set);
    if (verb == "ad") return With(ParseEnum<AdOutcome>(word), Simulation::NextAd);
    if (verb == "ads") return With(ParseEnum<AdSupply>(word), Simulation::SetAdSupply);
    if (verb == "purchase") return With(ParseEnum<PurchaseOutcome>(word), Simulation::NextPurchase);
    if (verb == "store") return TellStore(word);
    if (verb == "fetch") return With(ParseEnum<FetchOutcome>(word), [](FetchOutcome day) { Simulation::fetch = day; });
    return verb == "network" && With(ParseSwitch(word), [](bool on) { Simulation::reachable = on; });
}

}  // namespace kv
