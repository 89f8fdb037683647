#include "combat/hud/charge_fill.h"

#include "platform/interface/image.h"
#include "platform/interface/rect.h"

namespace kv {

KV_COMPONENT(ChargeFill);

void ChargeFill::OnCreate() {
    inst = this;
    maskPosStd = rt_mask->AnchoredPosition();
    fillPosStd = img_fill->GetRect()->AnchoredPosition();
    HideDown();
}

void ChargeFill::SetPercent(float percent) {
    const Vector2 sunk{0.f, rt_mask->Height() * (1.f - percent)};
    rt_mask->SetAnchoredPosition(maskPosStd - sunk);
    img_fill->GetRect()->SetAnchoredPosition(fillPosStd + sunk);
    img_fill->color = fillGradient.Evaluate(percent);
}

}  // namespace kv
