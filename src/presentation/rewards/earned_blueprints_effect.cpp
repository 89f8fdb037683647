#include "presentation/rewards/earned_blueprints_effect.h"

#include "presentation/rewards/flying_lootboxes.h"
#include "presentation/sound_player.h"

namespace kv {
namespace {

constexpr int kCardsPerKind = 5;
constexpr int kFewCards = 3;

}  // namespace

KV_COMPONENT(EarnedBlueprint);
KV_COMPONENT(EarnedBlueprintsEffect);

void EarnedBlueprint::Play(int totalAmount, Vector3 posMedian) {
    const float scaleAmongFew = 0.75f + 0.25f * static_cast<float>(kFewCards - totalAmount) / 2.f;
    Burst(posMedian, totalAmount > kFewCards ? UsualScale() : Vector3::All(scaleAmongFew));
}

void EarnedBlueprintsEffect::OnCreate() {
    inst = this;
    pools = {MakePool(blueprintMelee, kCardsPerKind), MakePool(blueprintFire, kCardsPerKind),
             MakePool(blueprintShield, kCardsPerKind), MakePool(blueprintArmor, kCardsPerKind)};
}

void EarnedBlueprintsEffect::Play(int amountMelee, int amountGun, int amountShield, int amountArmor,
                                  Action onComplete) {
    Restart();
    blueprints.clear();
    for (auto pool = pools.begin(); const int amount : {amountMelee, amountGun, amountShield, amountArmor}) {
        blueprints.insert(blueprints.end(), pool->begin(), pool->begin() + Clamp(amount, 0, kCardsPerKind));
        ++pool;
    }
    const int total = static_cast<int>(blueprints.size());
    Deal(blueprints, total, 0, std::move(onComplete));
    if (total == 0) return;

    const std::vector<Vector3> points = FlyingLootboxes3DController::inst->BurstPoints(total, kBurstReach);
    for (std::size_t i = 0; i < points.size(); ++i) blueprints[i]->Play(total, points[i]);
    SoundPlayer::inst->PlayUpgrade();
    Rumble();
}

void EarnedBlueprintsEffect::OnLanded(FlyingIcon& icon) {
    RunActionOf(icon);
    Glow();
    PlayPop();
}

}  // namespace kv
