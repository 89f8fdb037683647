#include <benchmark/benchmark.h>

#include "platform/engine.h"
#include "platform/scene/component.h"

namespace kv {
namespace {

class Walker : public Component {
    void OnFrame() override {
        object->SetLocalPosition(object->LocalPosition() + Vector3::Forward() * Time::DeltaTime());
    }
};
KV_COMPONENT(Walker);

class Statue : public Component {};
KV_COMPONENT(Statue);

void Frame_2000Objects200Acting(benchmark::State& state) {
    Engine engine({.keepJournal = false});
    for (int i = 0; i < 2000; ++i) engine.LoadText(i % 10 == 0 ? R"({"Walker": {}})" : R"({"Statue": {}})");
    for (auto _ : state) engine.Step();
}
BENCHMARK(Frame_2000Objects200Acting)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace kv
