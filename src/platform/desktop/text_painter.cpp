#include "platform/desktop/text_painter.h"

#include <bit>
#include <limits>

namespace kv {
namespace {

// All of them shares of the font's size.
constexpr float kLineHeight = 1.15f;
constexpr float kWeight = 0.012f, kBoldWeight = 0.026f;  // the face is fattened by this much
constexpr float kOutlineAtFullWidth = 0.42f;
constexpr float kShadowDrop = 0.075f;
constexpr float kSlant = 0.2f;

constexpr float kShrinkStep = 0.94f, kSmallestScale = 0.25f;

char32_t TakeLetter(std::string_view& utf8) {
    const auto lead = static_cast<unsigned char>(utf8[0]);
    const auto ones = static_cast<std::size_t>(std::countl_one(lead));
    const std::size_t length = Clamp<std::size_t>(ones, 1, Min<std::size_t>(4, utf8.size()));
    char32_t code = lead & (0x7Fu >> ones);
    for (std::size_t i = 1; i < length; ++i) code = code << 6 | (static_cast<unsigned char>(utf8[i]) & 0x3Fu);
    utf8.remove_prefix(length);
    return code;
}

float WeightOf(const Text& text) { return text.bold ? kBoldWeight : kWeight; }

}  // namespace

Font& TextPainter::GetFont() { return font ? *font : font.emplace(); }

void TextPainter::ReadLetters(const Text& text) {
    spans.clear();
    text.GetSpans(spans);
    letters.clear();
    for (const Text::Span& span : spans) {
        for (std::string_view rest = span.letters; !rest.empty();) {
            const char32_t code = TakeLetter(rest);
            const Font::Glyph& glyph = font->GlyphOf(code < U' ' ? U' ' : code);
            if (!letters.empty()) letters.back().advance += font->Kerning(letters.back().code, code) * span.size;
            letters.push_back(
                {code, &glyph, span.color, span.size, (glyph.advance + 2.f * WeightOf(text)) * span.size, {}});
        }
    }
}

Vector2 TextPainter::BreakLines(float widest) {
    lines.clear();
    float blockWidth = 0.f;
    for (std::size_t first = 0; first < letters.size(); first = lines.back().end + 1) {
        Line line{first, first, 0.f, letters[first].size};
        std::optional<Line> toLastSpace;
        for (; line.end < letters.size() && letters[line.end].code != U'\n'; ++line.end) {
            const Letter& letter = letters[line.end];
            if (letter.code == U' ') {
                toLastSpace = line;
            } else if (toLastSpace && line.width + letter.advance > widest) {
                line = *toLastSpace;
                break;
            }
            line.width += letter.advance;
            line.size = Max(line.size, letter.size);
        }
        lines.push_back(line);
        blockWidth = Max(blockWidth, line.width);
    }
    return {blockWidth, BlockHeight()};
}

float TextPainter::BlockHeight() const {
    float height = 0.f;
    for (const Line& line : lines) height += line.size * kLineHeight;
    return height;
}

float TextPainter::Fit(const Text& text) {
    const Vector2 room = text.InnerBox().Size();
    for (float scale = 1.f;; scale *= kShrinkStep) {
        const Vector2 block = BreakLines(text.wrap ? room.x / scale : std::numeric_limits<float>::infinity()) * scale;
        const bool fits = block.x <= room.x && block.y <= room.y * kLineHeight;
        if (fits || !text.shrinkToFit || scale < kSmallestScale) return scale;
    }
}

// Capitals stand in the middle of their line.
void TextPainter::Place(const Text& text, float scale) {
    const Vector2 share = text.AlignShare(), anchor = text.InnerBox().At(share);
    float top = anchor.y + BlockHeight() * scale * (1.f - share.y);
    for (const Line& line : lines) {
        Vector2 pen{anchor.x - line.width * scale * share.x,
                    top - line.size * scale * (kLineHeight + font->CapitalHeight()) / 2.f};
        for (std::size_t i = line.first; i < line.end; ++i) {
            letters[i].size *= scale;
            letters[i].pen = pen + Vector2{WeightOf(text) * letters[i].size, 0.f};
            pen.x += letters[i].advance * scale;
        }
        top -= line.size * scale * kLineHeight;
    }
}

void TextPainter::Draw(const Text& text, float opacity, FlatBatch::Depth depth) {
    if (text.text.empty()) return;
    GetFont();
    ReadLetters(text);
    Place(text, Fit(text));

    batch.Use({&font->Atlas(), depth, true});
    const auto drawLayer = [&](const Color* color, float grown, float drop) {
        for (const Letter& letter : letters) {
            if (letter.code <= U' ') continue;
            const Matrix inText{.right = {letter.size, 0.f, 0.f},
                                .up = {text.italic ? kSlant * letter.size : 0.f, letter.size, 0.f},
                                .origin = {letter.pen.x, letter.pen.y - drop * letter.size, 0.f}};
            // A rim fades sooner than its letter, or it would show through it.
            const float alpha = Clamp01(letter.color.a * opacity);
            const Color shown =
                color != nullptr ? color->WithAlpha(color->a * alpha * alpha) : letter.color.WithAlpha(alpha);
            batch.AddBox(text.object->WorldMatrix() * inText, letter.glyph->box, FlatBatch::Paint(shown),
                         letter.glyph->uv, Font::EdgeWhenGrownBy(WeightOf(text) + grown));
        }
    };
    const float outline = text.outlineWidth * kOutlineAtFullWidth;
    if (text.shadowColor.a > 0.f) drawLayer(&text.shadowColor, outline, kShadowDrop);
    if (outline > 0.f) drawLayer(&text.outlineColor, outline, 0.f);
    drawLayer(nullptr, 0.f, 0.f);
}

}  // namespace kv
