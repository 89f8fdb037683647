#pragma once

#include "core/lesson.h"
#include "platform/base/signal.h"
#include "platform/scene/component.h"
#include "tutorial/shop_hint.h"

namespace kv {

class EquipItem;
class Rect;
enum class MenuPage;

// The lessons in the menus, one at a time. Each blocks everything but the one button that it points
// at, and moves on only at the news of the screen behind that button.
// A `Check…` begins its lesson if it is due; a `Follow…` lists that lesson's steps in the player's order.
class MenuTutorials final : public Component, public Teacher {
public:
    static inline Ref<MenuTutorials> inst;

    void Init();  // once the screens exist

    bool CheckStart(LessonCue cue, float delay) override;
    std::optional<ItemID> TryGetTutorialLoot() override;

    // For the first user's road.
    void StartPatrolTutorial();
    void StartItemUpgradeTurorial();
    void WaitAndPointAtMission(float delay, Rect* rt_missionBtn);

    int timesGivenUp = 0;  // lessons that let the player go because they could not go on

    // scene
    ShopHint* shopHint = nullptr;
    Rect* rt_flask = nullptr;                                           // on the merge button of the inventory
    EquipItem *gunItem = nullptr, *armourItem_lbxAdditional = nullptr;  // templates

    void Describe(auto& fields) { KV_FIELDS(shopHint, rt_flask, gunItem, armourItem_lbxAdditional); }
    void OnCreate() override;
    void OnFrame() override;

private:
    static constexpr float kSlowFade = 0.5f, kBriskFade = 0.3f;
    static constexpr float kArrowHideTime = 0.15f, kCaptionOutTime = 0.25f;

    // What all lessons are made of (menu_tutorials.cpp).
    static bool Runs(auto... lessons) { return ((Lesson::inMenuTutorial_curr == lessons) || ...); }
    void On(Signal<>& news, InMenuTutorial lesson, Action step);
    void Begin(InMenuTutorial lesson);
    void End();
    void HoldMenu(bool hold);
    void After(float seconds, Action step);  // dropped if the menu is taken or released meanwhile
    Sequence Later(float seconds, Action step, int hold);
    void Offer(Object* control);
    void OfferNothing();
    void PointAt(Object* control, const ShopHint::Placement& placement, float time);
    void PointAt(MenuPage page);
    void LeaveControl();
    void GiveUp();

    // menu_tutorials_shop.cpp
    bool CheckStartIAPTutorial();
    bool CheckStartLootBoxTutorial();
    bool CheckStartIapSkipitTutorial();
    bool CheckStartPlBoosterTutorial();
    void FollowShop();
    void FollowLootBoxes();
    void FollowTickets();
    void PrepareOpenIAP();
    void OnIAPmenuOpened();
    void OnLootShowUpComplete();
    Sequence ReturnToMap();

    // menu_tutorials_items.cpp
    bool CheckStartEquipItemTutorial(bool startAnyway);
    bool CheckStartMergeTurorial();
    void FollowEquipping();
    void FollowUpgrade();
    void FollowMerge();
    void ItemPowerHighlightComplete();

    // menu_tutorials_progress.cpp
    bool CheckStartPvpTutorial();
    bool CheckStartPlanetMissionTutorial(float delay);
    bool CheckStartDmTutorial_Claim();
    bool CheckStartXpClaimTutorial();
    void FollowLeague();
    void FollowMap();
    void FollowDailyMissions();
    void FollowPatrol();
    void FollowExperience();
    Sequence WaitAndStartPlanetMissionTutorialCRT(float delay, Rect* rt_missionBtn);
    void TapWithHand(Object* control, Vector3 at, float delay);
    void OnMissionPointerClick();
    void OnDmWindowClicked(bool moveArrow);
    void PointIntoDmWindow(float wait);
    void OnDmRewardClaimClicked(bool mission_or_milestone);

    Ref<EquipItem> itemToEquip;
    Ref<Object> dmToClaim;
    Ref<Rect> rt_xpRewardToClaim;
    bool upgradeBtnClicked = false, hintHiddenAfterTotalPWR_Complete = false;
    bool holdsMenu = false;
    int holds = 0;
    float timeWithoutWayOn = 0.f;
};

}  // namespace kv
