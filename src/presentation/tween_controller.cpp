#include "presentation/tween_controller.h"

namespace kv {

KV_COMPONENT(TweenController);

void TweenController::Init() {
    if (inst == nullptr)
        inst = this;
    else if (inst != this)
        object->Destroy();
}

float TweenController::GetUnscaledDeltaTime() {
    if (applicationPaused) return normalUDT > 0.f ? *normalUDT : MAX_UDT;
    const float frame = Time::UnscaledDeltaTime();
    if (normalUDT <= 0.f) return Min(frame, MAX_UDT);
    if (frame > normalUDT) return normalUDT;
    normalUDT = -1.f;
    return frame;
}

void TweenController::OnApplicationPause(bool paused) {
    if (paused) normalUDT = Min(Time::UnscaledDeltaTime(), MAX_UDT);
    applicationPaused = paused;
}

}  // namespace kv
