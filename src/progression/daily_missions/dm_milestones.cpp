#include "progression/daily_missions/dm_milestones.h"

#include "core/record/timer_start.h"
#include "equipment/up_cards_controller.h"
#include "platform/base/random.h"
#include "platform/interface/button.h"
#include "platform/interface/image.h"
#include "platform/interface/text.h"
#include "presentation/kit/reward_cell.h"
#include "presentation/kit/widgets.h"
#include "progression/daily_missions/daily_missions_controller.h"
#include "progression/daily_missions/dm_main_button.h"
#include "progression/flourishes.h"

namespace kv {
namespace {

using Prefs = PrefsProgression;

constexpr TimerStart kStart{"dmWmsR", TimerStart::kLongestJourney};
constexpr Color ColorGranted{0.690196f, 0.690196f, 0.690196f, 1.f};
constexpr int kLastCardType = UpCardsController::CardsTypesQuantity - 1;
constexpr float kFlareTime = 0.44f;
constexpr float kSlideTime = 0.47f, kSlideDelay = 0.3f;
constexpr float kPulseTime = 0.6f;

DailyMissionsController& Window() { return *DailyMissionsController::inst; }

// Midnight; long past if no track ever began.
DateTime TrackEnd() {
    const std::optional<DateTime> start = kStart.Get(Calendar::Now().Midnight());
    return start ? start->Midnight().PlusSeconds(DM_WeeklyMsRewards::DaysToRefresh * kSecondsInDay) : DateTime{};
}

}  // namespace

KV_COMPONENT(DM_MsReward);
KV_COMPONENT(DM_MsProgressBar);
KV_COMPONENT(DM_WeeklyMsRewards);

void DM_MsReward::Init(UpCardType cardType) {
    currState = Prefs::DmMsRewardID_state_get(id);
    SetCardType(cardType);
    btn_claim->onClick.Connect(this, [this] { Claim(); });
}

void DM_MsReward::SetCardType(UpCardType cardType) {
    upCardType = cardType;
    const std::array kinds{RewardKindOf(lootBoxType), RewardKindOf(upCardType), RewardKind::CORES, RewardKind::SKIPITS,
                           RewardKind::COINS};
    cell->Show(kinds[static_cast<std::size_t>(rewardType)], quantity);
}

void DM_MsReward::SetState(State state, bool write) { Prefs::DmMsRewardID_state_set(id, currState = state, write); }

void DM_MsReward::CheckAndPrepare(int stepsComplete) {
    if (stepsComplete >= stepsToGet && currState == State::AWAITING) {
        SetState(State::CLAIM, kSaveNow);
        DM_MainButton::inst->CheckStartNotif(/*enableAnyway=*/true);
    }
    if (!Window().IsOnOrOpening()) return;
    go_blur->SetActive(currState == State::CLAIM);
    go_checkMark->SetActive(currState == State::GRANTED);
    btn_claim->SetEnabled(currState == State::CLAIM);
    SetCardType(upCardType);
    cell->icon->color = currState == State::GRANTED ? ColorGranted : Color::White();
    cell->tile->color = cell->tile->color * cell->icon->color;
    cell->object->SetLocalScale(1.f);
}

void DM_MsReward::UpdateShowUp(float percent) {
    cell->tile->GetRect()->SetAnchoredX(-object->LocalPosition().x * percent);
}

void DM_MsReward::OnUpdate_ScaleClaimFX(float percent) {
    if (currState == State::CLAIM) cell->object->SetLocalScale({1.f - 0.08f * percent, 1.f + 0.14f * percent, 1.f});
}

void DM_MsReward::Claim() {
    if (currState != State::CLAIM) return;
    SetState(State::GRANTED, kSaveNow);
    CheckAndPrepare(-1);
    Window().OnMilestoneRewardGranted(*btn_claim->object);
    const Reward reward{
        .lootBoxType = lootBoxType, .upCardType = upCardType, .typeReward = rewardType, .quantity = quantity};
    RewardController::GetReward(reward, object, [] { Window().HideDown(/*snd=*/false); });
}

void DM_MsProgressBar::Init() {
    tween_flareFX.Set(kFlareTime, [this, start = flare->GetRect()->AnchoredPosition().x](float share) {
        flare->GetRect()->SetAnchoredX(start - 2.f * start * share);
        flare->SetAlpha(curve_hill.Evaluate(share));
    });
    tween_flareFX.onComplete = [this] { flare->object->SetActive(false); };
}

void DM_MsProgressBar::Prepare() {
    tween_flareFX.Break();
    flare->object->SetActive(false);
}

void DM_MsProgressBar::SetProgress(int count, bool withFX) {
    for (int step = 0; Object * light : divisions->Children()) light->SetActive(step++ < count);
    if (!withFX) return;
    flare->object->SetActive(true);
    tween_flareFX.Start();
}

void DM_WeeklyMsRewards::OnLoaded(Reader& reader) {
    for (const DM_MsReward* reward : rewards)
        reader.Require(reward->stepsToGet <= progressBar->weeklyMissionsCount(), "a reward lies beyond the last step");
}

void DM_WeeklyMsRewards::Init() {
    missionsCompleteCounter = Clamp(Prefs::DM_WeeklyMissionsComplete_get(), 0, progressBar->weeklyMissionsCount());
    for (DM_MsReward* reward : rewards)
        reward->Init(static_cast<UpCardType>(Clamp(Prefs::DM_rewardCard_get(), 0, kLastCardType)));
    progressBar->Init();

    const auto forAll = [this](void (DM_MsReward::*step)(float)) {
        return [this, step](float share) {
            for (DM_MsReward* reward : rewards) (reward->*step)(share);
        };
    };
    tween_showUp.Set(1.f, 0.f, kSlideTime, forAll(&DM_MsReward::UpdateShowUp), Easing::OutQuad::inst);
    tween_showUp.onStartDelayComplete = [this] {
        for (DM_MsReward* reward : rewards) reward->object->SetActive(true);
        tween_showUp.onUpdate(1.f);
        CheckRewards();
    };
    tween_showUp.onComplete = [this] { tween_claimScaleFX.Start(); };
    tween_claimScaleFX.Set(kPulseTime, forAll(&DM_MsReward::OnUpdate_ScaleClaimFX), Easing::InOutQuad::inst);
    tween_claimScaleFX.looping = Tween::Looping::PING_PONG;

    SetSandWatch(tween_sandWatch, rt_sandWatch);
}

void DM_WeeklyMsRewards::WeeklyRewardsInitCheckUp() {
    if (Calendar::Now() >= TrackEnd()) StartNewProgression();
}

void DM_WeeklyMsRewards::StartNewProgression() {
    Prefs::DM_WeeklyMissionsComplete_set(missionsCompleteCounter = 0, kSaveNow);
    kStart.Set(Calendar::Now().Midnight());
    const int cardType = Random::Range(0, kLastCardType + 1);
    for (DM_MsReward* reward : rewards) {
        reward->Rearm(kSaveLater);
        reward->SetCardType(static_cast<UpCardType>(cardType));
    }
    Prefs::DM_rewardCard_set(cardType, kSaveNow);
}

void DM_WeeklyMsRewards::CheckTimer() {
    if (Calendar::Now() < TrackEnd()) return UpdateTimerTxt();
    StartNewProgression();
    if (Window().IsOnOrOpening()) PrepareAndShow();
    DM_MainButton::inst->CheckStartNotif(/*enableAnyway=*/false);
}

void DM_WeeklyMsRewards::UpdateTimerTxt() {
    if (!object->IsActive()) return;
    const std::int64_t left = SecondsBetween(Calendar::Now(), TrackEnd()), days = left / kSecondsInDay;
    text_timer->text = (days > 0 ? ToText(days) + "d " : "") + ClockText(left % kSecondsInDay);
}

void DM_WeeklyMsRewards::OnMissionFinished() {
    missionsCompleteCounter = Min(missionsCompleteCounter + 1, progressBar->weeklyMissionsCount());
    Prefs::DM_WeeklyMissionsComplete_set(missionsCompleteCounter, kSaveNow);
    CheckRewards();
    progressBar->SetProgress(missionsCompleteCounter, /*withFX=*/true);
}

void DM_WeeklyMsRewards::CheckRewards() {
    for (DM_MsReward* reward : rewards) reward->CheckAndPrepare(missionsCompleteCounter);
}

DM_MsReward* DM_WeeklyMsRewards::GetMilestoneToClaim() const {
    const auto found = std::ranges::find(rewards, DM_MsReward::State::CLAIM, &DM_MsReward::currState);
    return found != rewards.end() ? *found : nullptr;
}

void DM_WeeklyMsRewards::PrepareAndShow() {
    object->SetActive(true);
    UpdateTimerTxt();
    for (DM_MsReward* reward : rewards) reward->object->SetActive(false);
    progressBar->Prepare();
    progressBar->SetProgress(missionsCompleteCounter, /*withFX=*/false);
    tween_showUp.Start(kSlideDelay);
    tween_sandWatch.Start();
}

void DM_WeeklyMsRewards::Deact() {
    for (TweenValue* tween : {&tween_showUp, &tween_sandWatch, &tween_claimScaleFX}) tween->Break();
    object->SetActive(false);
}

}  // namespace kv
