#include "enemies/roster_two/rocket.h"

#include <algorithm>

#include "platform/graphics/particle_system.h"

namespace kv {

KV_COMPONENT(Rocket);

void Rocket::MakeSpares(int count) {
    for (int made = 0; made < count; ++made) copies.push_back(bulletFX->object->Copy(object));
}

void Rocket::Initialize(Action callback) {
    object->SetActive(true);
    if (std::ranges::all_of(copies, &Object::IsActiveSelf)) MakeSpares(1);
    StartSequence(Fly(*std::ranges::find(copies, false, &Object::IsActiveSelf), std::move(callback)));
}

Vector3 Rocket::Evaluate(float t) const {
    t = Clamp01(t);
    const Vector3 middle = midPos->Position();
    return Lerp(Lerp(startPos->Position(), middle, t), Lerp(middle, endPos->Position(), t), t);
}

Sequence Rocket::Fly(Object* copy, Action callback) {
    copy->SetPosition(startPos->Position());
    copy->SetActive(true);
    copy->Get<ParticleSystem>()->Play();
    for (float t = 0.f; t < 1.f;) {
        t += Time::DeltaTime() * speed;
        copy->SetPosition(Evaluate(t));
        co_await NextFrame();
    }
    Invoke(callback);
    copy->SetActive(false);
}

void Rocket::OnDisable() {
    for (Object* copy : copies) copy->SetActive(false);
}

}  // namespace kv
