#pragma once

#include <map>
#include <memory>

#include "platform/desktop/gpu.h"
#include "platform/interface/rect.h"

namespace kv {

// The game's one typeface. A letter is kept as the distance to its edge, so that it can be drawn
// crisp at any size and as fat as an outline needs. Lengths are shares of the font's size.
class Font {
public:
    struct Glyph {
        Box2 box;  // from the pen on the base line
        Box2 uv;
        float advance = 0.f;
    };

    Font();  // throws std::runtime_error if the typeface is not installed
    ~Font();

    const Glyph& GlyphOf(char32_t letter);
    float Kerning(char32_t left, char32_t right);
    float CapitalHeight() const { return capitalHeight; }
    const gpu::Texture& Atlas() const { return atlas; }
    static float EdgeWhenGrownBy(float length);

private:
    struct Face;

    Glyph Render(char32_t letter);

    std::unique_ptr<Face> face;
    gpu::Texture atlas;
    std::map<char32_t, Glyph> glyphs;
    std::map<std::pair<char32_t, char32_t>, float> kernings;
    float capitalHeight = 0.f;
    int shelfX = 0, shelfY = 0, shelfHeight = 0;
};

}  // namespace kv
