#pragma once

#include "platform/interface/text.h"

namespace kv {

// A Text set in lines: where each letter stands. Drawing, measuring and touching all go by it, so they
// agree, with a screen or without. It points into the Text, and holds until that changes.
class TextLayout {
public:
    static constexpr float kLineHeight = 1.15f;  // of the font's size

    struct Letter {
        char32_t code;
        Color color;
        float size, advance;
        Vector2 pen;            // on the base line, in the Text's own space
        std::string_view link;  // the id of the one that it belongs to
    };

    explicit TextLayout(const Text& text);

    std::span<const Letter> Letters() const { return letters; }
    Text::Fit Fit() const { return fit; }
    static Vector2 UnshrunkSize(const Text& text);  // of its block, wrapped if the Text wraps
    static float WeightOf(const Text& text);        // the face is fattened by this share of its size

private:
    struct Line {
        std::size_t first, end;
        float width, size;
    };

    TextLayout() = default;
    void ReadLetters(const Text& text);
    Vector2 BreakLines(const Text& text, float scale);  // answers the size of the block
    float Shrink(const Text& text);                     // answers the scale at which it is set
    void Place(const Text& text, float scale);

    PoolVector<Letter> letters;
    PoolVector<Line> lines;
    Text::Fit fit;
};

}  // namespace kv
