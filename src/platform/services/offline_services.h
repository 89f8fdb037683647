#pragma once

#include "platform/services/services.h"

// The services of a machine without a network or a motor. What they are told goes into the journal.
namespace kv {

// Both in the user's folder.
inline constexpr std::string_view kRemoteValuesFile = "remote_values.json";  // one object; without it no fetch succeeds
inline constexpr std::string_view kEventsFile = "events.log";                // a line for each event sent

class OfflineVibrator final : public Vibrator {
public:
    void Vibrate(std::int64_t milliseconds) override;
};

class OfflineRemoteConfig final : public RemoteConfig {
public:
    void SetDefaults(Json valuesByKey, Action done) override;
    void FetchAndActivate(std::function<void(bool succeeded)> done) override;

    std::string GetText(std::string_view key) const override;
    bool GetBool(std::string_view key) const override;
    std::int64_t GetInteger(std::string_view key) const override;
    double GetNumber(std::string_view key) const override;

private:
    template <class T>
    T Get(std::string_view key, std::optional<T> (*read)(const Json&)) const;
    bool Fetch();

    Json defaults, fetched;
};

class OfflineAnalytics final : public Analytics {
public:
    void LogEvent(std::string_view name) override;
    void LogProgression(std::string_view status, std::string_view levelName) override;
};

class OfflineAttribution final : public Attribution {
public:
    void Track(std::string_view token, const Parameters& parameters) override;
};

}  // namespace kv
