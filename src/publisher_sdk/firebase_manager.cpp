#include "publisher_sdk/firebase_manager.h"

#include "core/remote/remote_config_values.h"
#include "platform/base/calendar.h"
#include "platform/base/journal.h"
#include "platform/base/number_text.h"
#include "platform/services/services.h"
#include "publisher_sdk/quellory_sdk_settings.h"

namespace kv {
namespace {

Json Defaults(const QuellorySDKSettings& settings) {
    Json defaults = Json::Map();
    for (const char* key : {"int_grace_level", "int_grace_time", "int_sessions_grace", "cooldown_between_INTs",
                            "cooldown_after_RVs", "test_value"})
        defaults.Set(key, 0);
    defaults.Set("show_int_if_fail", false);
    defaults.Set("int_in_stage", false);
    defaults.Set("firebase_test", "firebase_test");
    defaults.Set("test_name", "value");
    defaults.Set("test_id", "value");
    defaults.Set("test_parameter", "grace");
    defaults.Set("is_baseline", true);
    for (const auto& [key, value] : settings.customRemoteConfig.Members()) defaults.Set(key, value);
    return defaults;
}

void CopyValues(const RemoteConfig& service) {
    using Values = RemoteConfigValues;
    Values::int_grace_time = service.GetNumber("int_grace_time");
    Values::int_grace_level = service.GetInteger("int_grace_level");
    Values::int_sessions_grace = service.GetNumber("int_sessions_grace");
    Values::cooldown_between_INTs = service.GetNumber("cooldown_between_INTs");
    Values::cooldown_after_RVs = service.GetNumber("cooldown_after_RVs");
    Values::show_int_if_fail = service.GetBool("show_int_if_fail");
    Values::int_in_stage = service.GetBool("int_in_stage");
    Values::player_health_multiplier = service.GetNumber("player_health_multiplier");
    Values::enemy_health_multiplier = service.GetNumber("enemy_health_multiplier");
    Values::upgrade_rv_tst = service.GetInteger("upgrade_rv_tst");
    Values::fea_daily_rewards = service.GetBool("fea_daily_rewards");
    Values::fea_calendar_challenges = service.GetBool("fea_calendar_challenges");
}

void OnFetched(bool succeeded) {
    Log::Info(succeeded ? "Fetch completed successfully!" : "Fetch encountered an error.");
    if (!succeeded) return Log::Info("Fetch failed for unknown reason");
    Log::Info("Remote data loaded and ready (last fetch time " + Calendar::Now().IsoText() + ").");
    CopyValues(Services::remoteConfig());
    RemoteConfigValues::received.Raise();
    RemoteConfigValues::received.Clear();
    Log::Info("___TimeShow: " + ToText(*RemoteConfigValues::cooldown_between_INTs));
}

}  // namespace

KV_COMPONENT(FirebaseManager);

void FirebaseManager::OnFirstFrame() {
    const QuellorySDKSettings* settings = QuellorySDKSettings::inst;
    if (settings == nullptr || !settings->Firebase) return;
    Services::remoteConfig().SetDefaults(Defaults(*settings), [] {
        Log::Info("Fetching data...");
        Services::remoteConfig().FetchAndActivate(OnFetched);
    });
}

}  // namespace kv
