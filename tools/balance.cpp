// Lets scripted players of four kinds fight many times, and prints how it went for them.
//
//     balance [FIGHTS [LAST_LEVEL]]   the campaign from a new record; 200 players of each kind, 5 levels
//     balance roster [OPTIONS]        every enemy and boss: plain, altered, raging, weakened and with minions
//     balance league [OPTIONS]        whole matches, by hardness; from level 15 on
//
//         --enemy ID,ID          only these           --fights N     in each cell (40)      --plain   no variants
//         --level N              of the player (6)    --figures HP,DMG   of the mission, in place of the level's
//         --wear ITEM,ITEM       beside the shield    --grade R,L        their rarity and level (1,1)
//     An even match, as item_table has it:  --wear 4,1000,2001,3000,4000 --figures 337,33
//
// In the campaign a level is tried until it is won, and the first try counts. `begun` are the enemy's attacks, `blows`
// those that came through, dodged or not, `none` the share of fights without a blow, `hurt` the share of its health
// that the robot lost. The strikes that a lesson orders count too. A row of the roster ends with what is out of tune.

#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <thread>

#include "combat/player_controller.h"
#include "core/fight.h"
#include "core/flow.h"
#include "core/player_prefs_controller.h"
#include "enemies/enemy_controller.h"
#include "equipment/equip_item.h"
#include "equipment/equip_slots_controller.h"
#include "equipment/equip_type_pools_controller.h"
#include "game/autoplay/sample_record.h"
#include "game/autoplay/scripted_player.h"
#include "game/game_manager.h"
#include "game/options.h"
#include "platform/base/journal.h"
#include "platform/base/number_text.h"
#include "platform/engine.h"
#include "ui/menu/new_main_menu.h"

namespace kv {
namespace {

using Skill = ScriptedPlayer::Skill;

constexpr Skill kSkills[] = {Skill::PANICKING, Skill::AVERAGE, Skill::STRONG, Skill::MASHING};
constexpr int kSkillCount = std::size(kSkills);

constexpr int kMostTries = 30;
constexpr float kLongestFight = 300.f, kLastMoment = 2.f * Engine::kFrame;
constexpr double kLeastWinsOfStrong = 0.95, kLeastWinsInPanic = 0.3, kMostWinsInPanic = 0.9, kMostQuietFights = 0.1;

struct Outcome {
    int enemy = -1;  // none: the player never got here
    bool won = false, hung = false;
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
        const bool wasStriking = enemy.IsAttacking();
        const std::optional<ComingBlow> blow = enemy.NextBlow();
        engine.Step();
        outcome.begun += !wasStriking && enemy.IsAttacking();
        const std::optional<ComingBlow> next = enemy.NextBlow();
        outcome.blows += blow && blow->in <= kLastMoment && (!next || next->in > blow->in + kLastMoment);
        outcome.hits += player.health < health;
    }
    outcome.won = GameState::current == GameStateType::LEVEL_COMPLETE;
    outcome.hung = GameState::current == GameStateType::ACTIVE;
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

    void PrintRow(int fight, int level, std::string_view suffix = "", std::string_view verdict = "") const {
        const EnemyController& director = *EnemyController::inst;
        const int id = EnemyMet(fight);
        const Enemy* enemy = id == director.enemyPlayer->id ? director.enemyPlayer : director.GetEnemyByID(id);
        std::printf("%5d  %-28s", level, enemy != nullptr ? (enemy->enemyName + std::string(suffix)).c_str() : "");
        for (int skill = 0; skill < kSkillCount; ++skill) PrintCell(skill, fight);
        std::printf("%s\n", std::string(verdict).c_str());
    }

    std::string Verdict(bool mayBeEasy) const {
        const auto won = [](const Outcome& one) { return one.won; };
        const double panicWins = Share(Skill::PANICKING, won);
        std::string verdict;
        if (std::ranges::any_of(outcomes, &Outcome::hung)) verdict += " HANGS";
        if (Share(Skill::STRONG, won) < kLeastWinsOfStrong || panicWins < kLeastWinsInPanic) verdict += " hard";
        if (panicWins > kMostWinsInPanic && !mayBeEasy) verdict += " easy";
        if (Share(Skill::MASHING, IsQuiet) > kMostQuietFights) verdict += " quiet";
        return verdict;
    }

private:
    static bool IsQuiet(const Outcome& one) { return one.blows == 0 && one.hits == 0; }
    double Share(Skill skill, bool (*holds)(const Outcome&)) const {
        const auto place = static_cast<int>(std::ranges::find(kSkills, skill) - std::begin(kSkills));
        int count = 0;
        for (int player = 0; player < players; ++player) count += holds(At(place, player, 0));
        return static_cast<double>(count) / players;
    }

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
            quiet += IsQuiet(one);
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
    std::printf("%35s", "");
    for (const Skill skill : kSkills) std::printf(" | %-36s", ToText(skill).c_str());
    std::printf("\n%-35s", "level  enemy");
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

struct RosterRequest {
    explicit RosterRequest(std::span<char*> words) {
        for (std::size_t i = 0; i < words.size(); ++i) {
            const std::string word = words[i];
            if (word == "--plain") {
                plainOnly = true;
            } else if (++i == words.size() || !Read(word, Numbers(words[i]))) {
                throw std::runtime_error("cannot make sense of " + word + "; see the head of tools/balance.cpp");
            }
        }
    }

    static std::vector<int> Numbers(std::string_view list) {
        std::vector<int> numbers;
        for (const std::string_view item : Split(list, ",")) numbers.push_back(ParseInt(item).value_or(-1));
        return numbers;
    }
    bool Read(std::string_view name, const std::vector<int>& numbers) {
        const auto into = [&numbers](std::vector<int>& target, std::size_t count) {
            target = numbers;
            return count == 0 || (numbers.size() == count && std::ranges::min(numbers) > 0);
        };
        if (name == "--enemy") return into(enemies, 0);
        if (name == "--wear") return into(wear, 0);
        if (name == "--level") return into(level, 1);
        if (name == "--grade") return into(grade, 2);
        if (name == "--figures") return into(figures, 2);
        return name == "--fights" && into(fights, 1);
    }

    std::vector<int> enemies, wear, grade{1, 1}, level{6}, figures{-1, -1}, fights{40};
    bool plainOnly = false;
};

void Dress(const RosterRequest& request) {
    EquipTypePoolsController& pools = *EquipTypePoolsController::inst;
    for (const int id : request.wear) {
        const EquipItem* prefab = pools.GetEquipItemPrefab(id);
        if (prefab == nullptr) throw std::runtime_error("there is no item " + ToText(id));
        EquipItem* item = pools.GenerateLoot(prefab, request.grade[0], 1, false);
        for (int level = 1; level < request.grade[1]; ++level) item->AddLevels(1);
        EquipSlotsController::inst->FindAndUseSlotForItem(item, {}, false, false);
    }
}

struct Variant {
    std::string_view suffix;
    FightSetup setup;
    bool rage = false;
};

std::vector<Variant> VariantsOf(const Enemy& enemy) {
    std::vector<Variant> variants{{"", {}}, {", weakened", {.isWeaken = WeakenKind::DAMAGED}}};
    if (enemy.alteredVersion != nullptr) variants.push_back({", altered", {.altered = true}});
    if (enemy.enemyType == EnemyType::ORDINARY) variants.push_back({", raging", {}, /*rage=*/true});
    if (!enemy.enemyMinions.empty()) variants.push_back({" + minions", {.isMinion = true}});
    return variants;
}

void LoadGameFor(const RosterRequest& request, Engine& engine) {
    const FightChoice choice{.level = request.level[0]};
    choice.ApplyToRecord();
    engine.Load("game");
    choice.ApplyToScene();
    Dress(request);
}

// All but `won` is of the first round.
Outcome WatchMatch(Engine& engine, float hardness) {
    EnemyController::inst->PreparePvP(hardness);
    Fight::now->pvpBattleStarted = true;
    Flow::inst->OnPlayButtonPressed();
    Outcome outcome = WatchNextFight(engine);
    outcome.hung = !engine.StepUntil([] { return !Fight::now->pvpBattleStarted; }, kLongestFight);
    outcome.won = GameState::current == GameStateType::LEVEL_COMPLETE;
    return outcome;
}

void MeasureLeague(const RosterRequest& request) {
    constexpr int kFirstLeagueLevel = 15;
    constexpr float kMenuSettleTime = 5.f;
    if (request.level[0] < kFirstLeagueLevel) throw std::runtime_error("the league needs --level 15 or more");
    Engine engine(kSettings);
    MarkTutorialsAsSeen();
    LoadGameFor(request, engine);
    engine.StepSeconds(kMenuSettleTime);
    NewMainMenu::MakeWayForSample();
    for (const float hardness : {0.f, 0.5f, 1.f}) {
        Trial trial(request.fights[0], 1);
        trial.Run([&](std::span<Outcome> match) { match.front() = WatchMatch(engine, hardness); });
        trial.PrintRow(0, request.level[0], ", hardness " + ToText(hardness), trial.Verdict(/*mayBeEasy=*/true));
    }
}

void MeasureRoster(const RosterRequest& request) {
    Engine engine(kSettings);
    LoadGameFor(request, engine);
    EnemyController& director = *EnemyController::inst;
    for (Enemy* enemy : director.Everybody()) {
        if (!request.enemies.empty() && std::ranges::count(request.enemies, enemy->id) == 0) continue;
        director.Awaken(*enemy);
        for (Variant variant : VariantsOf(*enemy)) {
            variant.setup.customHealthMultiplier = static_cast<float>(request.figures[0]) / 100.f;
            variant.setup.customDamageMultiplier = static_cast<float>(request.figures[1]) / 25.f;
            director.AlwaysPrepare(enemy->id, variant.setup, variant.rage);
            Trial trial(request.fights[0], 1);
            trial.Run([&](std::span<Outcome> fight) { fight.front() = WatchNextFight(engine); });
            trial.PrintRow(0, request.level[0], variant.suffix,
                           trial.Verdict(variant.setup.isWeaken != WeakenKind::NONE));
            if (request.plainOnly) break;
        }
    }
}

void Measure(std::span<char*> arguments) {
    const auto number = [&](std::size_t index, int fallback) {
        return Max(1, index < arguments.size() ? ParseInt(arguments[index]).value_or(fallback) : fallback);
    };
    PrintHeading();
    if (!arguments.empty() && arguments.front() == std::string_view("roster"))
        MeasureRoster(RosterRequest(arguments.subspan(1)));
    else if (!arguments.empty() && arguments.front() == std::string_view("league"))
        MeasureLeague(RosterRequest(arguments.subspan(1)));
    else
        MeasureCampaign(number(0, 200), number(1, 5));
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
