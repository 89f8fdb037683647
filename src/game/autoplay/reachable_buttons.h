#pragma once

#include <vector>

namespace kv {

class Button;

// The buttons that would answer a press on their middle now, in scene order.
std::vector<Button*> ReachableButtons();

// The one of them that a player would tap who wants the next fight and pays for nothing; none while he must wait.
Button* WayOnToNextFight();

}  // namespace kv
