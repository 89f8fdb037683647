#pragma once

#include "platform/desktop/gpu.h"

namespace kv {

// Fills the bound target from a texture.
class Filter {
public:
    enum class Kind {
        SOFT_SHADOWS,  // blurs them, and lets them fade towards the border of their area
        SMOOTH_EDGES,  // blends along stair steps; far cheaper in software than several samples a pixel
    };

    explicit Filter(Kind kind);
    void Apply(const gpu::Texture& source);

private:
    gpu::Program program;
    gpu::Geometry wholeTarget{2};
};

}  // namespace kv
