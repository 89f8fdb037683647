#include "presentation/effects/oops_msg.h"

#include "core/record/prefs_core.h"
#include "platform/interface/image.h"
#include "platform/interface/text.h"

namespace kv {
namespace {

constexpr float kRefusalTime = 0.95f;

}  // namespace

KV_COMPONENT(OopsMsg);

void OopsMsg::OnCreate() {
    inst = this;
    color_bg = bgImg->color;
    color_txt = txt->color;
    tween.Set(kRefusalTime, [this](float progress) { Pose(progress); });
    tween.onComplete = [this] { object->SetActive(false); };
    object->SetActive(false);
}

void OopsMsg::ShowUp(std::string_view msg, float effectTime, float startPosY, float deltaY) {
    object->SetActive(true);
    txt->text = msg;
    height = startPosY;
    slide = deltaY;
    tween.SetTime(effectTime < 0.f ? kRefusalTime : effectTime);
    tween.Start();
}

void OopsMsg::ShowLackOf(Currency currency) { ShowUp(currency == Currency::COINS ? COINS_OOPS : CORES_OOPS); }

void OopsMsg::DeactIf(std::string_view str) {
    if (txt->text != str) return;
    tween.Break();
    object->SetActive(false);
}

void OopsMsg::Pose(float progress) {
    const float alpha = curve_alpha.Evaluate(progress);
    rt->SetAnchoredPosition({0.f, height + slide * curve_pos.Evaluate(progress)});
    bgImg->color = Tween::GetColorWithAlphaMultiplied(color_bg, alpha);
    txt->color = color_txt.WithAlpha(alpha);
}

}  // namespace kv
