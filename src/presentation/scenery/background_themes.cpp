#include "presentation/scenery/background_themes.h"

#include "core/fight.h"

namespace kv {
namespace {

constexpr float kCloudDegreesPerSecond = 1.f;
constexpr float kUfoDegreesPerSecond = 25.f;

void Yaw(Object* turning, float degreesPerSecond) {
    turning->SetLocalEuler(turning->LocalEuler() + Vector3::Up() * (degreesPerSecond * Time::DeltaTime()));
}

}  // namespace

KV_COMPONENT(BackgroundCity);
KV_COMPONENT(BackgroundAlien2);
KV_COMPONENT(BackgroundAlien3);
KV_COMPONENT(BackgroundDesert);
KV_COMPONENT(BackgroundForest);
KV_COMPONENT(BackgroundJapan);
KV_COMPONENT(BackgroundMilitaryBase);
KV_COMPONENT(BackgroundPort);
KV_COMPONENT(BackgroundAlienForest1);
KV_COMPONENT(BackgroundMars);
KV_COMPONENT(BackgroundMoon);

void BackgroundCity::Prepare(bool setSkyboxParamsImmediately, bool prepareStickmenImmediately) {
    Background::Prepare(setSkyboxParamsImmediately, prepareStickmenImmediately);
    propsSkibidi->SetActive(Fight::now->isSkibidi);
    propsNormal->SetActive(!Fight::now->isSkibidi);
}

void BackgroundAlien2::Describe(Fields& fields) {
    Background::Describe(fields);
    KV_FIELDS(cloudsTransform, ufoTransform);
}

void BackgroundAlien2::Prepare(bool setSkyboxParamsImmediately, bool prepareStickmenImmediately) {
    Background::Prepare(setSkyboxParamsImmediately, prepareStickmenImmediately);
    active = true;
}

void BackgroundAlien2::Disable() {
    Background::Disable();
    active = false;
}

void BackgroundAlien2::OnFrame() {
    if (!active) return;
    Yaw(cloudsTransform, kCloudDegreesPerSecond);
    Yaw(ufoTransform, kUfoDegreesPerSecond);
}

}  // namespace kv
