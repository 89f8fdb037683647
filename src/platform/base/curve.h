#pragma once

#include <vector>

#include "platform/base/math.h"

namespace kv {

// A value over time, drawn smoothly through its keys without overshooting any of them. Outside
// the keys it holds the end values, or starts over if it repeats. Without keys it is 0.
class Curve {
public:
    enum class Shape { SMOOTH, LINEAR };

    Curve() = default;
    explicit Curve(const std::vector<Vector2>& timesAndValues, Shape shape = Shape::SMOOTH, bool repeating = false);

    float Evaluate(float time) const;
    bool IsEmpty() const { return keys.empty(); }

private:
    struct Key {
        float time, value, slope;
    };
    std::vector<Key> keys;
    bool linear = false;
    bool repeats = false;
};

// A colour over 0..1, blended evenly between its stops. Without stops it is white.
struct Gradient {
    struct Stop {
        float at;
        Color color;
    };
    std::vector<Stop> stops;

    Color Evaluate(float share) const;
};

}  // namespace kv
