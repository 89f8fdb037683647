#include "map/ui/unlock_rewards.h"

#include "core/player_prefs_controller.h"
#include "map/planets_scene_controller.h"
#include "map/ui/planet_lock.h"
#include "presentation/effects/oops_msg.h"
#include "presentation/rewards/flying_lootboxes.h"

namespace kv {
namespace {

constexpr std::string_view kCaption = "YOUR REWARD:";
constexpr float kCaptionHeight = -490.f;
constexpr float kDelayBehindNewPack = 2.5f, kStayTime = 3.f;
constexpr float kPauseBeforeLacking = 1.f, kLackingCaptionTime = 2.3f;

}  // namespace

KV_COMPONENT(UnlockRewards);

// Neither ticket keeps the menu.
void UnlockRewards::Init() {
    block_planetUnlockRewardsFX.action_onEngaged = [this] {
        ShowUnlockReward();
        return false;
    };
    block_planetUnlockLackingRewards.action_onEngaged = [this] {
        if (checkLackingUnlockRewards) StartForRun(LackingRewardsCRT());
        return false;
    };
}

void UnlockRewards::GrantFor(const PlanetScene& planet) {
    lootBoxForUnlock_curr = planet.planetLock->lootBoxForUnlock_type;
    lootboxesToAdd_curr = planet.planetLock->lootBoxForUnlock_quantity;
    //LBOX
    PlayerPrefsController::SetPlanetUnlockRewardReceived(planet.id_local, true, kSaveNow);

    // If it has to wait for the menu, it has waited long enough.
    planetUnlockRewardsDelay = kDelayBehindNewPack;
    BlockingController::menu->CheckPerformThis(&block_planetUnlockRewardsFX);
    planetUnlockRewardsDelay = 0.f;
}

void UnlockRewards::ShowUnlockReward() {
    //INCOME
    StartForRun(AnnounceUnlockRewardCRT(planetUnlockRewardsDelay));
}

Sequence UnlockRewards::AnnounceUnlockRewardCRT(float delay) {
    co_await Seconds(delay);
    OopsMsg::inst->ShowUp(kCaption, kStayTime, kCaptionHeight);
    BlockingController::menu->CheckPerformNext(&block_planetUnlockRewardsFX);
}

void UnlockRewards::CheckLackingRewards() { BlockingController::menu->CheckPerformThis(&block_planetUnlockLackingRewards); }

Sequence UnlockRewards::LackingRewardsCRT() {
    co_await Seconds(kPauseBeforeLacking);
    checkLackingUnlockRewards = false;
    int advanced = 0, ultra = 0;
    PlanetsSceneController::inst->CheckLackingRewardsForUnlock(advanced, ultra);
    if (advanced + ultra == 0) co_return;
    //LBOX INCOME
    OopsMsg::inst->ShowUp(kCaption, kLackingCaptionTime, kCaptionHeight);
}

}  // namespace kv
