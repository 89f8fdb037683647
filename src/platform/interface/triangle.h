#pragma once

#include "platform/interface/graphic.h"

namespace kv {

// A triangle in its object's x-y plane, shaded from corner to corner and tinted by `color`.
//
//     "Triangle": { "corners": [[-40, 0], [40, 0], [0, -200]], "colors": ["white", "white", "white 0"] }
class Triangle final : public Graphic {
public:
    Triangle() : Graphic(false) {}

    std::array<Vector2, 3> corners{};
    std::array<Color, 3> colors{};

    void Describe(auto& fields) {
        Graphic::Describe(fields);
        KV_FIELDS(corners, colors);
    }
};

}  // namespace kv
