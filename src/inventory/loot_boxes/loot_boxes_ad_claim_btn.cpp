#include "inventory/loot_boxes/loot_boxes_ad_claim_btn.h"

#include "core/player_prefs_controller.h"
#include "core/remote/my_firebase_remote_config.h"
#include "inventory/loot_boxes/ad_claim_lb_promo.h"
#include "inventory/loot_boxes/lboxes_controller.h"
#include "platform/base/number_text.h"
#include "platform/interface/button.h"
#include "platform/interface/text.h"
#include "presentation/sound_player.h"
#include "presentation/tween_shorthand.h"
#include "publisher_sdk/ads_controller.h"
#include "ui/menu/new_main_menu.h"
#include "ui/offers/offer_cooldown_timer.h"

namespace kv {
namespace {

using Record = PlayerPrefsController;

constexpr int kOfferedAfterLevel = 7;  // together with the daily missions
constexpr int kMinute = 60, kHour = 60 * kMinute;
constexpr double kWindowLength = kHour, kRestBetweenWindows = 5 * kMinute;
constexpr float kArrowTime = 1.f, kArrowPause = 1.f;

}  // namespace

KV_COMPONENT(LootBoxes_ACB_ModuleCooldown);
KV_COMPONENT(LootBoxes_AdClaimBtn);

void LootBoxes_ACB_ModuleCooldown::OnLoaded(Reader& reader) {
    cooldownTimer = object->Get<OfferCooldownTimer>();
    reader.Require(cooldownTimer != nullptr, "the cooldown needs an OfferCooldownTimer on its object");
}

void LootBoxes_ACB_ModuleCooldown::Init() {
    inited = true;
    tween_rotateArrow.Set(kArrowTime, [this](float share) {
        rt_arrow->object->SetLocalEuler({0.f, 0.f, -360.f * share});
    });
    tween_rotateArrow.startState = Tween::State::DELAY;
    Repeat(tween_rotateArrow, kArrowPause);
    cooldownTimer->Init(LBoxesController::FreeBoxesCooldownSeconds);
    object->SetActive(false);
}

void LootBoxes_ACB_ModuleCooldown::OnEnable() {
    if (!inited) return;
    rt_arrow->object->SetLocalEuler({});
    tween_rotateArrow.Start();
}

void LootBoxes_AdClaimBtn::Init() {
    if (!StoredWindowEnd()) StartWindow();
    BaseInit();
    inst = this;
    moduleCooldown->Init();
    moduleCooldown->cooldownTimer->offerShown.Connect(this, [this](bool shown) { SetActiveTime(shown); });
    object->GetInChildren<Button>()->onClick.Connect(this, OnClick);
    object->SetActive(false);
}

std::optional<DateTime> LootBoxes_AdClaimBtn::StoredWindowEnd() const {
    const std::optional<std::int64_t> ticks = ParseInt64(Record::GetTimeTicks_byID(timeID));
    if (!ticks || *ticks < 0 || *ticks > DateTime::Largest().ticks) return std::nullopt;
    return DateTime{*ticks};
}

void LootBoxes_AdClaimBtn::StartWindow() {
    timeActive = Calendar::Now().PlusSeconds(kWindowLength);
    Record::SetTimeTicks_byID(timeID, ToText(timeActive.ticks));
}

void LootBoxes_AdClaimBtn::OnShowUp() {
    if (Record::level <= kOfferedAfterLevel) return;
    timeActive = StoredWindowEnd().value_or(DateTime{});
    if (Calendar::Now().SecondsSince(timeActive) >= kRestBetweenWindows) StartWindow();
    const double left = timeActive.SecondsSince(Calendar::Now());
    object->SetActive(left >= 0. && left <= kWindowLength);  // more is left only after the clock was put back
    moduleCooldown->cooldownTimer->CheckDelay(/*prepareToShow=*/true);
}

void LootBoxes_AdClaimBtn::OnDeact() { moduleCooldown->StopArrow(); }

// A window that ends before the player's eyes holds at zero, and can still be claimed.
void LootBoxes_AdClaimBtn::OnFrame() {
    const auto seconds = static_cast<std::int64_t>(Max(timeActive.SecondsSince(Calendar::Now()), 0.));
    if (std::exchange(secondsShown, seconds) == seconds) return;
    txt_Time->text =
        ToText(seconds / kHour % 24) + " : " + ToText(seconds % kHour / kMinute) + " : " + ToText(seconds % kMinute);
}

void LootBoxes_AdClaimBtn::OnClick() {
    const bool mapTakesClicks = NewMainMenu::inst->ButtonOf(MenuPage::MISSIONS)->CanHideDownThisMenu();
    if (!SidePanels::inst->IsActive() || !mapTakesClicks) return;
    SoundPlayer::inst->PlayUIPop();
    AdClaimLB_Promo::inst->TryToShowUp();
}

bool LootBoxes_AdClaimBtn::OnClickAdClaim() {
    if (!AdsController::inst->IsRVready()) {
        AdsController::SayNoAds();
        return false;
    }
    const std::string placement = "RV_" + ToText(*MyFirebaseRemoteConfig::how_many_free_box_per_RV) + "_free_boxs";
    const auto onSuccess = [this, placement] {
        if (AdsController::inst->CheckRvReallyWatched(placement)) GrantBoxes();
    };
    AdsController::inst->ShowRewardedAd(this, onSuccess, {}, placement);
    return true;
}

void LootBoxes_AdClaimBtn::GrantBoxes() {
    StartWindow();
    LBoxesController::inst->AddBoxesFromOutside(LootBoxType::SIMPLE, MyFirebaseRemoteConfig::how_many_free_box_per_RV,
                                                /*sfx=*/true, kSaveNow);
    LBoxesController::inst->OpenGreenLootBoxes();
    moduleCooldown->cooldownTimer->StartDelay(/*toggleImmediately=*/true);
}

}  // namespace kv
