#pragma once

#include <array>

// What the planets cost. Medals are never spent: a price is a threshold on all that were ever earned.
namespace kv::PlanetPrices {

// Of the planet that follows each basic one, while that one plays its predefined groups.
inline constexpr std::array BasicUnlockPrices{200, 500, 1000, 2000, 3000};

// `afterGroups`: the planet before it plays predefined groups, which pay exactly the basic price.
int Of(int id_total, bool afterGroups);

}  // namespace kv::PlanetPrices
