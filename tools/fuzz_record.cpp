// Damages the player's record in every way it can think of, starts the game's core on it, and checks
// what must hold whatever lies in the store.
//
//     fuzz_record [--seconds N] [--seed S]
//
// A failure names its round: given as the seed, it is the first round of the next run.
#include <unistd.h>

#include <cfloat>
#include <chrono>
#include <climits>
#include <cstdio>
#include <filesystem>
#include <fstream>

#include "../tests/core/golden_records.h"
#include "core/remote/my_firebase_remote_config.h"
#include "platform/base/journal.h"
#include "platform/engine.h"
#include "platform/storage/disk.h"
#include "platform/storage/preferences.h"

namespace kv {
namespace {

namespace fs = std::filesystem;
using Prefs = PlayerPrefsController;

constexpr std::string_view kRemoteValues =
    R"({"damage_grow_every_level":7,"revive_price_cores":30,"win_reward_screen_option":1,"show_banner_in_menu":true,)"
    R"("int_grace_level":6,"upgrade_costs":"{\"start_amount\":100}","limiters_enemy_damage":{"easy_mission":0.3}})";

void Check(bool holds, const std::string& promise) {
    if (!holds) throw std::runtime_error(promise);
}

class Vandal {
public:
    explicit Vandal(std::uint64_t seed) : random(seed) {}

    bool OneIn(int odds) { return random.Range(0, odds) == 0; }

    StoredValue Damage(const StoredValue& value) {
        if (const auto* text = std::get_if<std::string>(&value); text != nullptr && !OneIn(8)) return DamageText(*text);
        if (OneIn(6)) return DamageText("12");
        if (std::holds_alternative<float>(value) || OneIn(8))
            return Pick({NAN, INFINITY, -INFINITY, FLT_MAX, -1.f, FLT_TRUE_MIN});
        return Pick({INT_MIN, INT_MIN + 1, -2, -1, 0, 1, INT_MAX - 1, INT_MAX, random.Range(-100, 100'000)});
    }

    std::string DamageText(std::string text) {
        do {
            const std::size_t at = Below(text.size() + 1),
                              digits = Min(text.find_first_of("0123456789", at), text.size());
            switch (random.Range(0, 7)) {
                case 0: text.resize(at); break;
                case 1: text.erase(at, Below(8)); break;
                case 2: text.replace(at, 1, 1, static_cast<char>(Below(256))); break;
                case 3: text.insert(at, Token()); break;
                case 4: text.insert(at, OneIn(20) ? Repeated(Token(), 20'000) : text.substr(Below(at + 1), 40)); break;
                default: text.replace(digits, text.find_first_not_of("0123456789", digits) - digits, Token());
            }
        } while (OneIn(3));
        return text;
    }

    void DamageFile(const fs::path& path) {
        const std::size_t size = fs::file_size(path);
        if (OneIn(3)) return fs::resize_file(path, Below(size));
        std::fstream file(path, std::ios::in | std::ios::out | std::ios::binary);
        do {
            file.seekp(static_cast<std::streamoff>(Below(size))) << Repeated(Token(), 1 + Below(9));
        } while (OneIn(2));
    }

private:
    std::size_t Below(std::size_t limit) { return static_cast<std::size_t>(random.Range(0, static_cast<int>(limit))); }
    template <class T>
    T Pick(std::initializer_list<T> choices) {
        return choices.begin()[Below(choices.size())];
    }

    std::string Token() {
        return Pick({"2147483647", "-2147483648", "99999999999999999999",
                     "1e38",       "1e999",       "-1",
                     "0",          "nan",         "null",
                     "true",       "[]",          "{}",
                     "[",          "\"x\"",       ".",
                     ";",          "/",           " ",
                     "1.",         "🤖",        "\xF0\x9F"});
    }
    static std::string Repeated(const std::string& piece, std::size_t times) {
        std::string text;
        for (std::size_t i = 0; i < times; ++i) text += piece;
        return text;
    }

    RandomSource random;
};

// Something under every key there is.
StoredValues VeteranRecord(const std::vector<GoldenRecord>& accessors) {
    MemoryDisk disk;
    Engine engine({.disk = &disk});
    engine.Load("publisher");
    for (const GoldenJson& json : kGoldenJson) Preferences::SetText(json.key, json.text);
    for (const GoldenRecord& accessor : accessors) accessor.write(true);
    return disk.values;
}

void CheckStart(const StoredValues& found) {
    const std::pair<IntKey, int> mirrors[] = {{Prefs::LEVEL_KEY, Prefs::level},
                                              {Prefs::COINS_KEY, Prefs::coins},
                                              {Prefs::CORES_KEY, Prefs::cores},
                                              {Prefs::SKIPITS_KEY, Prefs::skipits},
                                              {Prefs::PLANET_POINTS_KEY, Prefs::medals}};
    for (const auto& [key, mirror] : mirrors) {
        const auto entry = found.find(key.name);
        const int* stored = entry != found.end() ? std::get_if<int>(&entry->second) : nullptr;
        Check(mirror >= 0 && mirror == key.Get(), std::string(key.name) + " is mirrored and not negative");
        Check(stored == nullptr || *stored < 0 || *stored == mirror, std::string(key.name) + " is kept");
    }
    Check(!Prefs::playerName->empty() && CharacterCount(*Prefs::playerName) <= 35, "the name has 1 to 35 characters");
    Check(std::isfinite(Prefs::upgradeWeakenBonus()) && Prefs::upgradeWeakenBonus() >= 0.f, "the bonus is a number");
    Check(
        MyFirebaseRemoteConfig::win_reward_screen_option >= 0 && MyFirebaseRemoteConfig::win_reward_screen_option <= 2,
        "the win screen's option is one of three");
    Check(std::isfinite(*MyFirebaseRemoteConfig::damage_grow_every_level), "the growth is a number");
}

void CheckMission() {
    const auto anyEnemy = [](int id) { return std::optional(MissionEnemy{id, id % 2 == 0}); };
    MissionDescription mission(2, 7, 3);
    if (Prefs::GetDataForPlanetMission(mission, anyEnemy)) {
        Prefs::AddPlanetMissionAttempts(mission);
        Prefs::SetDataForPlanetMission(mission, true);
        Check(Prefs::GetDataForPlanetMission(mission, anyEnemy),
              "a mission that was read can be written and read again");
    }
    mission.CalculateRelativeHardness(300, [](const MissionEnemy&, int&) {});
    Check(mission.currentRelativeHardness() >= 0.f && mission.currentRelativeHardness() <= 1.f,
          "the hardness lies in 0..1");
    mission.enemies.Drop();
    mission.enemies.Add({1});
    mission.SetMissionHardTypeAndLevel(mission.missionHardType, mission.missionHardLevel, true);
    Check(mission.missionHardLevel >= 1 && mission.coinsReward >= 50 && mission.coinsReward <= 225,
          "a mission has a level and a fair reward");
}

void CheckJson(const GoldenJson& json) {
    const auto rewritten = [&] {
        json.load();
        json.save();
        return Preferences::GetText(json.key);
    };
    const std::string once = rewritten();
    Check(Json::Parse(once).has_value() && rewritten() == once, std::string(json.key) + " is mended by one load");
}

void FuzzValues(Vandal& vandal, const StoredValues& veteran, const std::vector<GoldenRecord>& accessors) {
    MemoryDisk disk;
    disk.files["remote_values.json"] = vandal.DamageText(std::string(kRemoteValues));
    for (const auto& [key, value] : veteran) {
        if (!vandal.OneIn(10)) disk.values[key] = vandal.OneIn(2) ? vandal.Damage(value) : value;
    }
    const StoredValues found = disk.values;
    {
        Engine engine({.keepJournal = false, .disk = &disk});
        engine.Load("publisher");
        engine.StepFrames(5);
        CheckStart(found);
        CheckMission();
        for (const GoldenJson& json : kGoldenJson) CheckJson(json);
        for (const GoldenRecord& accessor : accessors) accessor.read();
        for (const GoldenRecord& accessor : accessors) accessor.write(true);
    }
    Engine restarted({.keepJournal = false, .disk = &disk});
    Prefs::Init();
    Check(Preferences::SaveCount() == 0, "the second start finds nothing to repair");
}

void FuzzFile(Vandal& vandal, const StoredValues& veteran, const fs::path& folder) {
    fs::remove_all(folder);
    {
        std::vector<Disk::Change> changes;
        for (const auto& [key, value] : veteran) changes.push_back({key, &value});
        const auto disk = OpenUserFolder(folder);
        disk->LoadValues();
        Check(disk->SaveValues(changes), "a new file can be written");
    }
    vandal.DamageFile(folder / "preferences.sqlite");
    int coins = 0;
    {
        Engine engine({.userFolder = folder});
        Prefs::Init();
        Prefs::AddCoins(1, false, false);
        coins = Prefs::coins;
    }
    Engine restarted({.userFolder = folder});
    Check(Prefs::COINS_KEY.Get() == coins, "what is earned after a damaged file is kept");
}

int Fuzz(int seconds, std::int64_t firstRound) {
    constexpr int kRoundsPerFile = 16;
    const std::vector<GoldenRecord> accessors = GoldenRecords::All();
    const StoredValues veteran = VeteranRecord(accessors);
    const fs::path folder = fs::temp_directory_path() / ("korvantis_fuzz_" + ToText(getpid()));
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(seconds);
    std::int64_t round = firstRound;
    try {
        do {
            Vandal vandal(static_cast<std::uint64_t>(round));
            if (vandal.OneIn(kRoundsPerFile))
                FuzzFile(vandal, veteran, folder);
            else
                FuzzValues(vandal, veteran, accessors);
            ++round;
        } while (std::chrono::steady_clock::now() < end);
    } catch (const std::exception& broken) {
        std::fprintf(stderr, "Round %s broke this promise: %s\n", ToText(round).c_str(), broken.what());
        return 1;
    }
    fs::remove_all(folder);
    std::printf("The record stood %s rounds of damage to its %zu keys\n", ToText(round - firstRound).c_str(),
                veteran.size());
    return 0;
}

}  // namespace
}  // namespace kv

int main(int argc, char** argv) {
    std::optional<int> seconds = 10;
    std::optional<std::int64_t> seed = 1;
    for (int i = 1; i < argc && seconds && seed; i += 2) {
        const std::string_view option = argv[i], value = i + 1 < argc ? argv[i + 1] : "";
        if (option == "--seed")
            seed = kv::ParseInt64(value);
        else
            seconds = option == "--seconds" ? kv::ParseInt(value) : std::nullopt;
    }
    if (!seconds || !seed) {
        std::fputs("usage: fuzz_record [--seconds N] [--seed S]\n", stderr);
        return 2;
    }
    kv::Log::SetEcho(kv::Log::Echo::NOTHING);
    return kv::Fuzz(*seconds, *seed);
}
