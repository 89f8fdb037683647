#pragma once

#include <climits>
#include <cstdint>

namespace kv {

// For sums with a number that came from the store or the network, and may be anything.
constexpr int SaturateToInt(std::int64_t value) {
    return value < INT_MIN ? INT_MIN : (value > INT_MAX ? INT_MAX : static_cast<int>(value));
}
constexpr int SaturatingAdd(int a, int b) { return SaturateToInt(std::int64_t{a} + b); }

}  // namespace kv
