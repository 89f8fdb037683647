#include "presentation/rewards/get_your_reward.h"

#include "platform/interface/graphic.h"
#include "presentation/sound_player.h"

namespace kv {
namespace {

using State = FlowChecker::FlowState;

constexpr float kFadeInTime = 0.15f;
constexpr float kStayTime = 0.65f;
constexpr float kFadeOutTime = 0.3f;
constexpr float kVolume = 1.1f;

}  // namespace

KV_COMPONENT(GetYourReward);

void GetYourReward::OnCreate() {
    inst = this;
    for (const Graphic* graphic : graphics) colors.push_back(graphic->color);
    tween.Set(kFadeInTime, [this](float progress) { Paint(progress); });
    tween.onComplete = [this] { OnStageEnded(); };
    object->SetActive(false);
}

void GetYourReward::StartFX(float posY) {
    object->SetActive(true);
    rt->SetAnchoredPosition({0.f, posY});
    Enter(State::FLOW_TO_ON, kFadeInTime);
    PlaySFX();
}

void GetYourReward::PlaySFX() const { SoundPlayer::inst->PlaySoundFX(sndFX, kVolume); }

void GetYourReward::Enter(State state, float seconds) {
    flowChecker.currState = state;
    tween.SetTime(seconds);
    tween.Start();
}

void GetYourReward::Paint(float progress) {
    if (flowChecker.currState == State::ON) return;
    const float opacity = flowChecker.currState == State::FLOW_TO_ON ? progress : 1.f - progress;
    for (std::size_t i = 0; i < graphics.size(); ++i)
        graphics[i]->color = Tween::GetColorWithAlphaMultiplied(colors[i], opacity);
}

void GetYourReward::OnStageEnded() {
    if (flowChecker.currState == State::FLOW_TO_ON) {
        Enter(State::ON, kStayTime);
    } else if (flowChecker.currState == State::ON) {
        Enter(State::FLOW_TO_OFF, kFadeOutTime);
    } else {
        flowChecker.currState = State::OFF;
        object->SetActive(false);
    }
}

}  // namespace kv
