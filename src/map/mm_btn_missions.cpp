#include "map/mm_btn_missions.h"

#include "platform/graphics/particle_system.h"
#include "platform/interface/graphic.h"
#include "platform/interface/groups.h"
#include "presentation/main_camera.h"
#include "presentation/sound_player.h"
#include "ui/menu/big_buttons.h"

namespace kv {
namespace {

constexpr float kCameraTime = 0.45f;

}  // namespace

KV_COMPONENT(MM_Btn_Missions);

void MM_Btn_Missions::Init() {
    MM_Btn::Init();
    inst = this;
}

bool MM_Btn_Missions::CanShowUpThisMenu() const { return ButtonPlay::inst->IsOff(); }

bool MM_Btn_Missions::CanHideDownThisMenu() const { return ButtonPlay::inst->IsOn(); }

void MM_Btn_Missions::ShowUpThisMenu() {
    MainCamera::inst->GoPrepare(kCameraTime);
    ButtonPlay::inst->Show();

    if (!std::exchange(clickSFX, true)) return;
    SoundPlayer::inst->PlayUIPop();
    SoundPlayer::inst->PlayAudio(AudioName::EnterPlay);
}

void MM_Btn_Missions::HideDownThisMenu() { ButtonPlay::inst->Hide(); }

void MM_Btn_Missions::ToggleThisMenuOn() {
    MainCamera::inst->Prepare();
    ButtonPlay::inst->Show();
}

}  // namespace kv
