#include "platform/desktop/image_painter.h"

#include <epoxy/gl.h>

#include "platform/graphics/sprite.h"
#include "platform/interface/groups.h"
#include "platform/interface/image.h"
#include "platform/interface/triangle.h"

namespace kv {
namespace {

using Fill = Image::Fill;
using Corners = std::vector<FlatBatch::Vertex>;

// Keeps the part of a convex shape that lies on the side of `through` that `normal` points to.
void Cut(Corners& corners, Corners& spare, Vector2 through, Vector2 normal) {
    const auto side = [&](const FlatBatch::Vertex& corner) {
        return Dot(corner.position - Vector3::From(through), Vector3::From(normal));
    };
    spare.clear();
    for (std::size_t i = 0; i < corners.size(); ++i) {
        const FlatBatch::Vertex &a = corners[i], &b = corners[(i + 1) % corners.size()];
        if (side(a) >= 0.f) spare.push_back(a);
        if ((side(a) >= 0.f) == (side(b) >= 0.f)) continue;
        const float share = side(a) / (side(a) - side(b));
        spare.push_back({Lerp(a.position, b.position, share), Lerp(a.uv, b.uv, share), a.paint});
    }
    corners.swap(spare);
}

float RadiusOf(const Mask& mask) {
    return Min(mask.cornerRadius, Min(mask.GetRect()->Width(), mask.GetRect()->Height()) / 2.f);
}

Box2 ShownBox(const Image& image) {
    const Box2 box = image.GetRect()->LocalBox();
    if (!image.keepAspect || image.sprite == nullptr) return box;
    const Vector2 size = image.sprite->Size();
    const Vector2 half = size * (Min(box.Size().x / size.x, box.Size().y / size.y) / 2.f);
    return {box.Center() - half, box.Center() + half};
}

}  // namespace

void ImagePainter::Draw(const Triangle& triangle, float opacity, FlatBatch::Depth depth) {
    corners.clear();
    for (std::size_t i = 0; i < triangle.corners.size(); ++i) {
        const Color color = triangle.colors[i] * triangle.color * Color{.a = opacity};
        corners.push_back({triangle.object->ToWorld(Vector3::From(triangle.corners[i])), {}, FlatBatch::Paint(color)});
    }
    batch.Use({nullptr, depth});
    batch.AddFan(corners);
}

void ImagePainter::Draw(const Image& image, float opacity, const View& view, FlatBatch::Depth depth) {
    const Box2 box = ShownBox(image);
    const Matrix& world = image.object->WorldMatrix();
    const Vector2 scale{world.right.Length(), world.up.Length()};
    const Vector3 center = world.Point(Vector3::From(box.Center()));
    const Color paint = FlatBatch::Paint(image.color.WithAlpha(image.color.a * opacity));
    if (paint.a <= 0.f || box.Size().x <= 0.f || box.Size().y <= 0.f || scale.x * scale.y == 0.f) return;
    if (!view.Sees(center, Scale(box.Size(), scale).Length() / 2.f)) return;

    const Vector2 pixelsPerUnit = scale * view.PixelsPerUnitAt(center);
    const Sprite* sprite = image.sprite;
    if (sprite == nullptr || !image.sliced || !sprite->HasBorder()) {
        batch.Use({sprite != nullptr ? &sprites.Shown(sprite, Scale(box.Size(), pixelsPerUnit)) : nullptr, depth});
        AddFilled(image, box, box, FlatBatch::kWhole, paint);
        return;
    }

    // Borders that have no room shrink together, so that round corners stay round.
    const auto [left, bottom, right, top] = sprite->border;
    const float border =
        Min(image.borderScale, Min(box.Size().x / Max(left + right, 1e-3f), box.Size().y / Max(bottom + top, 1e-3f)));
    const Vector2 size = sprite->Size();
    const std::array<Vector2, 4> lines{box.low, box.low + Vector2{left, bottom} * border,
                                       box.high - Vector2{right, top} * border, box.high};
    const std::array<Vector2, 4> uv{
        Vector2{}, {left / size.x, bottom / size.y}, {1.f - right / size.x, 1.f - top / size.y}, {1.f, 1.f}};
    batch.Use({&sprites.Shown(sprite, Scale(size * border, pixelsPerUnit)), depth});
    for (std::size_t y = 0; y < 3; ++y) {
        for (std::size_t x = 0; x < 3; ++x) {
            const auto cellOf = [x, y](const auto& at) { return Box2{{at[x].x, at[y].y}, {at[x + 1].x, at[y + 1].y}}; };
            AddFilled(image, box, cellOf(lines), cellOf(uv), paint);
        }
    }
}

bool ImagePainter::HidesAll(const Image& image, const View& view) {
    constexpr float kRoundingNoise = 0.01f;  // canvas units
    if (!image.IsEnabled() || image.color.a < 1.f || image.fill != Fill::NONE) return false;
    const Matrix& world = image.object->WorldMatrix();
    if (world.Determinant() == 0.f) return false;
    const Box2 box = ShownBox(image);
    for (const Vector2 corner : {Vector2{-1.f, -1.f}, {1.f, -1.f}, {1.f, 1.f}, {-1.f, 1.f}}) {
        const Vector2 off = image.object->ToLocal(Vector3::From(Scale(corner, view.halfOpening))).XY() - box.Center();
        if (Max(std::abs(off.x) - box.Size().x / 2.f, std::abs(off.y) - box.Size().y / 2.f) > kRoundingNoise)
            return false;
    }
    return sprites.IsOpaque(image.sprite, view.halfOpening * (2.f * view.pixelsPerUnit));
}

void ImagePainter::AddFilled(const Image& image, const Box2& whole, const Box2& cell, const Box2& uv,
                             const Color& paint) {
    const Matrix& world = image.object->WorldMatrix();
    const float amount = Clamp01(image.fillAmount);
    if (image.fill == Fill::NONE || amount == 1.f) return batch.AddBox(world, cell, paint, uv);

    const auto addCut = [&](Vector2 through, std::initializer_list<Vector2> normals) {
        corners.clear();
        for (const Vector2 share : {Vector2{0.f, 0.f}, {1.f, 0.f}, {1.f, 1.f}, {0.f, 1.f}})
            corners.push_back({Vector3::From(cell.At(share)), uv.At(share), paint});
        for (const Vector2 normal : normals) Cut(corners, kept, through, normal);
        for (FlatBatch::Vertex& corner : corners) corner.position = world.Point(corner.position);
        batch.AddFan(corners);
    };
    switch (image.fill) {
        case Fill::RIGHT: return addCut(whole.At({amount, 0.f}), {{-1.f, 0.f}});
        case Fill::LEFT: return addCut(whole.At({1.f - amount, 0.f}), {{1.f, 0.f}});
        case Fill::UP: return addCut(whole.At({0.f, amount}), {{0.f, -1.f}});
        case Fill::DOWN: return addCut(whole.At({0.f, 1.f - amount}), {{0.f, 1.f}});
        default: break;
    }
    // A round fill is made of two halves, each of which is convex.
    const float way = image.fill == Fill::CLOCKWISE ? 1.f : -1.f, angle = amount * 2.f * kPi;
    const Vector2 firstHalf{way, 0.f}, behindTheHand{-way * std::cos(angle), std::sin(angle)};
    if (amount <= 0.5f) return addCut(whole.Center(), {firstHalf, behindTheHand});
    addCut(whole.Center(), {firstHalf});
    addCut(whole.Center(), {-firstHalf, behindTheHand});
}

// The stencil counts the masks over each pixel; what lies under all of them shows.
void ImagePainter::ClipTo(const Mask* mask) {
    if (mask == clip) return;
    batch.SoftenAt({});

    glEnable(GL_STENCIL_TEST);
    glStencilFunc(GL_ALWAYS, 0, 0xFF);
    glStencilOp(GL_KEEP, GL_KEEP, GL_ZERO);
    AddMaskShapes(clip);
    glStencilOp(GL_KEEP, GL_KEEP, GL_INCR);
    const int count = AddMaskShapes(mask);
    glStencilFunc(GL_EQUAL, count, 0xFF);
    glStencilOp(GL_KEEP, GL_KEEP, GL_KEEP);
    if (mask == nullptr) glDisable(GL_STENCIL_TEST);
    clip = mask;
    if (mask == nullptr || RadiusOf(*mask) < 2.f) return;
    const Box2 box = mask->GetRect()->LocalBox();
    batch.SoftenAt({{Matrix{.origin = Vector3::From(-box.Center())} * mask->object->WorldMatrix().Inverse(),
                     box.Size() / 2.f, RadiusOf(*mask)}});
}

int ImagePainter::AddMaskShapes(const Mask* innermost) {
    constexpr int kCornerSteps = 10;
    int count = 0;
    batch.Use({});
    for (const Mask* mask = innermost; mask != nullptr; mask = mask->Outer(), ++count) {
        const Box2 box = mask->GetRect()->LocalBox();
        const float radius = RadiusOf(*mask);
        const Box2 core{box.low + Vector2{radius, radius}, box.high - Vector2{radius, radius}};
        corners.clear();
        float start = 0.f;
        for (const Vector2 share : {Vector2{1.f, 1.f}, {0.f, 1.f}, {0.f, 0.f}, {1.f, 0.f}}) {
            for (int step = 0; step <= kCornerSteps; ++step) {
                const float angle = start + kPi / 2.f * static_cast<float>(step) / kCornerSteps;
                const Vector2 point = core.At(share) + Vector2{std::cos(angle), std::sin(angle)} * radius;
                corners.push_back({mask->object->ToWorld(Vector3::From(point)), {}, Color::Clear()});
            }
            start += kPi / 2.f;
        }
        if (radius >= 0.f) batch.AddFan(corners);
    }
    batch.Flush();
    return count;
}

}  // namespace kv
