#include "presentation/tuned_easings.h"

#include "platform/base/math.h"

namespace kv {
namespace {

// Swings around 1, ever less.
float Spring(const ElasticEasing& easing, float u) {
    const float period = easing.dispersion * easing.scale;
    return std::pow(easing.power, -10.f * u) * std::sin((easing.dispersion * u - period / 4.f) * 2.f * kPi / period) +
           1.f;
}

}  // namespace

float BackEasing::In(float t) const { return t == 1.f ? 1.f : t * t * ((jump + 1.f) * t - jump); }

float BackEasing::Out(float t) const { return 1.f - In(1.f - t); }

float BackEasing::InOut(float t) const {
    const BackEasing stronger{.jump = jump * m};
    const float u = 2.f * t;
    return u < 1.f ? stronger.In(u) / 2.f : (stronger.Out(u - 1.f) + 1.f) / 2.f;
}

float ElasticEasing::Out(float t) const {
    const float u = t / dispersion;
    return u == 0.f || u == 1.f ? u : Spring(*this, u);
}

float ElasticEasing::InOut(float t) const {
    if (t > 0.5f) return wobble ? Out(2.f * t - 1.f) : Out(2.f * t - 1.f) / 2.f + 0.5f;
    if (t == 0.5f) return wobble ? 0.f : 0.5f;
    const float swing = Spring(*this, 1.f - 2.f * t);
    return wobble ? swing : (1.f - swing) / 2.f;
}

}  // namespace kv
