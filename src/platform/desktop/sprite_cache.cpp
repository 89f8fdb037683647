#include "platform/desktop/sprite_cache.h"

#include <SDL_image.h>

#include "platform/base/journal.h"
#include "platform/graphics/sprite.h"

namespace kv {
namespace {

constexpr float kSmallest = 16.f, kLargest = 1448.f, kTileSide = 512.f;  // pixels, along the longer side
constexpr int kTiledStep = -1;
constexpr std::uint32_t kWhite = ~0u;

// The rasteriser reads a gradient's bare numbers as pixels, and knows no defaults for a round one.
std::string WithGradientInPercent(std::string tag) {
    if (tag.find("userSpaceOnUse") != std::string::npos) return tag;
    const bool round = tag.starts_with("<radial");
    for (const std::string name : {" x1=", " y1=", " x2=", " y2=", " cx=", " cy=", " r="}) {
        const std::size_t at = tag.find(name);
        if (at == std::string::npos) {
            if (round && (name[1] == 'c' || name[1] == 'r')) tag.insert(tag.find_first_of(" >"), name + "'50%'");
            continue;
        }
        const std::size_t start = at + name.size() + 1, end = tag.find_first_of("\"'", start);
        if (end == std::string::npos || tag[end - 1] == '%') continue;
        tag.replace(start, end - start, std::to_string(RoundToInt(std::strtof(&tag[start], nullptr) * 100.f)) + "%");
    }
    return tag;
}

std::string ForRasteriser(std::string svg, int width, int height) {
    for (const char* opening : {"<linearGradient", "<radialGradient"}) {
        for (std::size_t at = svg.find(opening); at != std::string::npos; at = svg.find(opening, at + 1)) {
            const std::size_t length = svg.find('>', at) - at + 1;
            svg.replace(at, length, WithGradientInPercent(svg.substr(at, length)));
        }
    }
    const std::size_t endOfHead = svg.find('>', svg.find("<svg"));
    if (endOfHead == std::string::npos) return svg;
    return svg.insert(endOfHead, " width='" + std::to_string(width) + "' height='" + std::to_string(height) + "' preserveAspectRatio='none'");
}

}  // namespace

// Sizes go up in steps of the square root of two: near enough to be crisp, few enough to keep.
const gpu::Texture& SpriteCache::Shown(const Sprite* sprite, Vector2 pixels) {
    if (sprite == nullptr) return textures.try_emplace({}, 1, 1, gpu::Texture::Channels::FOUR, &kWhite).first->second;
    const Vector2 size = sprite->Size();
    const float longer = Max(size.x, size.y);
    const float wanted = Clamp(longer * Max(pixels.x / size.x, pixels.y / size.y), kSmallest, kLargest);
    const int step = CeilToInt(2.f * std::log2(wanted) - 0.05f);
    return Raster(sprite, step, size * (std::exp2(static_cast<float>(step) / 2.f) / longer));
}

const gpu::Texture& SpriteCache::Tiled(const Sprite* sprite) {
    if (sprite == nullptr) return Shown(nullptr, {});
    return Raster(sprite, kTiledStep, sprite->Size() * (kTileSide / Max(sprite->Size().x, sprite->Size().y)));
}

gpu::Texture& SpriteCache::Raster(const Sprite* sprite, int step, Vector2 pixels) {
    if (const auto known = textures.find({sprite, step}); known != textures.end()) return known->second;

    const std::string svg = ForRasteriser(sprite->Source(), Max(1, RoundToInt(pixels.x)), Max(1, RoundToInt(pixels.y)));
    SDL_RWops* stream = SDL_RWFromConstMem(svg.data(), static_cast<int>(svg.size()));
    SDL_Surface* surface = IMG_LoadSVG_RW(stream);
    if (stream != nullptr) SDL_RWclose(stream);
    if (surface == nullptr) {
        Log::Error("The sprite " + std::string(sprite->name) + " cannot be drawn: " + IMG_GetError());
        return textures.try_emplace({sprite, step}, 1, 1, gpu::Texture::Channels::FOUR, &kWhite).first->second;
    }

    const std::span bytes(static_cast<std::uint8_t*>(surface->pixels), static_cast<std::size_t>(surface->pitch * surface->h));
    for (std::uint8_t* pixel = bytes.data(); pixel != bytes.data() + bytes.size(); pixel += 4) {
        for (int channel = 0; channel < 3; ++channel) pixel[channel] = static_cast<std::uint8_t>((pixel[channel] * pixel[3] + 127) / 255);
    }
    gpu::Texture& texture = textures.try_emplace({sprite, step}, surface->w, surface->h, gpu::Texture::Channels::FOUR, bytes.data()).first->second;
    SDL_FreeSurface(surface);
    if (step == kTiledStep) {
        texture.MakeSmallerCopies();
        texture.MakeRepeating();
    }
    return texture;
}

}  // namespace kv
