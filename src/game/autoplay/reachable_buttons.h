#pragma once

#include <vector>

namespace kv {

class Button;

// The buttons that would answer a press on their middle now, in scene order.
std::vector<Button*> ReachableButtons();

// Those of them that the player also sees: a lesson's button lies over everything, even over a window that has come
// between it and what it stands for.
std::vector<Button*> ButtonsInSight();
bool IsInSight(const Button* button);

// The reachable one that a player would tap who wants the next fight and pays for nothing; none while he must wait.
Button* WayOnToNextFight();

}  // namespace kv
