#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "platform/base/json.h"
#include "platform/base/signal.h"

// What lies outside the game. Behind each interface stands a service that works offline.
namespace kv {

class Vibrator {
public:
    virtual ~Vibrator() = default;
    virtual void Vibrate(std::int64_t milliseconds) = 0;
};

// Values that the publisher may change without an update. Answers come between frames, never inside the call.
class RemoteConfig {
public:
    virtual ~RemoteConfig() = default;

    virtual void SetDefaults(Json valuesByKey, Action done) = 0;  // replaces the former defaults
    virtual void FetchAndActivate(std::function<void(bool succeeded)> done) = 0;

    // The fetched value if it can be read as that kind, else the default, else zero or empty.
    virtual std::string GetText(std::string_view key) const = 0;
    virtual bool GetBool(std::string_view key) const = 0;
    virtual std::int64_t GetInteger(std::string_view key) const = 0;
    virtual double GetNumber(std::string_view key) const = 0;
};

class Analytics {
public:
    virtual ~Analytics() = default;
    virtual void LogEvent(std::string_view name) = 0;
    virtual void LogProgression(std::string_view status, std::string_view levelName) = 0;
};

class Attribution {
public:
    using Parameters = std::vector<std::pair<std::string, std::string>>;  // names and values, in order

    virtual ~Attribution() = default;
    // The journal's detail reads "name=value, name=value".
    virtual void Track(std::string_view token, const Parameters& parameters) = 0;
};

// The services of this run.
namespace Services {

Vibrator& vibrator();
RemoteConfig& remoteConfig();
Analytics& analytics();
Attribution& attribution();
std::string_view AppVersion();

void DeliverResults();  // for the engine

// For a service: has the action run before the next frame.
void HandOver(Action result);

}  // namespace Services
}  // namespace kv
