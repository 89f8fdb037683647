#include "platform/interface/text.h"

#include <charconv>

#include "platform/base/number_text.h"

namespace kv {
namespace {

constexpr std::pair<std::string_view, std::string_view> kTagColors[] = {
    {"red", "#FF3B4E"},    {"green", "#4CE06A"}, {"yellow", "#FFE43B"}, {"blue", "#3B8BFF"},
    {"orange", "#FF8A2B"}, {"white", "#FFFFFF"}, {"black", "#000000"},
};

std::optional<Color> ParseColor(std::string_view value) {
    for (const auto& [name, code] : kTagColors) {
        if (value == name) value = code;
    }
    return ParseHexColor(value);
}

// The colours and sizes of the tags that are open, above those of the Text itself.
struct Styles {
    PoolVector<Color> colors;
    PoolVector<float> sizes;

    // False if it is no tag that a Text knows.
    bool Apply(std::string_view tag) {
        if (tag == "/color") return Close(colors);
        if (tag == "/size") return Close(sizes);
        const std::string_view value = tag.substr(tag.find('=') + 1);
        if (tag.starts_with("color=")) {
            const std::optional<Color> color = ParseColor(value);
            if (color) colors.push_back(color->WithAlpha(color->a * colors.front().a));  // it fades with the rest
            return color.has_value();
        }
        const std::optional<float> size = tag.starts_with("size=") ? ParseFloat(value) : std::nullopt;
        if (!size || !(*size > 0.f && *size <= Text::kLargestSize)) return false;
        sizes.push_back(*size);
        return true;
    }

    static bool Close(auto& open) {
        if (open.size() > 1) open.pop_back();
        return true;
    }
};

}  // namespace

KV_COMPONENT(Text);

void Text::SetNumber(long long number) {
    char digits[24];
    text.assign(digits, std::to_chars(std::begin(digits), std::end(digits), number).ptr);
}

void Text::GetSpans(std::vector<Span>& spans) const {
    spans.clear();
    const std::string_view all = text;
    Styles styles{{color}, {size}};
    std::size_t start = 0;
    for (std::size_t open = all.find('<'); richText && open != all.npos; open = all.find('<', open + 1)) {
        const std::size_t close = all.find('>', open);
        if (close == all.npos) break;
        const Span before{all.substr(start, open - start), styles.colors.back(), styles.sizes.back()};
        if (!styles.Apply(all.substr(open + 1, close - open - 1))) continue;
        if (!before.letters.empty()) spans.push_back(before);
        start = close + 1;
    }
    if (start < all.size()) spans.push_back({all.substr(start), styles.colors.back(), styles.sizes.back()});
}

std::string Text::Shown() const {
    std::vector<Span> spans;
    GetSpans(spans);
    std::string shown;
    for (const Span& span : spans) shown += span.letters;
    return shown;
}

Box2 Text::InnerBox() const {
    const Box2 box = GetRect()->LocalBox();
    const auto [left, top, right, bottom] = margins;
    return {box.low + Vector2{left, bottom}, box.high - Vector2{right, top}};
}

Vector2 Text::AlignShare() const {
    const int place = static_cast<int>(align);
    return {static_cast<float>(place % 3) * 0.5f, 1.f - static_cast<float>(place / 3) * 0.5f};
}

}  // namespace kv
