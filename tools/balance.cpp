// Fights every level and every enemy many times with scripted players of three skills, and prints
// how often they win, how long it takes, how many strikes the enemy begins and how many hits they take.
//
//     balance [FIGHTS [LEVEL [ITEM,ITEM]]]    200 fights a cell; the enemies' table at level 6; bare fists

#include <cstdio>

#include "combat/player_controller.h"
#include "core/flow.h"
#include "core/player_prefs_controller.h"
#include "enemies/enemy_controller.h"
#include "game/autoplay/scripted_player.h"
#include "game/game_manager.h"
#include "game/options.h"
#include "platform/base/journal.h"
#include "platform/base/number_text.h"
#include "platform/engine.h"

namespace kv {
namespace {

using Skill = ScriptedPlayer::Skill;

constexpr Skill kSkills[] = {Skill::PANICKING, Skill::AVERAGE, Skill::STRONG};
constexpr int kDefaultShield = 2000;
constexpr float kLongestFight = 600.f;

struct Tally {
    int wins = 0, strikesFaced = 0, hitsTaken = 0;
    float seconds = 0.f;
    std::string enemy;
};

// Each fight is a run of its own, so that the director has not yet adapted to the player.
void Fight(const FightChoice& choice, Skill skill, std::uint64_t seed, Tally& tally) {
    Engine engine({.seed = seed, .keepJournal = false, .development = true});
    choice.ApplyToRecord();
    engine.Load("game");
    if (const auto problem = choice.ApplyToScene()) throw std::runtime_error(*problem);
    const ScriptedPlayer player(skill, seed);
    engine.StepUntil([] { return GameState::current == GameStateType::ACTIVE; });

    const Enemy& enemy = *EnemyController::inst->enemyCurr;
    const float began = Time::RealTime();
    while (GameState::current == GameStateType::ACTIVE && Time::RealTime() < began + kLongestFight) {
        const float health = PlayerController::inst->health;
        const float lastStrike = enemy.attackStartTime;
        engine.Step();
        if (enemy.attackStartTime != lastStrike) ++tally.strikesFaced;
        if (PlayerController::inst->health < health) ++tally.hitsTaken;
    }
    if (GameState::current == GameStateType::LEVEL_COMPLETE) ++tally.wins;
    tally.seconds += Time::RealTime() - began;
    tally.enemy = enemy.enemyName + (choice.minions ? " + minions" : "");
}

void PrintRow(const FightChoice& choice, int fights) {
    std::string cells;
    Tally tally;
    for (const Skill skill : kSkills) {
        tally = {};
        for (int fight = 1; fight <= fights; ++fight) Fight(choice, skill, static_cast<std::uint64_t>(fight), tally);
        const auto mean = [fights](auto sum) { return static_cast<double>(sum) / fights; };
        char cell[64];
        std::snprintf(cell, sizeof cell, " | %3.0f%% %5.1f s %7.1f %4.1f", 100 * mean(tally.wins), mean(tally.seconds),
                      mean(tally.strikesFaced), mean(tally.hitsTaken));
        cells += cell;
    }
    std::printf("%5d  %-28s%s\n", *choice.level, tally.enemy.c_str(), cells.c_str());
    std::fflush(stdout);
}

std::vector<FightChoice> EveryEnemy(FightChoice choice) {
    Engine engine;
    engine.Load("game");
    std::vector<FightChoice> choices;
    for (const Enemy* enemy : EnemyController::inst->enemies) {
        choice.enemy = enemy->id;
        choices.push_back(choice);
        if (!enemy->enemyMinions.empty()) choices.emplace_back(choice).minions = true;
    }
    return choices;
}

void PrintTables(int fights, const FightChoice& later) {
    std::printf("%35s | %-25s | %-25s | %-25s\n", "", "panicking", "average", "strong");
    std::printf("%-35s%s\n", "level  enemy",
                " | wins  length strikes hits | wins  length strikes hits | wins  length strikes hits");
    for (int level = 1; level <= 5; ++level) PrintRow({.level = level}, fights);
    std::puts("");
    for (const FightChoice& choice : EveryEnemy(later)) PrintRow(choice, fights);
}

}  // namespace
}  // namespace kv

int main(int argc, char** argv) {
    using namespace kv;
    const auto number = [&](int index, int fallback) {
        return Max(1, index < argc ? ParseInt(argv[index]).value_or(fallback) : fallback);
    };
    FightChoice later{.level = number(2, 6), .wear = {kDefaultShield}};
    for (const std::string_view item : Split(argc > 3 ? argv[3] : "", ","))
        later.wear.push_back(ParseInt(item).value_or(0));
    try {
        PrintTables(number(1, 200), later);
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "balance: %s\n", error.what());
        return 1;
    }
}
