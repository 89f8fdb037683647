#include "bosses/enemy_boss.h"
#include "enemies/duel.h"
#include "game/autoplay/sparring.h"

namespace kv {
namespace {

using enum EnemyBossAttackType;

constexpr int kFregate = 100, kLizardKing = 101, kElemental = 102, kMechadzilla = 104;
constexpr std::size_t kWeakPoint = 3;

// With a health of 1.
EnemyBossAbstract& Face(int id) { return dynamic_cast<EnemyBossAbstract&>(Sparring::Face(Duel::Built(id))); }

// What the boss loses by it.
float HitAt(std::size_t part, float damage, float aim = 1.f) {
    Enemy& boss = Duel::enemy();
    const float before = boss.health;
    boss.bodyParts[part]->Highlight(aim);
    Duel::Hit(damage);
    boss.UnHighlight(nullptr);
    return before - boss.health;
}

void Begin(EnemyBossAbstract& boss, EnemyBossAttackType kind) {
    const auto all = std::exchange(boss._availableAttacks, {kind});
    boss.Attack();
    boss._availableAttacks = all;
}

TEST(Boss, TakesAHitByHowWellItWasAimed) {
    Duel duel;
    EnemyBossAbstract& boss = Face(kFregate);
    EXPECT_NEAR(HitAt(0, 0.1f), 0.015f, 1e-5f);
    EXPECT_NEAR(HitAt(kWeakPoint, 0.1f, 0.3f), 0.015f, 1e-5f);
    EXPECT_NEAR(HitAt(kWeakPoint, 0.1f, 0.5f), 0.025f, 1e-5f);
    EXPECT_NEAR(HitAt(kWeakPoint, 0.1f), 0.1f, 1e-5f);
    boss.Block();
    EXPECT_NEAR(HitAt(kWeakPoint, 0.1f), 0.05f, 1e-5f);
    boss.EndBlock();
    boss.Stun();
    EXPECT_NEAR(HitAt(kWeakPoint, 0.1f), 0.25f, 1e-5f);
}

TEST(Boss, ShieldsItsWeakPointAndRegrowsItsArmourAsItsRageBegins) {
    Duel duel;
    const EnemyBossAbstract& boss = Face(kFregate);
    HitAt(0, 0.2f);
    ASSERT_TRUE(boss.bodyParts[0]->tossed);
    HitAt(kWeakPoint, 0.65f);
    ASSERT_TRUE(boss.rageMode);
    EXPECT_NEAR(HitAt(kWeakPoint, 0.1f), 0.015f, 1e-5f);
    Sparring::Wait(3.f);
    EXPECT_FALSE(boss.bodyParts[0]->tossed);
    EXPECT_NEAR(HitAt(kWeakPoint, 0.1f), 0.1f, 1e-5f);
}

TEST(Boss, LosesItsChargeWithAFifthOfItsHealthButNotTheAttackAfterIt) {
    Duel duel;
    EnemyBossAbstract& boss = Face(kLizardKing);
    Begin(boss, ChargedUnavoidable);
    Sparring::Wait(0.5f);
    HitAt(kWeakPoint, 0.19f);
    EXPECT_TRUE(boss.isAttacking);
    HitAt(kWeakPoint, 0.02f);
    EXPECT_FALSE(boss.isAttacking);
    Sparring::Wait(1.f);
    Begin(boss, Continuing);
    HitAt(kWeakPoint, 0.02f);
    Sparring::Wait(2.f);
    EXPECT_TRUE(boss.isAttacking);
    EXPECT_EQ(Duel::Triggered("UnavoidableAttack"), 0);
}

TEST(Elemental, FallsOnceWhenBothHeartsBehindItsArmourAreBroken) {
    Duel duel;
    const EnemyBossAbstract& boss = Face(kElemental);
    EXPECT_NEAR(HitAt(kWeakPoint, 0.1f), 0.015f, 1e-5f);
    for (const std::size_t side : {0u, 1u}) {
        HitAt(1 + side, 0.2f);
        HitAt(kWeakPoint + side, 0.36f);
    }
    EXPECT_GT(boss.health, 0.f);
    EXPECT_TRUE(boss.knockedOut);
    GameState::current = GameStateType::ACTIVE;
    EXPECT_EQ(HitAt(0, 0.1f), 0.f);
}

TEST(EveryBoss, ActsAgainWhateverCutsIntoAnAttack) {
    const std::pair<const char*, void (*)(EnemyBossAbstract&)> interruptions[] = {
        {"stun", [](EnemyBossAbstract& boss) { boss.Stun(); }},
        {"rage", [](EnemyBossAbstract&) { Duel::Hit(0.7f / 0.15f); }},
        {"revive",
         [](EnemyBossAbstract& boss) {
             boss.OnPlayerDefeated();
             boss.Tease();
         }},
    };
    const float stride = std::getenv("KV_THOROUGH") != nullptr ? 0.1f : 1.5f;
    Duel duel;
    for (int id = kFregate; id <= kMechadzilla; ++id) {
        for (const EnemyBossAttackType kind : std::vector(Face(id)._availableAttacks)) {
            for (const auto& [name, interrupt] : interruptions) {
                for (float at = 0.2f; at < 4.5f; at += stride) {
                    EnemyBossAbstract& boss = Face(id);
                    Begin(boss, kind);
                    Sparring::Wait(at);
                    if (!boss.isAttacking) break;
                    interrupt(boss);
                    boss.SetAllowBehaviour(true);
                    for (const bool wanted : {false, true}) {
                        for (int step = 0; step < 100 && boss.isAttacking != wanted; ++step) Sparring::Wait(0.1f);
                        ASSERT_EQ(boss.isAttacking, wanted) << boss.enemyName << " hangs in attack "
                                                            << static_cast<int>(kind) << ": " << name << " at " << at;
                    }
                }
            }
        }
    }
}

}  // namespace
}  // namespace kv
