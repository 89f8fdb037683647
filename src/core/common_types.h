#pragma once

// Types that several floors use. Their numbers are stored with every install: never renumber.
namespace kv {

// CHALLENGE is a planet mission with several enemies, not the challenge of the calendar.
enum class LevelType { ORDINARY = 0, PVP = 1, BOSS = 2, CORE_BOOSTED = 3, CHALLENGE = 4 };
enum class MissionHardType { EASY = 0, MEDIUM = 1, HARD = 2 };
// The tier of the adaptive difficulty.
enum class WinRateMultiplierType {
    SUPER_NOOB = -1,
    NOOB = 0,
    NORMAL = 1,
    PRO = 2,
    SUPER_PRO_1 = 3,
    SUPER_PRO_2 = 4,
    SUPER_PRO_3 = 5
};

enum class LootBoxType { SIMPLE = 0, ADVANCED = 1, ULTRA = 2 };
enum class UpCardType { MEELE = 0, GUN = 1, SHIELD = 2, ARMOUR = 3 };
enum class EquipSlotType { HAND_R = 0, HAND_L = 1, SHIELD = 2, ARMOUR_TOP = 3, ARMOUR_BOTTOM = 4 };

// One item that the player owns: the id of its template, and its number among the copies of that.
struct ItemID {
    int uid = 0;
    int subID = 0;

    constexpr bool operator==(const ItemID&) const = default;
};

}  // namespace kv
