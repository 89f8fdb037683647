// Lessons that are due while something else has the menu.

#include <gtest/gtest.h>

#include "core/lesson.h"
#include "core/player_prefs_controller.h"
#include "game/autoplay/sample_record.h"
#include "game/game_manager.h"
#include "map/ui/planets_menu.h"
#include "platform/engine.h"
#include "platform/interface/button.h"
#include "platform/interface/pointer.h"
#include "progression/daily_missions/daily_mission.h"
#include "progression/daily_missions/daily_missions_controller.h"
#include "progression/daily_missions/dm_main_button.h"
#include "progression/experience/user_xp_btn.h"
#include "progression/experience/user_xp_menu.h"
#include "progression/patrol/patrol_screen.h"
#include "tutorial/menu_blocking_collider.h"
#include "ui/income/income_vip.h"

namespace kv {
namespace {

using enum InMenuTutorial;
using Record = PlayerPrefsController;

bool Runs(InMenuTutorial lesson) { return Lesson::inMenuTutorial_curr == lesson; }
bool TakesTaps() { return !MenuBlockingCollider::inst->object->IsActive(); }
bool OffersWhatIsSeen() {
    return MenuBlockingCollider::inst->OfferedButton() != nullptr && !MenuBlockingCollider::inst->IsOfferCovered();
}

// On the map, with the lesson on experience still to come.
class BeforeTheLesson : public Engine {
public:
    BeforeTheLesson() {
        MarkTutorialsAsSeen();
        Record::TUTORIAL_XP_CLAIM.Set(false, kSaveLater);
        Record::LEVEL_KEY.Set(9, kSaveLater);
        Load("game")->Find("BootScreen")->SetActive(false);
        GameManager::CanLoadGame = true;
        EXPECT_TRUE(StepUntil([] { return PlanetsMenu::inst != nullptr && PlanetsMenu::inst->CanClick(); }));
        StepSeconds(1.f);
        EXPECT_TRUE(Runs(NONE));
    }

    void EarnExperienceReward() {
        UserXpMenu& menu = *UserXpMenu::inst;
        while (menu.xp_lvl_curr == 0) menu.AddXpPerBattle();
        UserXpBtn::inst->CheckNotif(/*enableAnyway=*/false);
    }
};

TEST(MenuTurns, ALessonWaitsBehindThePatrolThatADailyMissionHasOpened) {
    BeforeTheLesson game;
    game.EarnExperienceReward();
    DM_MainButton::inst->ShowDMwindow(/*sfx=*/true);
    game.StepSeconds(2.f);
    DailyMission& collectPatrol = DailyMissionsController::inst->MissionFor("collect_patrol");
    collectPatrol.go_go->onClick.Raise();
    game.StepSeconds(3.f);
    ASSERT_TRUE(PatrolScreen::inst->IsOn() && DailyMissionsController::inst->IsOff());
    EXPECT_TRUE(Runs(NONE) && TakesTaps());

    PatrolScreen::inst->Dismiss();
    game.StepSeconds(2.f);
    EXPECT_TRUE(Runs(XP_CLAIM) && OffersWhatIsSeen());
}

TEST(MenuTurns, ALessonStepsBackFromWhatComesOverItAndBeginsAgain) {
    BeforeTheLesson game;
    game.EarnExperienceReward();
    Lesson::GiveChance(LessonCue::XP_CLAIM);
    game.StepSeconds(2.f);
    ASSERT_TRUE(Runs(XP_CLAIM) && OffersWhatIsSeen());
    PatrolScreen::inst->ShowUp(/*btnClaimGlow=*/false);
    game.StepSeconds(2.f);
    EXPECT_TRUE(Runs(NONE) && TakesTaps() && !Record::tutorial_XpClaim_Complete);

    PatrolScreen::inst->Dismiss();
    game.StepSeconds(2.f);
    EXPECT_TRUE(Runs(XP_CLAIM) && OffersWhatIsSeen());
}

}  // namespace
}  // namespace kv
