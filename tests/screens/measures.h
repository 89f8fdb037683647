#pragma once

#include <string>
#include <vector>

namespace kv {

class Panel;

// What is wrong with the texts and buttons that a panel shows now, one line each.
std::vector<std::string> FaultsOfLayout(const Panel& panel);

}  // namespace kv
