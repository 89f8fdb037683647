#include <gtest/gtest.h>

#include <set>

#include "platform/base/curve.h"
#include "platform/base/random.h"
#include "platform/engine.h"

namespace kv {
namespace {

TEST(Rounding, HalvesGoToTheEvenNeighbourAndNothingOverflows) {
    const std::pair<float, int> cases[] = {{0.5f, 0}, {1.5f, 2}, {2.5f, 2}, {-2.5f, -2}, {3e9f, INT32_MAX}, {NAN, 0}};
    for (const auto& [value, rounded] : cases) EXPECT_EQ(RoundToInt(value), rounded) << value;
}

TEST(Curve, HoldsItsEndsOrRepeatsAndNeverOvershoots) {
    const std::vector<Vector2> keys{{0.f, 0.f}, {0.1f, 0.9f}, {0.5f, 1.f}, {1.f, -1.f}};
    const Curve holding(keys), repeating(keys, Curve::Shape::SMOOTH, true);
    EXPECT_EQ(holding.Evaluate(-0.25f), 0.f);
    EXPECT_EQ(holding.Evaluate(1.5f), -1.f);
    EXPECT_EQ(repeating.Evaluate(-0.25f), holding.Evaluate(0.75f));
    EXPECT_EQ(repeating.Evaluate(1.5f), 1.f);
    EXPECT_EQ(repeating.Evaluate(1.f), -1.f);
    for (float time = 0.f; time < 1.f; time += 0.01f) EXPECT_LE(std::abs(holding.Evaluate(time)), 1.f) << time;
}

TEST(PerlinNoise, HasNoJumpsOnEitherSideOfZero) {
    constexpr float kStep = 0.001f;
    float lowest = 1.f, highest = 0.f;
    for (float x = -8.f; x < 8.f; x += kStep) {
        const float value = PerlinNoise(x, 0.3f * x + 0.4f);
        ASSERT_NEAR(PerlinNoise(x + kStep, 0.3f * x + 0.4f), value, 4.f * kStep) << x;
        lowest = Min(lowest, value);
        highest = Max(highest, value);
    }
    EXPECT_GT(highest - lowest, 0.4f);
}

TEST(Random, KeepsToItsBoundsAlsoWhenScripted) {
    const Engine engine;
    std::set<int> seen;
    for (int i = 0; i < 200; ++i) seen.insert(Random::Range(-1, 2));
    EXPECT_EQ(seen, (std::set{-1, 0, 1}));
    EXPECT_EQ(Random::Range(5, 5), 5);
    EXPECT_EQ(Random::Range(5, 3), 5);

    Random::Script({9., 9.});
    Random::Script({0.25});
    EXPECT_EQ(Random::Range(0, 4), 3);
    EXPECT_EQ(Random::Range(0.f, 4.f), 4.f);
    EXPECT_EQ(Random::Value(), 0.25f);
}

}  // namespace
}  // namespace kv
