#pragma once

#include <string>

#include "presentation/tween.h"

namespace kv {

// "120/200" in rich text: what the player owns is red while it falls short, and green when it suffices.
inline std::string OwnedOfPrice(int owned, int price) {
    return (owned < price ? "<color=red>" : "<color=green>") + Tween::QuantityToNiceString(owned) + "</color>/" +
           Tween::QuantityToNiceString(price);
}

}  // namespace kv
