#include "level_end/boosters/powerup_controller.h"

#include "combat/player_controller.h"
#include "combat/player_robot.h"
#include "level_end/boosters/powerup_display.h"
#include "level_end/boosters/powerup_popup.h"
#include "level_end/boosters/try_weapon_popup.h"
#include "platform/interface/image.h"
#include "presentation/sound_player.h"
#include "ui/try_weapon_warning.h"

namespace kv {
namespace {

constexpr float kPopupDelay = 0.15f;
constexpr float kFlashTime = 0.77f;
constexpr float kFlashAlpha = 0.7f;

}  // namespace

KV_COMPONENT(PowerupController);

void PowerupController::Init() {
    inst = this;
    powerupPopup->Init();
    powerupDisplayNotif->Init();
    tryWeaponPopup->Init();
    tryWeaponWarning->Init();
    tween_imgFlash.Set(kFlashTime,
                       [this](float share) { img_bg->SetAlpha(kFlashAlpha * curve_flash_once.Evaluate(share)); });
    tween_imgFlash.onComplete = [this] { img_bg->SetEnabled(false); };
    img_bg->SetEnabled(false);
}

bool PowerupController::OnLevelStart(bool ignoreThisBattle) {
    Fight::now->currPowerup = PowerupType::NONE;
    return !ignoreThisBattle && powerupPopup->TryToShowUp(kPopupDelay);
}

void PowerupController::OnPowerupActivated(PowerupType powerupType, const AudioClip* sfx) {
    Fight::now->currPowerup = powerupType;
    powerupDisplayNotif->Show(powerupType);
    if (powerupType == PowerupType::DAMAGE) PlayerController::inst->playerRobot->PlayHandsDamageBoosterFX();
    SoundPlayer::inst->PlaySoundFX(sfx);
    img_bg->SetEnabled(true);
    tween_imgFlash.Start();
}

void PowerupController::OnLeveFinished(float delay) {
    if (CurrentPowerup() == PowerupType::NONE) return;
    powerupDisplayNotif->Hide(delay);
    if (CurrentPowerup() == PowerupType::DAMAGE) PlayerController::inst->playerRobot->StopHandsDamageBoosterFX();
}

}  // namespace kv
