#include "platform/interface/draw_list.h"

#include <algorithm>
#include <typeinfo>

#include "platform/engine.h"
#include "platform/interface/canvas.h"
#include "platform/interface/graphic.h"
#include "platform/interface/groups.h"

namespace kv::DrawList {
namespace {

enum class Space { INTERFACE, WORLD };

// Much cheaper than a dynamic cast, for classes that nothing derives from.
template <class T>
const T* AsExactly(const Component* component) {
    return &typeid(*component) == &typeid(T) ? static_cast<const T*>(component) : nullptr;
}

// `entry` comes with what the object inherits from above.
void Collect(Entry entry, Space space, PoolVector<Entry>& entries) {
    const Object& object = *entry.object;
    if (!object.IsActive()) return;
    const Mask* maskBelow = entry.mask;
    for (const Component* component : object.Components()) {
        if (space == Space::WORLD && AsExactly<Canvas>(component) != nullptr) return;
        if (!component->IsEnabled()) continue;
        if (const auto* mask = AsExactly<Mask>(component)) maskBelow = mask;
        if (const auto* group = AsExactly<Opacity>(component)) entry.opacity *= Clamp01(group->alpha);
        if (const auto* lift = AsExactly<DrawOrder>(component)) entry.order = lift->order;
    }
    if (space == Space::WORLD ? object.Get<Graphic>() != nullptr : !object.Components().empty()) {
        // After all of its order that are there already; nearly always that is the very end.
        entries.insert(std::ranges::upper_bound(entries, entry.order, {}, &Entry::order), entry);
    }
    for (Object* child : object.Children()) Collect({child, maskBelow, entry.opacity, entry.order}, space, entries);
}

}  // namespace

void OfInterface(PoolVector<Entry>& entries) {
    entries.clear();
    for (const Canvas* canvas : Canvas::All()) {
        if (canvas != nullptr) Collect({canvas->object, nullptr, 1.f, 0}, Space::INTERFACE, entries);
    }
}

void OfWorld(PoolVector<Entry>& entries) {
    entries.clear();
    Collect({Engine::Current().Root(), nullptr, 1.f, 0}, Space::WORLD, entries);
}

}  // namespace kv::DrawList
