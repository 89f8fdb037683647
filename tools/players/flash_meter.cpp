#include "players/flash_meter.h"

#include <cmath>

#include "platform/base/math.h"

namespace kv {

void FlashMeter::Watch(std::span<const std::uint8_t> pixels, std::size_t width) {
    constexpr float kSaturated = 0.8f;  // the share of red in such a pixel's light
    const auto lightOf = [](std::uint8_t byte) { return std::pow(static_cast<float>(byte) / 255.f, 2.2f); };
    const std::size_t count = pixels.size() / 4, height = count / width;
    const float share = static_cast<float>(kCells * kCells) / static_cast<float>(count);  // of a pixel in its cell
    Cells lights{}, reds{};
    for (std::size_t i = 0; i < count; ++i) {
        const float r = lightOf(pixels[i * 4]), g = lightOf(pixels[i * 4 + 1]), b = lightOf(pixels[i * 4 + 2]);
        const std::size_t row = i / width * kCells / height, column = i % width * kCells / width;
        lights[row][column] += (0.2126f * r + 0.7152f * g + 0.0722f * b) * share;
        if (r >= kSaturated * (r + g + b)) reds[row][column] += (r - g - b) * share;
    }
    light.Add(lights);
    red.Add(reds);
}

void FlashMeter::Counter::Add(const Cells& means) {
    constexpr int kPicturesASecond = 60;
    constexpr float kLeastChange = 0.1f;  // the rule has 0.06 for red, but then large red things that move would count
    constexpr float kBright = 0.8f;       // a change between two brighter lights is harmless
    for (std::size_t i = 0; i < quarters.size() * quarters.size(); ++i) {
        const std::size_t top = i / quarters.size(), left = i % quarters.size();
        float mean = 0.f;
        for (std::size_t cell = 0; cell < kHalf * kHalf; ++cell)
            mean += means[top + cell / kHalf][left + cell % kHalf] / (kHalf * kHalf);

        auto& [extreme, lastChange, changedAt] = quarters[top][left];
        const float change = mean - extreme;
        if (picture == 0 || change * lastChange > 0.f) {
            extreme = mean;
        } else if (std::abs(change) >= kLeastChange && Min(mean, extreme) < kBright) {
            extreme = mean;
            lastChange = change;
            changedAt.push_back(picture);
        }
        std::erase_if(changedAt, [this](int at) { return at <= picture - kPicturesASecond; });
        const float flashes = static_cast<float>(changedAt.size()) / 2.f;
        if (flashes > most) {
            most = flashes;
            until = static_cast<float>(picture) / kPicturesASecond;
        }
    }
    ++picture;
}

}  // namespace kv
