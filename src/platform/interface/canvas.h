#pragma once

#include "platform/interface/rect.h"

namespace kv {

// The root of an interface: `"Canvas": {}`. It is a Rect that covers the screen, 1080 units high and
// as wide as the screen makes it. It stands at the world's origin, scaled to 10 world units of height.
// Everything below it, meshes and particles too, is drawn over the 3D world by an orthographic view
// along +z, in the order of the tree (see draw_list.h).
class Canvas final : public Rect {
public:
    static constexpr float kHeight = 1080.f;
    static constexpr float kWorldHeight = 10.f;
    static constexpr float kWorldPerUnit = kWorldHeight / kHeight;

    static Vector2 Units();  // the size of every canvas

    // Between screen pixels and world positions of things below a canvas.
    static Vector3 ScreenToWorld(Vector2 pixel);  // at z = 0
    static Vector2 WorldToScreen(Vector3 point);
    // Where the pixel lies in the x-y plane of an object; none if that plane shows no area.
    static std::optional<Vector2> ScreenToLocal(Vector2 pixel, const Object& space);

    static std::span<const Ref<Canvas>> All();  // from back to front; some may be gone
    static void FitAllToScreen();

    void Describe(auto&) {}
    void OnLoaded(Reader& reader) override;
};

}  // namespace kv
