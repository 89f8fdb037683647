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

// A strong player with a gun and a sword against the dinosaur. Neither is allowed to fall.
void Frame_FullFight(benchmark::State& state) {
    Engine engine({.keepJournal = false, .development = true});
    const FightChoice fight{.level = 8, .wear = {5, 1001, 2001, 3000, 4000}};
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
// Half a minute, as long as a real fight: for longer the enemy would have no parts left.
BENCHMARK(Frame_FullFight)->Unit(benchmark::kMicrosecond)->Iterations(1800);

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
