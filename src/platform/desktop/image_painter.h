#pragma once

#include "platform/desktop/flat_batch.h"
#include "platform/desktop/sprite_cache.h"

namespace kv {

class Image;
class Mask;
class Triangle;

// Draws images with their slices and fills, and keeps what is drawn within masks.
class ImagePainter {
public:
    ImagePainter(FlatBatch& into, SpriteCache& spriteCache) : batch(into), sprites(spriteCache) {}

    void Draw(const Image& image, float opacity, const View& view, FlatBatch::Depth depth);
    void Draw(const Triangle& triangle, float opacity, FlatBatch::Depth depth);
    bool HidesAll(const Image& image, const View& view);  // that was drawn before it
    void ClipTo(const Mask* mask);                        // holds for everything, until the next call; none lifts it

private:
    void AddFilled(const Image& image, const Box2& whole, const Box2& cell, const Box2& uv, const Color& paint);
    int AddMaskShapes(const Mask* innermost);

    FlatBatch& batch;
    SpriteCache& sprites;
    const Mask* clip = nullptr;
    std::vector<FlatBatch::Vertex> corners, kept;
};

}  // namespace kv
