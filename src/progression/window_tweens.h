#pragma once

#include "presentation/tween.h"

// Small motions that the windows of this folder share. Each function sets up a tween; its owner starts and stops it.
namespace kv {

class Object;

void SetSquash(TweenValue& tween, float seconds, Object* target, float force);  // force below 0: starts wide, not tall
void SetSwingingLight(TweenValue& tween, Object* light);                        // the rays behind a window
void SetSandWatch(TweenValue& tween, Object* picture);                          // turns over now and then

}  // namespace kv
