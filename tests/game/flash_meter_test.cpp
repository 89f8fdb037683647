#include "players/flash_meter.h"

#include <gmock/gmock.h>

namespace kv {
namespace {

constexpr std::size_t kSide = 16;  // of a picture, in pixels

struct Film {
    const char* shows;
    std::size_t side;  // of the part that is lit
    int channels;      // 1: red, 3: white
    std::function<int(int picture)> brightness;
    float flashes, redFlashes;
};

TEST(FlashMeter, CountsWhatCanSetOffASeizure) {
    const auto strobe = [](int picture) { return picture / 6 % 2 * 255; };  // five times a second
    const auto once = [](int picture) { return picture / 6 == 5 ? 255 : 0; };
    const auto fade = [](int picture) { return picture * 2; };
    for (const Film& film : {Film{"a strobe", 8, 3, strobe, 5.f, 0.f}, Film{"a red strobe", 8, 1, strobe, 5.f, 5.f},
                             Film{"small sparks", 2, 3, strobe, 0.f, 0.f}, Film{"one flash", 16, 3, once, 1.f, 0.f},
                             Film{"a slow fade", 16, 3, fade, 0.5f, 0.f}}) {
        FlashMeter meter;
        for (int picture = 0; picture < 120; ++picture) {
            std::array<std::uint8_t, kSide * kSide * 4> pixels{};
            for (std::size_t i = 0; i < film.side * film.side; ++i) {
                const std::size_t pixel = i / film.side * kSide + i % film.side;
                std::fill_n(&pixels[pixel * 4], film.channels, static_cast<std::uint8_t>(film.brightness(picture)));
            }
            meter.Watch(pixels, kSide);
        }
        EXPECT_EQ(meter.light.most, film.flashes) << film.shows;
        EXPECT_EQ(meter.red.most, film.redFlashes) << film.shows;
    }
}

}  // namespace
}  // namespace kv
