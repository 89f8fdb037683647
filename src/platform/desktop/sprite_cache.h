#pragma once

#include <string>

#include "platform/desktop/gpu.h"
#include "platform/desktop/workshop.h"

namespace kv {

class Sprite;

// Sprites as textures, each made when it is first shown at about that size. Their colours are
// multiplied by their alpha, and their first row is the top one. No sprite is plain white.
class SpriteCache {
public:
    explicit SpriteCache(Workshop& where) : workshop(where) {}

    const gpu::Texture& Shown(const Sprite* sprite, Vector2 pixels) { return PictureOf(sprite, pixels).texture; }
    bool IsOpaque(const Sprite* sprite, Vector2 pixels) { return PictureOf(sprite, pixels).isOpaque; }
    const gpu::Texture& Tiled(const Sprite* sprite);
    void ForgetUnseenSince(int frame);

private:
    struct Raster {
        int width = 0, height = 0;
        std::vector<std::uint8_t> pixels;
        bool isOpaque = true;
        bool isTile = false;
        std::string problem;
    };
    struct Picture {
        explicit Picture(const Raster& raster);

        gpu::Texture texture;
        bool isOpaque;
    };

    static Raster Rasterise(const Sprite* sprite, int width, int height, bool asTile);
    const Picture& PictureOf(const Sprite* sprite, Vector2 pixels);

    Workshop& workshop;
    std::map<const Sprite*, Sizes<Picture, Raster>> shown, tiled;
};

}  // namespace kv
