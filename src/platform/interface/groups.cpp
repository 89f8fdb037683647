#include "platform/interface/groups.h"

namespace kv {

KV_COMPONENT(Mask);
KV_COMPONENT(Opacity);
KV_COMPONENT(DrawOrder);
KV_COMPONENT(Row);

void Mask::OnLoaded(Reader& reader) { rect = Rect::RequiredOn(*object, reader); }

const Mask* Mask::Outer() const {
    for (const Object* above = object->Parent(); above != nullptr; above = above->Parent()) {
        const Mask* mask = above->Get<Mask>();
        if (mask != nullptr && mask->IsEnabled()) return mask;
    }
    return nullptr;
}

void Row::OnLoaded(Reader& reader) { rect = Rect::RequiredOn(*object, reader); }

void Row::Arrange() {
    // A column runs downwards, so along it y counts with its sign turned.
    const auto start = [this](const Box2& box) { return vertical ? -box.high.y : box.low.x; };
    const auto length = [this](const Box2& box) { return vertical ? box.Size().y : box.Size().x; };
    const auto forEachCell = [this](auto visit) {
        for (Object* child : object->Children()) {
            const Rect* cell = child->IsActiveSelf() ? child->Get<Rect>() : nullptr;
            if (cell != nullptr) visit(*child, cell->LocalBox());
        }
    };

    float total = -spacing;
    forEachCell([&](Object&, const Box2& box) { total += length(box) + spacing; });

    const Box2 room = rect->LocalBox();
    float cursor = start(room) + (length(room) - total) * align;
    forEachCell([&](Object& cell, const Box2& box) {
        const float place = cursor - start(box);
        cell.SetLocalPosition(vertical ? cell.LocalPosition().WithY(-place) : cell.LocalPosition().WithX(place));
        cursor += length(box) + spacing;
    });
}

}  // namespace kv
