#pragma once

#include <cstddef>

#include "platform/base/random.h"

// One draw from a list that is not empty.
namespace kv::Random {

int IndexIn(const auto& list) { return Range(0, static_cast<int>(list.size())); }
auto OneOf(const auto& list) { return list[static_cast<std::size_t>(IndexIn(list))]; }

}  // namespace kv::Random
