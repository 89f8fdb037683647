#pragma once

#include <vector>

namespace kv {

class Button;

// The buttons that would answer a press on their middle now, in scene order.
std::vector<Button*> ReachableButtons();

}  // namespace kv
