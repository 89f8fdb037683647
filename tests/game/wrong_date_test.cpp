#include <gmock/gmock.h>

#include "core/daily_progress.h"
#include "core/player_prefs_controller.h"
#include "core/record/stored_moment.h"
#include "inventory/loot_boxes/loot_boxes_ad_claim_btn.h"
#include "platform/interface/button.h"
#include "platform/services/simulation.h"
#include "platform/storage/disk.h"
#include "progression/daily_missions/daily_mission.h"
#include "progression/daily_missions/daily_missions_controller.h"
#include "progression/daily_missions/dm_milestones.h"
#include "progression/patrol/patrol_earning.h"
#include "progression/patrol/patrol_screen.h"
#include "pvp/boards/pvp_leaderboard_world.h"
#include "pvp/pvp_screen_menu.h"
#include "shop/offers/special_offers.h"
#include "support/map_run.h"
#include "ui/offers/offer_cooldown_timer.h"

namespace kv {
namespace {

using Prefs = PlayerPrefsController;

constexpr double kHour = kSecondsInHour, kDay = kSecondsInDay;

DailyMissionsController& Missions() { return *DailyMissionsController::inst; }
PVPscreenMenu& League() { return *PVPscreenMenu::inst; }

// One start of the game on a record that goes on.
class DatedRun : public MapRun {
public:
    DatedRun(MemoryDisk& disk, DateTime rightTime, double ahead = 0.)
        : MapRun(disk.values.empty() ? 0 : kAsStored,
                 [=] {
                     Prefs::LEVEL_KEY.Set(30, kSaveLater);
                     Calendar::Set(rightTime.PlusSeconds(ahead));
                     Simulation::dateIsAhead = ahead;
                 },
                 {.disk = &disk}) {
        StepSeconds(1.2f);
    }

    void LetPass(double seconds) {
        Calendar::Set(Calendar::Now().PlusSeconds(seconds));
        StepSeconds(1.2f);
    }

    // Everything that starts a timer.
    void UseAllThereIs() {
        PatrolScreen::inst->CheckPatrol({.reset = true, .sync = true});
        for (OfferCooldownTimer* cooldown : Cooldowns()) cooldown->StartDelay(/*toggleImmediately=*/false);
        IAP_SpecialOffer::inst->NextOffer();
        if (PVPscreenMenu::currState == PvpCurrState::CLAIM) League().PrepareNewTournament(/*afterClaim=*/false);
        League().UpdateLeaderboard(1.f, PVPscreenMenu::kNoResult);
        DailyProgress::Report(DailyTask::OPEN_BOXES, 99);
        Missions().MissionFor(DailyTask::OPEN_BOXES).go_claim->onClick.Raise();
        StepSeconds(1.f);
    }
    std::vector<OfferCooldownTimer*> Cooldowns() const { return Root()->GetAllInChildren<OfferCooldownTimer>(); }
};

TEST(WrongDate, OfOneStartLeavesNoTimerMoreThanItsLength) {
    const DateTime day = DateTime::From(2025, 1, 15, 12);
    for (const double ahead : {15 * 365 * kDay, 31 * kDay, 9 * kHour, -kDay, -15 * 365 * kDay}) {
        SCOPED_TRACE(testing::Message() << ahead / kDay << " days ahead");
        MemoryDisk disk;
        for (const double wrong : {0., ahead}) DatedRun(disk, day, wrong).UseAllThereIs();
        { DatedRun lookAsSoonAsItIsRight(disk, day.PlusSeconds(kHour)); }

        DatedRun game(disk, day.PlusSeconds(2 * kDay));
        const int packs = Prefs::DailyMissions_timesPrepared_get();
        EXPECT_GT(PvpLeaderboardWorld::inst->table.PlayersIn(NameRank::Wood, Calendar::Now()), 0);

        game.LetPass(1.1 * kHour);
        for (OfferCooldownTimer* cooldown : game.Cooldowns())
            EXPECT_FALSE(cooldown->CheckDelay(/*prepareToShow=*/false)) << cooldown->delayID;
        LootBoxes_AdClaimBtn::inst->OnShowUp();
        EXPECT_TRUE(LootBoxes_AdClaimBtn::inst->object->IsActiveSelf());
        game.LetPass(2 * kHour);
        EXPECT_TRUE(IAP_SpecialOffer::inst->UpdateTime()) << "the next offer is due";
        game.LetPass(9 * kHour);
        EXPECT_TRUE(PatrolScreen::inst->patrolComplete_full);
        game.LetPass(12 * kHour);
        EXPECT_EQ(Prefs::DailyMissions_timesPrepared_get(), packs + 1);
        game.LetPass(7 * kDay + 2 * kHour);
        EXPECT_EQ(Missions().weeklyMsRewards->missionsCompleteCounter, 0);
        League().UpdateTimerAndCheckClaim();
        EXPECT_EQ(*PVPscreenMenu::currState, PvpCurrState::CLAIM);
    }
}

TEST(WrongDate, InThePastOrInAnotherZoneTakesNothing) {
    const DateTime monday = DateTime::From(2025, 1, 20, 2);
    for (const double ahead : {-15 * 365 * kDay, -31 * kDay, -9 * kHour, 9 * kHour}) {
        SCOPED_TRACE(testing::Message() << ahead / kDay << " days ahead");
        MemoryDisk disk;
        DatedRun(disk, monday).UseAllThereIs();
        DatedRun(disk, monday, ahead).LetPass(kHour);
        DatedRun game(disk, monday.PlusSeconds(2.5 * kHour));
        EXPECT_EQ(*PVPscreenMenu::currState, PvpCurrState::ACTIVE);
        EXPECT_GT(LeagueLadder::EntryOf(LeagueLadder::GetNameRank()).CurrentPoint, 0);
        EXPECT_EQ(Missions().weeklyMsRewards->missionsCompleteCounter, 1);
        EXPECT_EQ(Missions().MissionFor(DailyTask::OPEN_BOXES).currState, DailyMission::State::FINISH);
        EXPECT_GE(PatrolScreen::inst->patrolEarning_golda->earnedQuantity, 2);
    }
}

}  // namespace
}  // namespace kv
