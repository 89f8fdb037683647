#pragma once

namespace kv {

// What a thing is made of decides how a hit on it sounds.
enum class EnemyModuleMaterial { METAL = 0, BONE = 1, STONE = 2, PLASTIC = 3, GLASS = 4, FRUIT = 5 };
enum class SmallEnemyMaterial { DEFAULT = 0, INSECT = 1 };

}  // namespace kv
