// A restless finger plays the real game for an hour of game time, through uneven frames and sudden
// kills of the program. It fails on a state that cannot be left, a lost coin or an error in the log.
//
//     restless [SEED [MINUTES]]

#include <cstdio>
#include <fstream>

#include "core/player_prefs_controller.h"
#include "equipment/equip_slots_controller.h"
#include "game/autoplay/restless_finger.h"
#include "game/autoplay/scripted_player.h"
#include "game/game_manager.h"
#include "game/states/gst_level_lost.h"
#include "game/states/gst_lvl_complete.h"
#include "map/mm_btn_missions.h"
#include "platform/base/journal.h"
#include "platform/base/number_text.h"
#include "platform/engine.h"
#include "platform/storage/disk.h"
#include "platform/storage/preferences.h"
#include "ui/options/menu_options_and_pause.h"

namespace kv {
namespace {

constexpr float kLongestState = 900.f;  // real seconds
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

class Ordeal {
public:
    explicit Ordeal(std::uint64_t seed) : chance(seed) {}

    void Last(float seconds) {
        while (played < seconds) PlayOneRun(Min(seconds - played + 1.f, chance.Range(5.f, 1200.f)));
        std::printf("%.0f minutes in %d runs: %d wins, %d losses, %d coins, at most %s of memory\n",
                    static_cast<double>(played / 60.f), runs, wins, losses, coins, PeakMemory().c_str());
    }

private:
    void PlayOneRun(float seconds) {
        Engine engine({.seed = NewSeed(), .disk = &disk});
        engine.Load("game");
        Require(PlayerPrefsController::coins == coins, "coins changed over a restart");
        Require(PlayerPrefsController::level == 1 + wins, "the level changed over a restart");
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

        // From the map on, missions pay their own sums, and the menus pay and take: only a fight may not.
        if (wins >= MM_Btn_Missions::UNLOCK_PLANETS_AFTER_LVL && now != GameStateType::ACTIVE) {
            if (now == GameStateType::LEVEL_COMPLETE && now != before)
                Require(PlayerPrefsController::coins > purseBefore, "a win paid nothing");
            coins = PlayerPrefsController::coins;
        }
        if (now == GameStateType::LEVEL_LOST && !retryPaid && PlayerPrefsController::coins != coins) {
            retryPaid = true;
            coins += GSt_levelLost::GOLDA_FOR_LVL_FAIL;
        }
        if (PlayerPrefsController::coins != coins)
            Require(false, "the purse holds " + ToText(*PlayerPrefsController::coins) + " coins, not " + ToText(coins));
        if (Time::RealTime() > enteredAt + kLongestState) Require(false, "the game does not leave " + ToText(now));
        for (const Journal::Entry& entry : Journal::Entries()) {
            if (entry.kind == Journal::Kind::ERROR) Require(false, "an error was logged: " + entry.text);
        }
        Journal::Clear();
    }

    void OnEntered(GameStateType state) {
        enteredAt = Time::RealTime();
        if (state == GameStateType::LEVEL_COMPLETE) {
            ++wins;
            coins += GSt_lvlComplete::MIN_GOLDA_FOR_LVL_COMPLETE_DEFAULT;
        } else if (state == GameStateType::LEVEL_LOST) {
            ++losses;
            retryPaid = false;
        }
    }

    std::uint64_t NewSeed() { return static_cast<std::uint64_t>(chance.Range(1, 1 << 30)); }

    RandomSource chance;
    MemoryDisk disk;
    float played = 0.f, enteredAt = 0.f;
    int runs = 0, wins = 0, losses = 0, coins = 0;
    bool retryPaid = false;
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
