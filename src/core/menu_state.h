#pragma once

#include "platform/base/per_run.h"

namespace kv {

// What goes on in the menus, as far as other screens must make way for it. The feature that owns a
// value writes it.
struct MenuState {
    static PerRun<MenuState> now;

    float barOffsetY = 0.f;  // how far a banner pushes the menu bar up
    bool pvpBattleSearching = false;
};

inline PerRun<MenuState> MenuState::now;

}  // namespace kv
