#pragma once

namespace kv {

// The player's record stores these numbers.
enum class BasicPlanetType { BASIC_EARTH = 0, BASIC_MOON = 1, BASIC_ALIEN_1 = 2, BASIC_ALIEN_2 = 3, BASIC_ALIEN_3 = 4 };

}  // namespace kv
