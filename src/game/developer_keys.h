#pragma once

namespace kv {

// P, O, I, U, Y and L set the speed of the game, Space stops and starts it, F opens a
// green box, G shows a toast.
void AnswerDeveloperKeys();

}  // namespace kv
