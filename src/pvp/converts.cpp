#include "pvp/converts.h"

#include <cmath>

#include "platform/base/number_text.h"

namespace kv {

std::string Converts::ConvertText(float value) {
    constexpr float kThousand = 1e3f, kMillion = 1e6f;
    if (value < kThousand) return ToText(value);
    const bool millions = value >= kMillion;
    const float tenths = std::trunc(value / (millions ? kMillion : kThousand) * 10.f);
    return ToText(tenths / 10.f) + (millions ? "M" : "K");
}

std::string Converts::CountText(int count) {
    constexpr int kLargestInFull = 9999;
    return count > kLargestInFull ? ConvertText(static_cast<float>(count)) : ToText(count);
}

std::string Converts::GroupedText(int value) {
    std::string text = ToText(value);
    const std::size_t firstDigit = value < 0 ? 1 : 0;
    for (std::size_t end = text.size(); end > firstDigit + 3; end -= 3) text.insert(end - 3, ",");
    return text;
}

}  // namespace kv
