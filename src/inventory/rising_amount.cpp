#include "inventory/rising_amount.h"

#include "equipment/equipment_spec.h"
#include "platform/interface/text.h"

namespace kv {

KV_COMPONENT(RisingAmount);

void RisingAmount::OnLoaded(Reader&) {
    tween_upEffect.Set(upAmountEffectTime, [this](float share) {
        upgradedAmountTxt->SetAlpha(curve_alpha.Evaluate(share));
        upgradedAmountTxt->GetRect()->SetAnchoredY(upAmountDY * Easing::OutQuad::Evaluate(share));
    });
    tween_upEffect.onComplete = [this] { Hide(); };
}

void RisingAmount::Show(std::string amount) {
    upgradedAmountTxt->text = std::move(amount);
    object->SetActive(true);
    tween_upEffect.Start();
}

void RisingAmount::ShowGain(float gain, const EquipmentSpec& spec) {
    Show((gain > 0.f ? "+" : "") + EquipmentSpec::FloatToString(gain) + spec.valueAppend);
}

void RisingAmount::Hide() {
    tween_upEffect.Break();
    object->SetActive(false);
}

}  // namespace kv
