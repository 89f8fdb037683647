#pragma once

#include "platform/interface/graphic.h"

namespace kv {

// Lettering (UTF-8) within a Rect. What does not fit runs over the edge.
//
//     "Text": { "text": "LEVEL <color=yellow>3</color>", "size": 40, "outlineWidth": 0.2 }
//     "Text": { "align": "TOP_LEFT", "wrap": true, "margins": [12, 8, 12, 8], "color": "ink" }
//
// It knows "\n" and the tags <color=red>, <color=#RRGGBB>, <color=#RRGGBBAA> and <size=20> with their
// closing forms. Anything else in angle brackets is shown as it stands.
class Text final : public Graphic {
public:
    enum class Align { TOP_LEFT, TOP, TOP_RIGHT, LEFT, CENTER, RIGHT, BOTTOM_LEFT, BOTTOM, BOTTOM_RIGHT };

    // A stretch of the text in one colour and size. It points into `text`.
    struct Span {
        std::string_view letters;
        Color color;
        float size;
    };

    static constexpr float kLargestSize = 2000.f;

    Text() : Graphic(false) {}

    void SetNumber(long long number);  // allocates nothing

    // For whoever draws it.
    void GetSpans(std::vector<Span>& spans) const;
    std::string Shown() const;   // without its tags
    Box2 InnerBox() const;       // the Rect less the margins
    Vector2 AlignShare() const;  // x: 0 left, 1 right; y: 0 bottom, 1 top

    std::string text;
    float size = 32.f;  // the height of the font, in the units of the Rect
    Align align = Align::CENTER;
    std::array<float, 4> margins{};  // left, top, right, bottom
    bool wrap = false;
    bool shrinkToFit = false;
    bool bold = false;
    bool italic = false;
    bool richText = true;
    float outlineWidth = 0.f;  // 0..1; 0.2 is a good rim at any size
    Color outlineColor = Color::Black();
    Color shadowColor = Color::Clear();  // of a copy just below it

    void Describe(auto& fields) {
        Graphic::Describe(fields);
        KV_FIELDS(text, align, margins, wrap, shrinkToFit, bold, italic, richText, outlineColor, shadowColor);
        KV_RANGE(size, 0, kLargestSize);
        KV_RANGE(outlineWidth, 0, 1);
    }
};

}  // namespace kv
