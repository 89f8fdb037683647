#pragma once

#include <array>
#include <cstdint>
#include <deque>
#include <span>

namespace kv {

// Watches a film for flashes that can set off a seizure (WCAG 2.3.1). A flash is a change of the light in a quarter of
// the picture, or of its saturated red, and one back, each by at least a tenth of the most that the quarter could show.
class FlashMeter {
public:
    static constexpr float kMostAllowed = 3.f;  // within a second

    // The next picture, a sixtieth of a second after the last: red, green, blue and an unused byte for each pixel.
    void Watch(std::span<const std::uint8_t> pixels, std::size_t width);

    static constexpr std::size_t kCells = 8, kHalf = kCells / 2;  // the picture is divided into 8 x 8
    using Cells = std::array<std::array<float, kCells>, kCells>;

    struct Counter {
        void Add(const Cells& means);

        float most = 0.f;   // flashes within any second; a change without its way back is half a flash
        float until = 0.f;  // when that second ended, in seconds from the first picture

        struct Quarter {
            float extreme = 0.f;        // its highest or lowest mean since the last change
            float change = 0.f;         // the last one
            std::deque<int> changedAt;  // the pictures of the last second that completed one
        };
        std::array<std::array<Quarter, kHalf + 1>, kHalf + 1> quarters;  // by their first cell; they overlap
        int picture = 0;
    };
    Counter light, red;
};

}  // namespace kv
