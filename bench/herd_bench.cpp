#include <benchmark/benchmark.h>

#include "combat/player_controller.h"
#include "core/game_state.h"
#include "enemies/enemy_controller.h"
#include "enemies/herd/small_enemies_herd.h"
#include "enemies/herd/small_enemy_abstract.h"
#include "game/autoplay/scripted_player.h"
#include "game/options.h"
#include "platform/engine.h"
#include "support/allocations.h"

namespace kv {
namespace {

// A strong player against a hard wave of wasps. They stay, or they burst one a second and litter the arena.
void Frame_FullHerd(benchmark::State& state) {
    constexpr int kWasps = 8;
    Engine engine({.keepJournal = false, .development = true});
    FightChoice{.level = 8}.ApplyToRecord();
    engine.Load("game");
    EnemyController::inst->AlwaysPrepare(kWasps, {.missionHardType = MissionHardType::HARD});
    const ScriptedPlayer player(ScriptedPlayer::Skill::STRONG);
    engine.StepUntil([] { return GameState::current == GameStateType::ACTIVE; });

    const auto& wave = static_cast<SmallEnemiesHerd*>(EnemyController::inst->enemyCurr)->enemiesCurr;
    for (SmallEnemyAbstract* member : wave) member->SetHealth(member->maxHealth = 100.f);
    const bool bursting = state.range(0) != 0;
    const long allocationsBefore = AllocationCount();
    for (std::size_t frame = 0; auto _ : state) {
        if (bursting && ++frame % 60 == 0) {
            float damage = 1000.f;
            wave[frame / 60]->Highlight(1.f);
            wave[frame / 60]->HitHighlighted(&damage);
        }
        PlayerController::inst->health = PlayerController::inst->healthMax;
        engine.Step();
    }
    state.counters["members"] = static_cast<double>(wave.size());
    state.counters["allocations"] = benchmark::Counter(static_cast<double>(AllocationCount() - allocationsBefore),
                                                       benchmark::Counter::kAvgIterations);
}
BENCHMARK(Frame_FullHerd)->ArgName("bursting")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond)->Iterations(13 * 60);

}  // namespace
}  // namespace kv
