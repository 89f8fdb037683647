#pragma once

#include "presentation/tween.h"

// The small motions that the windows of this folder share. Each sets a tween up; its owner starts and stops it.
namespace kv {

class Object;

void SetSquash(TweenValue& tween, float seconds, Object* target, float force);  // below 0: wide first, not tall
void SetSwingingLight(TweenValue& tween, Object* light);                        // the rays behind a window
void SetSandWatch(TweenValue& tween, Object* picture);                          // turns over now and then

}  // namespace kv
