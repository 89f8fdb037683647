#pragma once

#include <map>

#include "platform/desktop/gpu.h"

namespace kv {

class Sprite;

// Sprites as textures, each made when it is first shown at about that size. Their colours are
// multiplied by their alpha, and their first row is the top one.
class SpriteCache {
public:
    const gpu::Texture& Shown(const Sprite* sprite, Vector2 pixels);  // none: plain white
    const gpu::Texture& Tiled(const Sprite* sprite);

private:
    gpu::Texture& Raster(const Sprite* sprite, int step, Vector2 pixels);

    std::map<std::pair<const Sprite*, int>, gpu::Texture> textures;
};

}  // namespace kv
