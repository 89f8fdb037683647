#include "progression/daily_missions/daily_missions_controller.h"

#include "combat/player_controller.h"
#include "core/lesson.h"
#include "core/notification_controller.h"
#include "core/record/timer_start.h"
#include "core/remote/my_firebase_remote_config.h"
#include "enemies/cores/core_items.h"
#include "enemies/enemy_controller.h"
#include "map/ui/planets_menu.h"
#include "platform/audio/audio_clip.h"
#include "platform/graphics/particle_system.h"
#include "platform/interface/button.h"
#include "platform/interface/image.h"
#include "platform/interface/scroll_rect.h"
#include "platform/interface/text.h"
#include "presentation/kit/widgets.h"
#include "presentation/sound_player.h"
#include "progression/daily_missions/daily_mission.h"
#include "progression/daily_missions/dm_main_button.h"
#include "progression/daily_missions/dm_milestones.h"
#include "progression/experience/user_xp_btn.h"
#include "progression/experience/user_xp_menu.h"
#include "progression/flourishes.h"
#include "progression/patrol/patrol_screen.h"
#include "publisher_sdk/ads_controller.h"
#include "pvp/pvp_screen_menu.h"
#include "shop/offers/special_offers.h"
#include "ui/menu/new_main_menu.h"
#include "ui/offers/offer_cooldown_timer.h"

namespace kv {
namespace {

using Prefs = PrefsProgression;
using State = DailyMission::State;

constexpr TimerStart kStart{"dmc_09"};
constexpr int kTaskCount = static_cast<int>(DailyTask::COLLECT_PATROL) + 1;
constexpr int kFirstTarget = 7;  // the levels that lie behind a player who gets the first pack
constexpr float kFirstCardDelay = 0.2f, kDelayBetweenCards = 0.08f;
constexpr int kAdIconPulses = 6, kAdIconRests = 8;

// Midnight; long past if there is no pack.
DateTime PackEnd() {
    const std::optional<DateTime> start = kStart.Get(Calendar::Now().Midnight());
    return start ? start->PlusSeconds(kSecondsInDay) : DateTime{};
}

// What happens in a fight, or starts one, has no other save soon after it.
bool SavesAtOnce(DailyTask task) {
    using enum DailyTask;
    return task == PLAY_PVP || task == FIGHT_BOSS || task == BREAK_ENEMY_PARTS || task == BLOCK_HIT ||
           task == DODGE_HIT;
}

// No card is held back. The league opens after the first pack, and until then its page tells how many levels are left.
bool Always() { return true; }
constexpr auto CheckPlanetsAvailable = Always, CheckInventoryAvailable = Always, CheckPatrolAvailable = Always,
               CheckKorvantisPassAvailable = Always;

void GoToPlanetMissions() { NewMainMenu::inst->GoTo(MenuPage::MISSIONS); }
void GoToLeague() { NewMainMenu::inst->GoTo(MenuPage::PVP); }
void GoToLootBoxes() { NewMainMenu::inst->GoTo(ShopSection::LOOT_BOXES); }
void GoToInventory() { NewMainMenu::inst->GoTo(MenuPage::INVENTORY); }
void GoToKorvantisPass() { UserXpBtn::inst->OpenKorvantisPass(); }

void GoToPatrol() {
    if (!SidePanels::inst->IsActive() || !PatrolScreen::inst->ShowUp(/*btnClaimGlow=*/false)) return;
    DailyMissionsController::inst->HideDown(/*snd=*/false);
    SoundPlayer::inst->PlayUIPop();
}

// When a task may be dealt, and where its card's button leads.
struct Route {
    DailyTask task;
    DailyMission::CanBeUsed canBeUsed;
    void (*go)();
};
constexpr std::array<Route, kTaskCount> kRoutes{{
    {DailyTask::COMPLETE_MISSIONS, CheckPlanetsAvailable, GoToPlanetMissions},
    {DailyTask::PLAY_PVP, Always, GoToLeague},
    {DailyTask::FIGHT_BOSS, CheckPlanetsAvailable, GoToPlanetMissions},
    {DailyTask::BREAK_ENEMY_PARTS, Always, GoToPlanetMissions},
    {DailyTask::BLOCK_HIT, Always, GoToPlanetMissions},
    {DailyTask::DODGE_HIT, Always, GoToPlanetMissions},
    {DailyTask::OPEN_BOXES, Always, GoToLootBoxes},
    {DailyTask::UPGRADE_EQUIPMENT, CheckInventoryAvailable, GoToInventory},
    {DailyTask::COLLECT_PATROL, CheckPatrolAvailable, GoToPatrol},
    {DailyTask::MERGE_EQUIPMENT, CheckInventoryAvailable, GoToInventory},
    {DailyTask::LEVEL_UP, CheckKorvantisPassAvailable, GoToKorvantisPass},
}};

void PlayAt(ParticleSystem& effect, const Object& place) {
    effect.object->SetPosition(place.Position());
    effect.Play();
}

}  // namespace

KV_COMPONENT(DailyMissionsController);

void DailyMissionsController::OnLoaded(Reader& reader) {
    Panel::OnLoaded(reader);
    const std::vector<DailyMission*> cards = missionsList->object->GetAllInChildren<DailyMission>();
    reader.Require(std::ssize(cards) == kTaskCount, "every task has one card");
    for (DailyMission* card : cards) {
        reader.Require(std::ranges::count(cards, card->task, &DailyMission::task) == 1 &&
                           std::ranges::count(cards, card->id, &DailyMission::id) == 1,
                       card->missionName + " shares its task or its id");
        allMissions.Add(card);
    }
}

void DailyMissionsController::Init() {
    inst = this;
    dmTimesPreparedEver = Clamp(Prefs::DailyMissions_timesPrepared_get(), 0, 1'000'000);
    dmRefreshTimesUsedToday = Clamp(Prefs::DM_refreshTimesUsedToday_get(), 0, 1'000'000);
    InitMotions();
    weeklyMsRewards->Init();
    for (const Route& route : kRoutes) MissionFor(route.task).Init(route.canBeUsed, route.go);
    go_refreshMissions->onDown = [this] { OnRefreshPressed(); };
    refreshCooldown->Init([] { return *MyFirebaseRemoteConfig::daily_missions_refresh_RV_cooldown * 60.; });
    ListenToProgress();
    for (Signal<>* other :
         {&PlanetsMenu::leaving, &PVPscreenMenu::leaving, &NewMainMenu::pageRequested, &UserXpMenu::othersMakeWay})
        other->Connect(this, [this] { HideDown(/*snd=*/false); });
}

void DailyMissionsController::ListenToProgress() {
    DailyProgress::reported.Connect(
        this, [this](DailyTask task, int amount) { MissionFor(task).AddProgress(amount, SavesAtOnce(task)); });
    const auto count = [this](Signal<>& news, DailyTask task) {
        news.Connect(this, [task] { DailyProgress::Report(task); });
    };
    count(PlayerController::hitBlocked, DailyTask::BLOCK_HIT);
    count(PlayerController::hitDodged, DailyTask::DODGE_HIT);
    count(EnemyController::bossFightStarted, DailyTask::FIGHT_BOSS);
    count(CoreItemsController::partBrokenOff, DailyTask::BREAK_ENEMY_PARTS);
}

void DailyMissionsController::InitMotions() {
    lightAlpha = light->color.a;
    SetSwingingLight(tween_light, light->object);

    const auto repeatOnCards = [this](TweenValue& tween, float pause, void (DailyMission::*step)(float)) {
        tween.Set(0.6f, [this, step](float share) {
            for (DailyMission* card : missionsCurr) (card->*step)(share);
        });
        tween.looping = Tween::Looping::REPEAT;
        tween.SetDelay(pause);
    };
    repeatOnCards(tween_rays, 1.5f, &DailyMission::OnUpdate_raysFX);
    repeatOnCards(tween_rewardHop, 1.2f, &DailyMission::OnUpdate_rewardHop);

    tween_rvBtns.Set(0.28f, [this](float share) {
        rt_rvBtnsWrapper->SetActive(true);
        rt_rvBtnsWrapper->SetLocalScale({bodyCurve.Evaluate(share), 1.f, 1.f});
    });
    const auto pulse = [this](float share) {
        if (adIconPulses > 0) rt_adsImgWrapper->SetLocalScale(1.f + 0.17f * share);
    };
    tween_adIcon.Set(0.35f, pulse, Easing::InOutQuad::inst);
    tween_adIcon.onRepeat = [this] {
        if (adIconPulses > 0)
            adIconPulses = adIconPulses == 1 ? -kAdIconRests : adIconPulses - 1;
        else
            adIconPulses = adIconPulses == -1 ? kAdIconPulses : adIconPulses + 1;
    };
    tween_adIcon.looping = Tween::Looping::PING_PONG;
}

bool DailyMissionsController::Activated() { return Unlocks::DailyMissions(); }

// Once in a record's life: a player who is already past the unlocking starts afresh.
void DailyMissionsController::OnFirstFrame() {
    if (Prefs::DM_resetDailyMission_get()) return;
    if (Activated()) ReserDailyMission();
    Prefs::DM_resetDailyMission_set(/*reset=*/true, kSaveNow);
}

void DailyMissionsController::ReserDailyMission() {
    weeklyMsRewards->StartNewProgression();
    PrepareNewMissions();
    OnPackRenewed();
}

bool DailyMissionsController::MissionsInitCheckUp() {
    if (std::exchange(missionsInitCheckUpOk, true)) return false;
    const bool due = Calendar::Now() >= PackEnd();
    due ? PrepareNewMissions() : RebuildPackIfEmpty();
    weeklyMsRewards->WeeklyRewardsInitCheckUp();
    return due;
}

void DailyMissionsController::RebuildPackIfEmpty() {
    if (!missionsCurr.empty()) return;
    for (DailyMission* card : allMissions) {
        if (card->currState != State::OFF) missionsCurr.push_back(card);
    }
    std::ranges::stable_sort(missionsCurr, {}, &DailyMission::siblingID);
}

void DailyMissionsController::PrepareNewMissions() {
    ArmCards(/*firstPack=*/dmTimesPreparedEver <= 0);
    Prefs::DM_refreshTimesUsedToday_set(dmRefreshTimesUsedToday = 0, kSaveLater);
    Prefs::DailyMissions_timesPrepared_set(++dmTimesPreparedEver, kSaveLater);
    DM_MainButton::inst->NewUnseenMissionsPack_toggle(/*toggleOn=*/true, kSaveLater);
    refreshCooldown->ClearDelayData();

    kStart.Set(Calendar::Now().Midnight());
    NotificationController::SendNotificationNewDailyMissionsAvailable(PackEnd().PlusSeconds(12 * kSecondsInHour));
}

void DailyMissionsController::RefreshUncompleteMissions() {
    ArmCards(/*firstPack=*/false);
    Prefs::DM_refreshTimesUsedToday_set(++dmRefreshTimesUsedToday, kSaveLater);
    Prefs::DailyMissions_timesPrepared_set(++dmTimesPreparedEver, kSaveNow);
}

void DailyMissionsController::ArmCards(bool firstPack) {
    missionsCurr.clear();
    for (DailyMission* card : allMissions) card->Defuse();
    SortMissionsByTimesUsed_ascend();
    if (firstPack) {
        DailyMission& earned = *missionsCurr.emplace_back(&MissionFor(DailyTask::COMPLETE_MISSIONS));
        earned.Rearm(kFirstTarget);
        earned.AddProgress(kFirstTarget, kSaveLater);
    }
    for (DailyMission* card : allMissions) {
        if (card->currState == State::OFF && card->canBeUsed()) missionsCurr.emplace_back(card)->Rearm();
    }
    RenewSiblingIDs(kSaveLater);
}

void DailyMissionsController::RenewSiblingIDs(bool write) {
    for (int place = 0; DailyMission * card : missionsCurr) card->SiblingID_set(place++, write);
}

void DailyMissionsController::SortMissionsByTimesUsed_ascend() {
    allMissions.Shuffle();
    for (int i = 0; i < allMissions.Count(); ++i) {
        for (int j = i + 1; j < allMissions.Count(); ++j) {
            if (allMissions[j]->timesUsed < allMissions[i]->timesUsed) std::swap(allMissions[i], allMissions[j]);
        }
    }
}

DailyMission& DailyMissionsController::MissionFor(DailyTask task) const {
    int place = 0;
    while (allMissions[place]->task != task) ++place;
    return *allMissions[place];
}

bool DailyMissionsController::CheckClaim() const {
    return GetMissionToClaim() != nullptr || GetMilestoneToClaim() != nullptr;
}

bool DailyMissionsController::HasUnfinishedMissions() const {
    return std::ranges::count(missionsCurr, State::FINISH, &DailyMission::currState) < std::ssize(missionsCurr);
}

Button* DailyMissionsController::GetMissionToClaim() const {
    const auto found = std::ranges::find(missionsCurr, State::CLAIM, &DailyMission::currState);
    return found != missionsCurr.end() ? (*found)->go_claim : nullptr;
}

DM_MsReward* DailyMissionsController::GetMilestoneToClaim() const { return weeklyMsRewards->GetMilestoneToClaim(); }

std::string DailyMissionsController::GetCompleteMissionNames() {
    std::string names;
    for (const std::string& name : std::exchange(completeMissionNames, {})) names += (names.empty() ? "" : ", ") + name;
    return "[" + names + "]";
}

void DailyMissionsController::OnFrame() {
    if (!missionsInitCheckUpOk || !SidePanels::inst->IsActive() || (timeCapacitor += Time::DeltaTime()) < 1.f) return;
    timeCapacitor = 0.f;
    CheckTimer();
    weeklyMsRewards->CheckTimer();
}

void DailyMissionsController::CheckTimer() {
    if (Calendar::Now() >= PackEnd()) {
        PrepareNewMissions();
        OnPackRenewed();
    }
    UpdateNewMissionsTimerTxt();
}

void DailyMissionsController::OnPackRenewed() {
    if (!IsOff()) ShowUpMissions(/*withStartDelay=*/false);
    CheckRvBtnsEnabled();
    DM_MainButton::inst->MissionsDelayToggle(/*toggleOn=*/false);
}

void DailyMissionsController::UpdateNewMissionsTimerTxt() {
    txt_newMissionsTimer->text = ClockText(SecondsBetween(Calendar::Now(), PackEnd()) % kSecondsInDay);
    DM_MainButton::inst->UpdateTimerTxt(txt_newMissionsTimer->text);
}

void DailyMissionsController::OnRefreshPressed() {
    SoundPlayer::inst->PlayButtonClick();
    const auto refresh = [this] {
        RefreshUncompleteMissions();
        OnPackRenewed();
        pe_missionsRV_fullscreen->Play();
        pe_missionsRV_button->Play();
        SoundPlayer::inst->PlaySoundFX(snd_refresh);
        refreshCooldown->StartDelay(/*toggleImmediately=*/true);
    };
    AdsController::inst->PayWithAd(this, "RV_daily_missions_refresh", refresh);
}

bool DailyMissionsController::CheckRvBtnsEnabled() {
    const bool unfinished = HasUnfinishedMissions();
    if (IsOff()) return !unfinished;
    go_refreshMissions->object->SetActive(unfinished);
    if (unfinished) refreshCooldown->CheckDelay(/*prepareToShow=*/true);
    return !unfinished;
}

void DailyMissionsController::OnMissionRewardGranted(const Object& place, const std::string& missionName) {
    weeklyMsRewards->OnMissionFinished();
    if (CheckRvBtnsEnabled()) DM_MainButton::inst->MissionsDelayToggle(/*toggleOn=*/true);
    DM_MainButton::inst->CheckStartNotif(/*enableAnyway=*/false);
    PlayAt(*pe_missionClaim, place);
    SoundPlayer::inst->PlaySoundFX(snd_claim2);
    rewardClaimed.Raise(true);
    completeMissionNames.push_back(missionName);
}

void DailyMissionsController::OnMilestoneRewardGranted(const Object& place) {
    DM_MainButton::inst->CheckStartNotif(/*enableAnyway=*/false);
    PlayAt(*pe_milestoneReward, place);
    SoundPlayer::inst->PlaySoundFX(snd_claim2);
    rewardClaimed.Raise(false);
}

bool DailyMissionsController::ShowUp(bool sfx) {
    if (!Open()) return false;
    closesWithSound = true;
    RebuildPackIfEmpty();
    ShowUpTabContent();
    tween_light.direction = Tween::Direction::RANDOM;
    tween_light.Start();
    if (sfx) {
        SoundPlayer::inst->PlayUIPop();
        SoundPlayer::inst->PlayAudio(AudioName::EnterDailyMission);
    }
    ShowOnGameStart = false;
    SortMission();
    return true;
}

void DailyMissionsController::ShowUpTabContent() {
    weeklyMsRewards->PrepareAndShow();
    CheckRvBtnsEnabled();
    UpdateNewMissionsTimerTxt();
    timeCapacitor = 0.f;
    ShowUpMissions(/*withStartDelay=*/true);

    tween_rays.Start(0.7f);
    tween_rewardHop.Start(0.6f);
    rt_rvBtnsWrapper->SetActive(false);
    tween_rvBtns.Start(0.6f);
    rt_adsImgWrapper->SetLocalScale(1.f);
    adIconPulses = kAdIconPulses;
    tween_adIcon.Start(1.f);
}

void DailyMissionsController::ShowUpMissions(bool withStartDelay) {
    DailyMission::invertPivot = Tween::RandomBoolean();
    float delay = withStartDelay ? kFirstCardDelay : 0.f;
    for (bool even = true; DailyMission * card : missionsCurr) {
        card->ShowUp(delay, std::exchange(even, !even));
        delay += kDelayBetweenCards;
    }
    missionsList->SetVerticalNormalizedPosition(1.f);
}

void DailyMissionsController::SortMission() {
    std::vector<DailyMission*> cards = missionsList->object->GetAllInChildren<DailyMission>();
    std::ranges::stable_sort(cards, std::greater(), &DailyMission::ValueSort);
    for (int place = 0; DailyMission * card : cards) card->object->SetSiblingIndex(place++);
}

void DailyMissionsController::HideDown(bool snd) {
    if (IsOn()) closesWithSound = snd;
    Close();
}

bool DailyMissionsController::Dismiss() {
    const bool goes = IsOnOrOpening();
    HideDown(/*snd=*/true);
    return goes;
}

void DailyMissionsController::OnBackdropTap() {
    if (IsOn()) Dismiss();
}

void DailyMissionsController::OnCloseButton() {
    if (CloseIsPending()) return;
    Dismiss();
    closedByButton.Raise();
}

void DailyMissionsController::Pose(float value) {
    Panel::Pose(value);
    light->SetAlpha(lightAlpha * value);
}

void DailyMissionsController::OnClosing() {
    DM_MainButton::inst->CheckStartNotif(/*enableAnyway=*/false);
    if (closesWithSound) {
        SoundPlayer::inst->PlayButtonClick();
        SoundPlayer::inst->PlayAudio(AudioName::ExitDailyMission);
    }
    SpecialOffer_SideBtn::CheckShowOnGameStart();
    Lesson::GiveChance(LessonCue::XP_CLAIM);
}

void DailyMissionsController::OnClosed() {
    weeklyMsRewards->Deact();
    for (DailyMission* card : allMissions) card->Deact();
    for (TweenValue* tween : {&tween_light, &tween_rays, &tween_rewardHop, &tween_rvBtns, &tween_adIcon})
        tween->Break();
}

void DailyMissionsController::ShowSample(int /*face*/) {
    MissionFor(DailyTask::BLOCK_HIT).AddProgress(8, kSaveLater);
    for (int step = 0; step < 4; ++step) weeklyMsRewards->OnMissionFinished();
    DM_MainButton::inst->ShowDMwindow(/*sfx=*/true);
}

}  // namespace kv
