#include "platform/services/offline_services.h"

#include <cmath>

#include "platform/base/calendar.h"
#include "platform/base/journal.h"
#include "platform/base/number_text.h"
#include "platform/storage/disk.h"

namespace kv {
namespace {

std::optional<std::string> AsText(const Json& value) {
    if (value.IsNone()) return std::nullopt;
    return value.IsText() ? value.Text() : value.Compact();
}

std::optional<double> AsNumber(const Json& value) {
    return value.IsNumber() ? value.Number() : ParseDouble(value.Text());
}

std::optional<std::int64_t> AsInteger(const Json& value) {
    constexpr double kBeyondInt64 = 0x1p63;
    if (value.IsInteger()) return value.Integer();
    const std::optional<double> number = AsNumber(value);
    if (!number || std::abs(*number) >= kBeyondInt64) return std::nullopt;
    return static_cast<std::int64_t>(*number);
}

std::optional<bool> AsBool(const Json& value) {
    const std::optional<std::string> text = AsText(value);
    if (text == "true" || text == "True" || text == "1") return true;
    if (text == "false" || text == "False" || text == "0") return false;
    return std::nullopt;
}

void Send(Journal::Kind service, std::string_view name, std::string_view detail) {
    Journal::Note(service, name, detail);
    std::string line = Calendar::Now().IsoText() + " " + ToText(service) + " " + std::string(name);
    if (!detail.empty()) line.append(": ").append(detail);
    Disk::Current().AppendLine(kEventsFile, line);
}

}  // namespace

void OfflineVibrator::Vibrate(std::int64_t milliseconds) {
    Journal::Note(Journal::Kind::VIBRATION, {}, {}, {static_cast<float>(milliseconds)});
}

void OfflineRemoteConfig::SetDefaults(Json valuesByKey, Action done) {
    defaults = std::move(valuesByKey);
    Services::HandOver(std::move(done));
}

void OfflineRemoteConfig::FetchAndActivate(std::function<void(bool succeeded)> done) {
    Services::HandOver([this, answer = std::move(done)] { answer(Fetch()); });
}

bool OfflineRemoteConfig::Fetch() {
    const std::optional<std::string> text = Disk::Current().ReadFile(kRemoteValuesFile);
    if (!text) return false;
    std::string problem = "it must be one object";
    fetched = Json::Parse(*text, &problem).value_or(Json());
    if (!fetched.IsMap()) Log::Warning(std::string(kRemoteValuesFile) + ": " + problem);
    return fetched.IsMap();
}

template <class T>
T OfflineRemoteConfig::Get(std::string_view key, std::optional<T> (*read)(const Json&)) const {
    return read(fetched[key]).value_or(read(defaults[key]).value_or(T{}));
}

std::string OfflineRemoteConfig::GetText(std::string_view key) const { return Get(key, AsText); }
bool OfflineRemoteConfig::GetBool(std::string_view key) const { return Get(key, AsBool); }
std::int64_t OfflineRemoteConfig::GetInteger(std::string_view key) const { return Get(key, AsInteger); }
double OfflineRemoteConfig::GetNumber(std::string_view key) const { return Get(key, AsNumber); }

void OfflineAnalytics::LogEvent(std::string_view name) { Send(Journal::Kind::ANALYTICS, name, {}); }

void OfflineAnalytics::LogProgression(std::string_view status, std::string_view levelName) {
    Send(Journal::Kind::PROGRESSION, levelName, status);
}

void OfflineAttribution::Track(std::string_view token, const Parameters& parameters) {
    std::string detail;
    for (const auto& [name, value] : parameters) detail += (detail.empty() ? "" : ", ") + name + "=" + value;
    Send(Journal::Kind::ATTRIBUTION, token, detail);
}

}  // namespace kv
