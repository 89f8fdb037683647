#pragma once

#include <vector>

#include "platform/base/math.h"

namespace kv {

class BoxCollider2D;
class Button;
class Object;

// The one finger, in pixels from the lower left corner of the screen.
//
// A press travels on two channels that know nothing of each other, so that a held button can also
// aim: the topmost Graphic that blocks touches hands it to the Button on or above it, and then the
// topmost BoxCollider2D hears of it. The rest of the gesture goes to those two, wherever it ends;
// but a ScrollRect around the button takes it over as soon as the finger travels.
namespace Pointer {

Vector2 Position();
bool IsDown();

// For the window, tests and scripted fingers. The game hears of it in the next frame.
//
//     Pointer::Tap(playButton->GetRect()->ScreenPoint());
//     engine.Step();
void Press(Vector2 pixel);  // ignored while the finger is down
void Move(Vector2 pixel);
void Release();
void Tap(Vector2 pixel);
void TurnWheel(float notches);  // for the list under the pointer; above 0 towards its top

// What a press here would reach.
struct Reach {
    Object* topmost = nullptr;  // what takes the touch on the buttons' channel
    Button* button = nullptr;   // none if there is none, or if it would refuse
    BoxCollider2D* area = nullptr;
};
Reach WhatIsAt(Vector2 pixel, const Object* behind = nullptr);  // as if that and what is below it were not there
std::vector<Button*> ButtonsInReach();  // those that would answer a press on their middle, in scene order

// For the engine.
void Dispatch();
void Lift();  // ends a held gesture at once, without a click

}  // namespace Pointer
}  // namespace kv
