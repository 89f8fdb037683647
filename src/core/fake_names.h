#pragma once

#include <string>

#include "core/my_list.h"

namespace kv {

// The names of the league's generated players.
struct FakeNames {
    static constexpr int kCount = 517;

    static MyList<std::string>& nicknames();  // no two are equal; its users may reorder it
};

}  // namespace kv
