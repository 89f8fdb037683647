#pragma once

#include "platform/scene/component.h"

namespace kv {

// Hands `pose` the share of the time that has passed, once a frame and last with 1. It runs in real time, since the
// publisher's views also open over a paused fight.
Sequence Glide(float seconds, std::function<void(float share)> pose);

}  // namespace kv
