#include <benchmark/benchmark.h>

#include "combat/player_controller.h"
#include "core/game_state.h"
#include "enemies/enemy_controller.h"
#include "game/autoplay/scripted_player.h"
#include "game/options.h"
#include "platform/engine.h"
#include "support/allocations.h"

namespace kv {
namespace {

// A strong player with a gun and a sword against that enemy, or the level's. Neither is allowed to fall.
void MeasureFight(benchmark::State& state, std::optional<int> enemyID) {
    Engine engine({.keepJournal = false, .development = true});
    const FightChoice fight{.level = 8, .enemy = enemyID, .wear = {5, 1001, 2001, 3000, 4000}};
    fight.ApplyToRecord();
    engine.Load("game");
    fight.ApplyToScene();
    const ScriptedPlayer player(ScriptedPlayer::Skill::STRONG);
    engine.StepUntil([] { return GameState::current == GameStateType::ACTIVE; });

    Enemy& enemy = *EnemyController::inst->enemyCurr;
    const long allocationsBefore = AllocationCount();
    for (auto _ : state) {
        enemy.health = enemy.getHealthTotal();
        PlayerController::inst->health = PlayerController::inst->healthMax;
        engine.Step();
    }
    state.counters["allocations"] = benchmark::Counter(static_cast<double>(AllocationCount() - allocationsBefore),
                                                       benchmark::Counter::kAvgIterations);
    if (GameState::current != GameStateType::ACTIVE) state.SkipWithError("the fight ended");
}

void Frame_FullFight(benchmark::State& state) { MeasureFight(state, std::nullopt); }
// Half a minute, as long as a real fight: for longer the enemy would have no parts left.
BENCHMARK(Frame_FullFight)->Unit(benchmark::kMicrosecond)->Iterations(1800);

// The later roster and the bosses, for five seconds: the weak points of the Elemental hold no longer.
void Frame_Enemy(benchmark::State& state) { MeasureFight(state, static_cast<int>(state.range(0))); }
BENCHMARK(Frame_Enemy)->DenseRange(10, 38)->DenseRange(100, 104)->Unit(benchmark::kMicrosecond)->Iterations(300);

// The mushroom planet with its missions in view, and nobody touching it.
void Frame_IdleMap(benchmark::State& state) {
    Engine engine({.keepJournal = false, .development = true});
    const FightChoice choice{.level = 8, .planet = 2};
    choice.ApplyToRecord();
    engine.Load("game");
    choice.ApplyToScene();
    engine.StepSeconds(8.f);
    for (auto _ : state) engine.Step();
    if (GameState::current != GameStateType::PREPARE) state.SkipWithError("the map was left");
}
BENCHMARK(Frame_IdleMap)->Unit(benchmark::kMicrosecond)->Iterations(1800);

void Start_BuildSceneAndFirstFrame(benchmark::State& state) {
    for (auto _ : state) {
        Engine engine({.keepJournal = false});
        engine.Load("game");
        engine.Step();
    }
}
BENCHMARK(Start_BuildSceneAndFirstFrame)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace kv
