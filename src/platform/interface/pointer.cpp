#include "platform/interface/pointer.h"

#include <algorithm>

#include "platform/interface/box_collider_2d.h"
#include "platform/interface/button.h"
#include "platform/interface/draw_list.h"
#include "platform/interface/graphic.h"
#include "platform/interface/groups.h"

namespace kv::Pointer {
namespace {

struct Touch {
    enum class Kind { PRESS, MOVE, RELEASE };
    Kind kind;
    Vector2 pixel;
};

struct Finger {
    Vector2 position;
    bool down = false;
    Ref<Button> button;
    Ref<BoxCollider2D> area;
};

PerRun<Finger> finger;
PerRun<PoolVector<Touch>> waiting;
PerRun<PoolVector<DrawList::Entry>> stack;

bool IsMaskedOut(const DrawList::Entry& entry, Vector2 pixel) {
    for (const Mask* mask = entry.mask; mask != nullptr; mask = mask->Outer()) {
        if (!mask->GetRect()->Covers(pixel)) return true;
    }
    return false;
}

bool TakesTouch(const Component* component, Vector2 pixel) {
    if (!component->IsRunning()) return false;
    if (const auto* graphic = dynamic_cast<const Graphic*>(component)) {
        return graphic->blocksTouches && graphic->GetRect()->Covers(pixel);
    }
    const auto* button = dynamic_cast<const Button*>(component);
    return button != nullptr && button->GetRect()->Covers(pixel);
}

bool TakesTouch(const DrawList::Entry& entry, Vector2 pixel) {
    const auto takes = [pixel](const Component* component) { return TakesTouch(component, pixel); };
    return std::ranges::any_of(entry.object->Components(), takes) && !IsMaskedOut(entry, pixel);
}

// A button that refuses keeps the touch all the same: the panel around it must not act instead.
Button* ButtonOf(const Object* touched) {
    Button* button = touched->GetInParents<Button>();
    return button != nullptr && button->AcceptsTouches() ? button : nullptr;
}

void Tell(const BoxCollider2D* area, Action BoxCollider2D::*receiver) {
    if (area != nullptr && area->IsRunning()) Invoke(area->*receiver);
}

void Begin(Vector2 pixel) {
    if (finger->down) return;
    // Both are chosen before either acts, since a pressed button may raise its own collider.
    const Reach reach = WhatIsAt(pixel);
    finger = {pixel, true, reach.button, reach.area};
    if (reach.button != nullptr) reach.button->HandlePress(pixel);
    Tell(finger->area, &BoxCollider2D::onDown);
}

void Follow(Vector2 pixel) {
    if (pixel == finger->position) return;
    finger->position = pixel;
    Tell(finger->area, &BoxCollider2D::onDrag);
}

void End(bool mayClick) {
    const Finger lifted = std::exchange(*finger, {finger->position});
    if (Button* button = lifted.button) {
        button->HandleRelease(lifted.position, mayClick && WhatIsAt(lifted.position).button == button);
    }
    Tell(lifted.area, &BoxCollider2D::onUp);
}

}  // namespace

Vector2 Position() { return finger->position; }
bool IsDown() { return finger->down; }

void Press(Vector2 pixel) { waiting->push_back({Touch::Kind::PRESS, pixel}); }
void Move(Vector2 pixel) { waiting->push_back({Touch::Kind::MOVE, pixel}); }
void Release() { waiting->push_back({Touch::Kind::RELEASE, {}}); }

void Tap(Vector2 pixel) {
    Press(pixel);
    Release();
}

Reach WhatIsAt(Vector2 pixel) {
    DrawList::OfInterface(*stack);
    Reach reach;
    for (auto entry = stack->rbegin(); entry != stack->rend(); ++entry) {
        if (reach.topmost == nullptr && TakesTouch(*entry, pixel)) {
            reach.topmost = entry->object;
            reach.button = ButtonOf(entry->object);
        }
        if (reach.area == nullptr) {
            auto* area = entry->object->Get<BoxCollider2D>();
            if (area != nullptr && area->IsRunning() && area->Covers(pixel)) reach.area = area;
        }
    }
    return reach;
}

void Dispatch() {
    if (waiting->empty()) return;
    for (const Touch& touch : std::exchange(*waiting, {})) {
        switch (touch.kind) {
            case Touch::Kind::PRESS: Begin(touch.pixel); break;
            case Touch::Kind::MOVE: Follow(touch.pixel); break;
            case Touch::Kind::RELEASE: End(true); break;
        }
    }
}

void Lift() {
    waiting->clear();
    End(false);
}

}  // namespace kv::Pointer
