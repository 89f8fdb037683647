#include "platform/desktop/font.h"

#include <SDL_ttf.h>

#include <filesystem>
#include <stdexcept>

namespace kv {
namespace {

namespace fs = std::filesystem;

constexpr std::string_view kFontFile = "Dosis-ExtraBold.otf";
constexpr int kRenderedSize = 144;
constexpr int kShrink = 2;   // rendered pixels to one of the atlas
constexpr int kSpread = 36;  // rendered pixels around a letter that know their distance to it
constexpr int kAtlasSide = 1536;
constexpr float kRoomySpace = 1.3f;  // outlines eat into the gap between words
constexpr float kPixel = 1.f / kRenderedSize;

std::string FindFontFile() {
    const char* home = std::getenv("HOME");
    const fs::path own = fs::path(home != nullptr ? home : ".") / ".local/share/fonts";
    for (const fs::path& folder : {fs::path("/usr/share/fonts/opentype"), fs::path("/usr/share/fonts"),
                                   fs::path("/usr/local/share/fonts"), own}) {
        std::error_code missing;
        for (const fs::directory_entry& entry : fs::recursive_directory_iterator(folder, missing)) {
            if (entry.path().filename() == kFontFile) return entry.path();
        }
    }
    throw std::runtime_error("The font " + std::string(kFontFile) + " is not installed (package fonts-dosis)");
}

// For every pixel, the way to the nearest marked one, found in two sweeps.
class NearestField {
public:
    NearestField(int columns, int rows)
        : width(columns), height(rows), ways(static_cast<std::size_t>(columns * rows)) {}

    void Mark(int x, int y) { At(x, y) = {0, 0}; }
    float DistanceAt(int x, int y) { return std::sqrt(static_cast<float>(At(x, y).Squared())); }

    void Spread() {
        for (const int step : {1, -1}) {
            for (int y = step > 0 ? 1 : height - 2; y > 0 && y < height - 1; y += step) {
                for (int x = 1; x < width - 1; ++x) {
                    for (int dx = -1; dx <= 1; ++dx) Try(x, y, dx, -step);
                    Try(x, y, -1, 0);
                }
                for (int x = width - 2; x > 0; --x) Try(x, y, 1, 0);
            }
        }
    }

private:
    struct Way {
        int x = 9999, y = 9999;
        int Squared() const { return x * x + y * y; }
    };

    Way& At(int x, int y) { return ways.data()[y * width + x]; }
    void Try(int x, int y, int dx, int dy) {
        const Way way{At(x + dx, y + dy).x + dx, At(x + dx, y + dy).y + dy};
        if (way.Squared() < At(x, y).Squared()) At(x, y) = way;
    }

    int width, height;
    std::vector<Way> ways;
};

// The part `ink` of a rendered letter, with room around it, as distances: half is on the edge.
std::vector<std::uint8_t> DistancesOf(const SDL_Surface& letter, const SDL_Rect& ink, int width, int height) {
    NearestField toInk(width * kShrink, height * kShrink), toPaper(width * kShrink, height * kShrink);
    const auto coverage = [&](int x, int y) {
        x += ink.x - kSpread, y += ink.y - kSpread;
        if (x < 0 || y < 0 || x >= letter.w || y >= letter.h) return 0.f;
        return static_cast<const std::uint8_t*>(letter.pixels)[y * letter.pitch + x] / 255.f;
    };
    for (int y = 0; y < height * kShrink; ++y) {
        for (int x = 0; x < width * kShrink; ++x) (coverage(x, y) >= 0.5f ? toInk : toPaper).Mark(x, y);
    }
    toInk.Spread();
    toPaper.Spread();

    const auto depthAt = [&](int x, int y) {
        const float covered = coverage(x, y);
        if (covered > 0.f && covered < 1.f) return covered - 0.5f;
        return covered > 0.f ? toPaper.DistanceAt(x, y) - 0.5f : 0.5f - toInk.DistanceAt(x, y);
    };
    std::vector<std::uint8_t> distances;
    for (int y = 0; y < height * kShrink; y += kShrink) {
        for (int x = 0; x < width * kShrink; x += kShrink) {
            const float depth = (depthAt(x, y) + depthAt(x + 1, y) + depthAt(x, y + 1) + depthAt(x + 1, y + 1)) / 4.f;
            distances.push_back(static_cast<std::uint8_t>(RoundToInt(255.f * Clamp01(0.5f + depth / (2.f * kSpread)))));
        }
    }
    return distances;
}

SDL_Rect InkOf(const SDL_Surface& letter) {
    int left = letter.w, top = letter.h, right = 0, bottom = 0;
    for (int y = 0; y < letter.h; ++y) {
        for (int x = 0; x < letter.w; ++x) {
            if (static_cast<const std::uint8_t*>(letter.pixels)[y * letter.pitch + x] == 0) continue;
            left = Min(left, x), right = Max(right, x + 1), top = Min(top, y), bottom = y + 1;
        }
    }
    return {left, top, right - left, bottom - top};
}

Vector2 ToVector(int x, int y) { return {static_cast<float>(x), static_cast<float>(y)}; }

}  // namespace

struct Font::Face {
    Face() {
        const std::string file = FindFontFile();
        if (TTF_Init() == 0) font = TTF_OpenFont(file.c_str(), kRenderedSize);
        if (font == nullptr) throw std::runtime_error(std::string("The font cannot be opened: ") + TTF_GetError());
        TTF_SetFontHinting(font, TTF_HINTING_NONE);
    }
    ~Face() {
        TTF_CloseFont(font);
        TTF_Quit();
    }

    TTF_Font* font = nullptr;
};

Font::Font()
    : face(std::make_unique<Face>()),
      atlas(kAtlasSide, kAtlasSide, gpu::Texture::Channels::ONE,
            std::vector<std::uint8_t>(kAtlasSide * kAtlasSide).data()) {
    int top = 0;
    TTF_GlyphMetrics32(face->font, U'H', nullptr, nullptr, nullptr, &top, nullptr);
    capitalHeight = static_cast<float>(top) * kPixel;
}

Font::~Font() = default;

float Font::EdgeWhenGrownBy(float length) { return Max(0.04f, 0.5f - length * kRenderedSize / (2.f * kSpread)); }

const Font::Glyph& Font::GlyphOf(char32_t letter) {
    const auto known = glyphs.find(letter);
    return known != glyphs.end() ? known->second : glyphs[letter] = Render(letter);
}

float Font::Kerning(char32_t left, char32_t right) {
    const auto [pair, isNew] = kernings.try_emplace({left, right});
    if (isNew) pair->second = static_cast<float>(TTF_GetFontKerningSizeGlyphs32(face->font, left, right)) * kPixel;
    return pair->second;
}

Font::Glyph Font::Render(char32_t letter) {
    if (letter == U'0') return GlyphOf(U'O');  // the face's zero has a dot in it, and reads as an 8 when it is small
    int left = 0, top = 0, advance = 0;
    TTF_GlyphMetrics32(face->font, letter, &left, nullptr, nullptr, &top, &advance);
    Glyph glyph{.advance = static_cast<float>(advance) * kPixel};
    const std::unique_ptr<SDL_Surface, void (*)(SDL_Surface*)> rendered(
        TTF_RenderGlyph32_Shaded(face->font, letter, {255, 255, 255, 255}, {0, 0, 0, 255}), SDL_FreeSurface);
    const SDL_Rect ink = rendered ? InkOf(*rendered) : SDL_Rect{};
    if (ink.w <= 0) return {.advance = glyph.advance * kRoomySpace};

    const int width = (ink.w + 2 * kSpread) / kShrink, height = (ink.h + 2 * kSpread) / kShrink;
    if (shelfX + width > kAtlasSide) shelfX = 0, shelfY += std::exchange(shelfHeight, 0);
    if (shelfY + height > kAtlasSide) return glyph;
    atlas.Write(shelfX, shelfY, width, height, DistancesOf(*rendered, ink, width, height).data());

    const Vector2 topLeft = ToVector(left - kSpread, top + kSpread) * kPixel,
                  size = ToVector(width, height) * (kShrink * kPixel);
    glyph.box = {{topLeft.x, topLeft.y - size.y}, {topLeft.x + size.x, topLeft.y}};
    glyph.uv = {ToVector(shelfX, kAtlasSide - shelfY - height) / kAtlasSide,
                ToVector(shelfX + width, kAtlasSide - shelfY) / kAtlasSide};
    shelfX += width;
    shelfHeight = Max(shelfHeight, height);
    return glyph;
}

}  // namespace kv
