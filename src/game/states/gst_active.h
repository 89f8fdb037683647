#pragma once

#include "core/game_state.h"
#include "platform/base/math.h"

namespace kv {

// The running fight. While it lasts, a drag from an attack button turns the aim.
class GSt_active final : public GameState {
public:
    static PerRun<GSt_active> inst;

    GSt_active() : GameState(GameStateType::ACTIVE) {}
    void Apply() override;

    void OnMouseDown();
    void OnMouseUp();
    void OnUpdate();

private:
    void ReadPointer();

    bool mousePressed = false;
    Vector2 mousePosCm;  // from the lower left corner of the screen
};

}  // namespace kv
