#pragma once

// The unique ids of data/equipment/items.json, by name.
namespace kv::Item {

inline constexpr int kKnuckles = 1, kGauntlet = 2, kHammer = 3, kAxe = 4, kSword = 5, kBigSword = 6;
inline constexpr int kRocketLauncher = 1000, kMinigun = 1001, kPlasmaGun = 1002;
inline constexpr int kGuard = 2000, kDome = 2001, kVoltGuard = 2002, kDeflector = 2003;
inline constexpr int kFirstTop = 3000, kFirstBottom = 4000, kArmourSets = 4;

}  // namespace kv::Item
