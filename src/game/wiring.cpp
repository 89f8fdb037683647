#include "game/wiring.h"

#include "combat/player_controller.h"
#include "combat/player_robot.h"
#include "enemies/enemy_controller.h"
#include "platform/base/signal.h"
#include "presentation/flight/player_win_pos_double.h"
#include "presentation/flight/win_pos_double_parent.h"
#include "presentation/main_camera.h"

namespace kv {
namespace {

template <class Class, class Method, class... Arguments>
void TellOne(Signal<Arguments...>& signal, Method Class::*method) {
    signal.Connect([method](Arguments... arguments) {
        if (Class* listener = Class::inst) (listener->*method)(arguments...);
    });
}

// Each class's `inst` is told, in this order, if there is one.
template <class... Arguments>
void Tell(Signal<Arguments...>& signal, auto... methods) {
    (TellOne(signal, methods), ...);
}

}  // namespace

void Wire() {
    Tell(MainCamera::bodyLeftView, &PlayerController::HideBody);
    Tell(WinPosDoubleParent::arenaLeft, &EnemyController::Disable);
    PlayerWinPosDouble::flightEnded.Connect([] { PlayerController::inst->playerRobot->Prepare(); });
}

}  // namespace kv
