#include "platform/interface/slider.h"

#include "platform/interface/canvas.h"
#include "platform/interface/image.h"

namespace kv {

KV_COMPONENT(Slider);

void Slider::SetValue(float newValue) {
    const float before = value;
    SetValueWithoutNotify(newValue);
    if (value != before) onValueChanged.Raise(value);
}

void Slider::SetValueWithoutNotify(float newValue) {
    value = Clamp01(newValue);
    if (fill != nullptr) fill->fillAmount = value;
    if (handle != nullptr) handle->SetAnchor({value, 0.5f});
}

void Slider::HandleDrag(Vector2 pixel) {
    const Rect& along = track != nullptr ? *track : *GetRect();
    const std::optional<Vector2> point = Canvas::ScreenToLocal(pixel, *along.object);
    if (point && IsHeld()) SetValue(InverseLerp(along.LocalBox().low.x, along.LocalBox().high.x, point->x));
}

}  // namespace kv
