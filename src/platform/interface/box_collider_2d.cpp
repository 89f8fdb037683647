#include "platform/interface/box_collider_2d.h"

#include "platform/interface/canvas.h"

namespace kv {

KV_COMPONENT(BoxCollider2D);

void BoxCollider2D::OnLoaded(Reader& reader) {
    reader.Require(size || object->Get<Rect>() != nullptr, "needs a size, or a Rect on its object");
}

bool BoxCollider2D::Covers(Vector2 pixel) const {
    if (!size) return object->Get<Rect>()->Covers(pixel);
    const std::optional<Vector2> point = Canvas::ScreenToLocal(pixel, *object);
    return point && Box2{*size * -0.5f, *size * 0.5f}.Contains(*point);
}

}  // namespace kv
