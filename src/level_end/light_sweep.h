#pragma once

#include "platform/scene/component.h"
#include "presentation/tween.h"

namespace kv {

class Image;

// A glint that crosses a button again and again, from where its Image is laid out to the mirrored place.
class LightSweep final : public Component {
public:
    void Start(float delay = -1.f);
    void Stop();  // and goes back to its start

    // scene
    float time = 0.5f;
    float pause = 0.f;
    std::optional<Curve> curve_alpha;  // a factor along its way

    void Describe(auto& fields) { KV_FIELDS(time, pause, curve_alpha); }
    void OnLoaded(Reader& reader) override;
    void OnDisable() override { Stop(); }

private:
    void Place(float share);

    Image* img_ray = nullptr;
    float rayStartX = 0.f;
    float alpha = 1.f;
    TweenValue tween_ray;
};

}  // namespace kv
