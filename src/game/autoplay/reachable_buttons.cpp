#include "game/autoplay/reachable_buttons.h"

#include "platform/interface/button.h"
#include "platform/interface/canvas.h"
#include "platform/interface/pointer.h"
#include "platform/interface/screen.h"

namespace kv {

std::vector<Button*> ReachableButtons() {
    std::vector<Button*> buttons;
    const auto keepIfReachable = [&buttons](Button& button) {
        const Vector2 middle = button.GetRect()->ScreenPoint();
        if (Box2{{}, Screen::Size()}.Contains(middle) && Pointer::WhatIsAt(middle).button == &button)
            buttons.push_back(&button);
    };
    for (const Canvas* canvas : Canvas::All()) {
        if (canvas != nullptr) canvas->object->ForEachInChildren<Button>(keepIfReachable, Search::ACTIVE_ONLY);
    }
    return buttons;
}

}  // namespace kv
