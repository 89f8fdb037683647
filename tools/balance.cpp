// Lets scripted players of four kinds fight many times, and prints how it went for them.
//
//     balance [FIGHTS [LAST_LEVEL]]                 the campaign from a new record; 200 players of each kind, 5 levels
//     balance roster [FIGHTS [LEVEL [ITEM,ITEM]]]   every enemy, alone and with minions; at level 6, with the shield
//
// In the campaign a level is tried until it is won, and the first try counts. `begun` are the enemy's strikes, `blows`
// those that were not broken off, `none` the share of fights without a blow, `hurt` the share of its health that the
// robot lost. The strikes that a lesson orders count too.

#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <thread>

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

constexpr Skill kSkills[] = {Skill::PANICKING, Skill::AVERAGE, Skill::STRONG, Skill::MASHING};
constexpr int kSkillCount = std::size(kSkills);

constexpr int kMostTries = 30;
constexpr float kLongestFight = 600.f, kRounding = 1e-4f;

struct Outcome {
    int enemy = -1;  // none: the player never got here
    bool won = false;
    int begun = 0, blows = 0, hits = 0;
    float seconds = 0.f, hurt = 0.f;
};

Outcome WatchNextFight(Engine& engine) {
    if (!engine.StepUntil([] { return GameState::current == GameStateType::ACTIVE; }, kLongestFight))
        throw std::runtime_error("the next fight never began");
    const Enemy& enemy = *EnemyController::inst->enemyCurr;
    const PlayerController& player = *PlayerController::inst;
    const float began = Time::RealTime();
    Outcome outcome{.enemy = enemy.id};
    while (GameState::current == GameStateType::ACTIVE && Time::RealTime() < began + kLongestFight) {
        const float health = player.health;
        const bool wasStriking = enemy.attackStarted;
        const float timeToBlow = enemy.tweenStrikeItself.timeLeft() / enemy.tweenStrikeItself.timeScale();
        engine.Step();
        outcome.begun += !wasStriking && enemy.attackStarted;
        outcome.blows += wasStriking && !enemy.attackStarted && timeToBlow <= Time::DeltaTime() + kRounding;
        outcome.hits += player.health < health;
    }
    outcome.won = GameState::current == GameStateType::LEVEL_COMPLETE;
    outcome.seconds = Time::RealTime() - began;
    outcome.hurt = 1.f - Clamp01(player.health / player.healthMax);
    return outcome;
}

// The outcomes of some fights for each of many players. Loading takes longer than fighting, so every player is a
// process of its own that goes on from the scene as it stands, and they use all cores.
class Trial {
public:
    Trial(int playersOfEachSkill, int fightsEach) : players(playersOfEachSkill), fights(fightsEach) {
        const auto count = static_cast<std::size_t>(kSkillCount * players * fights);
        void* shared =
            mmap(nullptr, count * sizeof(Outcome), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
        if (shared == MAP_FAILED) throw std::runtime_error("no memory for so many fights");
        outcomes = {static_cast<Outcome*>(shared), count};
        std::ranges::fill(outcomes, Outcome{});
    }
    Trial(const Trial&) = delete;
    ~Trial() { munmap(outcomes.data(), outcomes.size_bytes()); }

    void Run(const std::function<void(std::span<Outcome>)>& play) {
        std::fflush(stdout);
        unsigned running = 0;
        for (int skill = 0; skill < kSkillCount; ++skill) {
            for (int player = 0; player < players; ++player, ++running) {
                if (running >= Max(std::thread::hardware_concurrency(), 1u)) AwaitOne(running);
                const pid_t child = fork();
                if (child < 0) throw std::runtime_error("cannot start a process");
                if (child == 0) _exit(PlayAs(skill, player, play));
            }
        }
        while (running > 0) AwaitOne(running);
    }

    void PrintRow(int fight, int level, std::string_view suffix = "") const {
        const Enemy* enemy = EnemyController::inst->GetEnemyByID(EnemyMet(fight));
        std::printf("%5d  %-26s", level, enemy != nullptr ? (enemy->enemyName + std::string(suffix)).c_str() : "");
        for (int skill = 0; skill < kSkillCount; ++skill) PrintCell(skill, fight);
        std::puts("");
    }

private:
    std::span<Outcome> OutcomesOf(int skill, int player) const {
        return outcomes.subspan(static_cast<std::size_t>((skill * players + player) * fights),
                                static_cast<std::size_t>(fights));
    }
    const Outcome& At(int skill, int player, int fight) const {
        return OutcomesOf(skill, player)[static_cast<std::size_t>(fight)];
    }
    int EnemyMet(int fight) const {
        int id = -1;
        for (int skill = 0; skill < kSkillCount; ++skill) id = Max(id, At(skill, 0, fight).enemy);
        return id;
    }

    int PlayAs(int skill, int player, const std::function<void(std::span<Outcome>)>& play) const try {
        const auto seed = static_cast<std::uint64_t>(player) + 1;
        Random::Seed(seed);
        const ScriptedPlayer scripted(kSkills[skill], ~seed);
        play(OutcomesOf(skill, player));
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "balance: %s\n", error.what());
        return 1;
    }

    static void AwaitOne(unsigned& running) {
        int status = 0;
        if (wait(&status) < 0 || status != 0) throw std::runtime_error("a player's run failed");
        --running;
    }

    // Who gave up at an earlier level counts as having lost, and in nothing else.
    void PrintCell(int skill, int fight) const {
        Outcome sum;
        int fought = 0, wins = 0, quiet = 0;
        for (int player = 0; player < players; ++player) {
            const Outcome& one = At(skill, player, fight);
            if (one.enemy < 0) continue;
            ++fought;
            wins += one.won;
            quiet += one.blows == 0;
            sum.begun += one.begun;
            sum.blows += one.blows;
            sum.hits += one.hits;
            sum.seconds += one.seconds;
            sum.hurt += one.hurt;
        }
        const auto mean = [fought](auto total) { return static_cast<double>(total) / Max(fought, 1); };
        std::printf(" | %3.0f%% %4.1f %5.1f %5.1f %3.0f%% %4.1f %3.0f%%", 100. * wins / players, mean(sum.seconds),
                    mean(sum.begun), mean(sum.blows), 100 * mean(quiet), mean(sum.hits), 100 * mean(sum.hurt));
    }

    int players, fights;
    std::span<Outcome> outcomes;
};

void PrintHeading() {
    std::printf("%33s", "");
    for (const Skill skill : kSkills) std::printf(" | %-36s", ToText(skill).c_str());
    std::printf("\n%-33s", "level  enemy");
    for (int skill = 0; skill < kSkillCount; ++skill) std::printf(" | wins secs begun blows none hits hurt");
    std::puts("");
}

const RunSettings kSettings{.keepJournal = false, .development = true};

void MeasureCampaign(int players, int lastLevel) {
    Engine engine(kSettings);
    engine.Load("game");
    Trial trial(players, lastLevel);
    trial.Run([&](std::span<Outcome> levels) {
        for (Outcome& firstTry : levels) {
            firstTry = WatchNextFight(engine);
            bool won = firstTry.won;
            for (int tries = 1; !won && tries < kMostTries; ++tries) won = WatchNextFight(engine).won;
            if (!won) return;
        }
    });
    for (int level = 1; level <= lastLevel; ++level) trial.PrintRow(level - 1, level);
}

void MeasureRoster(int players, FightChoice choice) {
    Engine engine(kSettings);
    choice.ApplyToRecord();
    engine.Load("game");
    for (const Enemy* enemy : EnemyController::inst->enemies) {
        choice.enemy = enemy->id;
        for (const bool minions : {false, true}) {
            if (minions && enemy->enemyMinions.empty()) continue;
            choice.minions = minions;
            Trial trial(players, 1);
            trial.Run([&](std::span<Outcome> fight) {
                if (const auto problem = choice.ApplyToScene()) throw std::runtime_error(*problem);
                fight.front() = WatchNextFight(engine);
            });
            trial.PrintRow(0, *choice.level, minions ? " + minions" : "");
        }
    }
}

void Measure(std::span<char*> arguments) {
    const bool roster = !arguments.empty() && arguments.front() == std::string_view("roster");
    if (roster) arguments = arguments.subspan(1);
    const auto number = [&](std::size_t index, int fallback) {
        return Max(1, index < arguments.size() ? ParseInt(arguments[index]).value_or(fallback) : fallback);
    };
    PrintHeading();
    if (!roster) return MeasureCampaign(number(0, 200), number(1, 5));

    FightChoice choice{.level = number(1, 6)};
    for (const std::string_view item : Split(arguments.size() > 2 ? arguments[2] : "", ","))
        choice.wear.push_back(ParseInt(item).value_or(0));
    MeasureRoster(number(0, 200), choice);
}

}  // namespace
}  // namespace kv

int main(int argc, char** argv) {
    try {
        kv::Measure({argv + 1, argv + argc});
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "balance: %s\n", error.what());
        return 1;
    }
}
