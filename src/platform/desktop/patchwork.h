#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <vector>

#include "platform/interface/rect.h"

namespace kv {

// A picture cut into what is plain and what is detailed; what is empty is left out. In software a pixel that is
// looked up in a texture costs several times one that is not, and most of a panel or a backdrop is plain.
struct Patchwork {
    struct Plain {
        Box2 uv;
        std::array<Color, 4> corners;  // against the clock from the lower left; the colour between them is a ramp
    };

    // `pixels` are RGBA from the top row down. No patch crosses an edge of `middle`, a box of uv.
    static Patchwork Of(std::span<const std::uint8_t> pixels, int width, int height, const Box2& middle);

    std::vector<Plain> plain;
    std::vector<Box2> detailed;
    bool middleIsOpaque = true;
};

}  // namespace kv
