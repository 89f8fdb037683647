// A restless finger plays the real game for an hour of game time, through uneven frames and sudden
// kills of the program. It fails on a state that cannot be left, a lost coin or an error in the log.
// With an even seed it begins late in the game, and the calendar jumps between its runs.
//
//     restless [SEED [MINUTES]]

#include <cstdio>
#include <fstream>

#include "core/player_prefs_controller.h"
#include "equipment/equip_slots_controller.h"
#include "game/autoplay/restless_finger.h"
#include "game/autoplay/sample_record.h"
#include "game/autoplay/scripted_player.h"
#include "game/game_manager.h"
#include "platform/base/calendar.h"
#include "platform/base/journal.h"
#include "platform/base/number_text.h"
#include "platform/engine.h"
#include "platform/storage/disk.h"
#include "platform/storage/preferences.h"
#include "presentation/kit/panel.h"
#include "ui/options/menu_options_and_pause.h"

namespace kv {
namespace {

constexpr float kLongestState = 900.f;  // real seconds
constexpr double kHour = 3600.;
constexpr int kGear[] = {1, 2, 3, 4, 5, 6, 1000, 1001, 1002, 2001, 2002, 2003, 3000, 3003, 4000, 4002};

void Require(bool holds, const std::string& complaint) {
    if (!holds)
        throw std::runtime_error(complaint + " (at " + FixedText(Time::RealTime(), 1) + " s of its run, level " +
                                 ToText(*PlayerPrefsController::level) + ")");
}

std::string PeakMemory() {
    std::ifstream status("/proc/self/status");
    for (std::string line; std::getline(status, line);) {
        if (line.starts_with("VmHWM:")) return ToText(ParseInt(Split(line, " \t").at(1)).value_or(0) / 1024) + " MB";
    }
    return "unknown";
}

std::string OpenPanelNames() {
    std::string names;
    for (const Panel* panel : Engine::Current().Root()->GetAllInChildren<Panel>()) {
        if (panel->IsMenuActive()) names += " " + std::string(panel->Type().name) + "=" + ToText(panel->State());
    }
    return names;
}

class Ordeal {
public:
    explicit Ordeal(std::uint64_t seed) : chance(seed), late(seed % 2 == 0) {}

    void Last(float seconds) {
        while (played < seconds) PlayOneRun(Min(seconds - played + 1.f, chance.Range(5.f, 1200.f)));
        std::printf("%.0f minutes in %d runs: %d wins, %d losses, %d coins, at most %s of memory\n",
                    static_cast<double>(played / 60.f), runs, wins, losses, coins, PeakMemory().c_str());
    }

private:
    void PlayOneRun(float seconds) {
        Engine engine({.seed = NewSeed(), .disk = &disk});
        if (late) runs == 0 ? BeginLate() : Calendar::Set(today = today.PlusSeconds(chance.Range(-1, 40) * kHour));
        engine.Load("game");
        // The coins of a box that was still open are paid at the start.
        Require(PlayerPrefsController::coins >= coins, "coins were lost over a restart");
        Require(PlayerPrefsController::level == level, "the level changed over a restart");
        coins = PlayerPrefsController::coins;
        if (++runs > 1) ChangeGear();

        std::optional<RestlessFinger> finger(NewSeed());
        while (Time::RealTime() < seconds) Step(engine);

        if (chance.Range(0, 2) == 0) {
            finger.reset();
            RequireWayOut(engine);
        }
        played += Time::RealTime();
        enteredAt = 0.f;
        Preferences::SimulateKill();
    }

    void BeginLate() {
        WriteWellFilledRecord();
        Preferences::Save();
        level = PlayerPrefsController::LEVEL_KEY.Get();
        today = Calendar::Now();
    }

    void ChangeGear() {
        for (int pieces = chance.Range(0, 4); pieces > 0; --pieces) {
            EquipSlotsController::inst->OwnAndWear(kGear[chance.Range(0, static_cast<int>(std::size(kGear)))]);
        }
    }

    // Whatever the finger has done, somebody who knows the game must get through the next battle.
    void RequireWayOut(Engine& engine) {
        Step(engine);                           // the finger lifts
        MenuOptionsAndPause::inst->HideDown();  // a scripted player leaves a pause alone
        const ScriptedPlayer player(ScriptedPlayer::Skill::STRONG);
        const int battlesBefore = wins + losses;
        while (wins + losses == battlesBefore || GameState::current != GameStateType::PREPARE) Step(engine);
    }

    void Step(Engine& engine) {
        const GameStateType before = GameState::current;
        const int purseBefore = coins;
        engine.Step(chance.Range(0, 200) == 0 ? chance.Range(0.001f, 0.6f) : Engine::kFrame);
        const GameStateType now = GameState::current;
        if (now != before) OnEntered(now);

        // The menus pay and take. A fight leaves the purse alone, and a win fills it, unless it is a challenge's.
        coins = PlayerPrefsController::coins;
        if (now == GameStateType::ACTIVE && before == now) Require(coins >= purseBefore, "a fight took coins");
        if (now == GameStateType::LEVEL_COMPLETE && before != now)
            Require((coins > purseBefore) != GameState::lastBattleIsChallenge, "a win did not pay as it should");
        if (Time::RealTime() > enteredAt + kLongestState)
            Require(false, "the game does not leave " + ToText(now) + "; open:" + OpenPanelNames());
        for (const Journal::Entry& entry : Journal::Entries()) {
            if (entry.kind == Journal::Kind::ERROR) Require(false, "an error was logged: " + entry.text);
        }
        Journal::Clear();
    }

    void OnEntered(GameStateType state) {
        enteredAt = Time::RealTime();
        if (state == GameStateType::LEVEL_COMPLETE) {
            ++wins;
            if (!GameState::lastBattleIsPVP && !GameState::lastBattleIsChallenge) ++level;
        } else if (state == GameStateType::LEVEL_LOST) {
            ++losses;
        }
    }

    std::uint64_t NewSeed() { return static_cast<std::uint64_t>(chance.Range(1, 1 << 30)); }

    RandomSource chance;
    const bool late;
    MemoryDisk disk;
    float played = 0.f, enteredAt = 0.f;
    int runs = 0, wins = 0, losses = 0, coins = 0;
    int level = 1;
    DateTime today;
};

}  // namespace
}  // namespace kv

int main(int argc, char** argv) {
    const int seed = argc > 1 ? kv::ParseInt(argv[1]).value_or(1) : 1;
    const float minutes = argc > 2 ? kv::ParseFloat(argv[2]).value_or(60.f) : 60.f;
    try {
        kv::Ordeal(static_cast<std::uint64_t>(seed)).Last(60.f * minutes);
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "restless, seed %d: %s\n", seed, error.what());
        return 1;
    }
}
