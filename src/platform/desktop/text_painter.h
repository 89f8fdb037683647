#pragma once

#include "platform/desktop/flat_batch.h"
#include "platform/desktop/font.h"
#include "platform/interface/text.h"

namespace kv {

// Sets a Text in lines, and draws its shadow, its outline and its letters.
class TextPainter {
public:
    explicit TextPainter(FlatBatch& into) : batch(into) {}

    void Draw(const Text& text, float opacity, FlatBatch::Depth depth);

    Font& GetFont();  // opened at the first call

private:
    struct Letter {
        char32_t code;
        const Font::Glyph* glyph;
        Color color;
        float size, advance;
        Vector2 pen;
    };
    struct Line {
        std::size_t first, end;
        float width, size;
    };

    void ReadLetters(const Text& text);
    Vector2 BreakLines(float widest);  // answers the size of the block
    float Fit(const Text& text);       // answers the scale at which it is set
    void Place(const Text& text, float scale);
    float BlockHeight() const;

    FlatBatch& batch;
    std::optional<Font> font;
    std::vector<Text::Span> spans;
    std::vector<Letter> letters;
    std::vector<Line> lines;
};

}  // namespace kv
