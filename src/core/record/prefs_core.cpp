#include "core/record/prefs_core.h"

#include "core/record/prefs_enemies.h"
#include "core/saturating.h"
#include "platform/base/math.h"
#include "platform/storage/preferences.h"

namespace kv {
namespace {

void AddToBalance(const IntKey& key, PerRun<int>& balance, int amount) {
    key.SetMirrored(balance, Max(0, SaturatingAdd(balance, amount)));
}

}  // namespace

void PrefsCore::LevelComplete() {
    LEVEL_KEY.SetMirrored(level, SaturatingAdd(level, 1), kSaveLater);
    PrefsEnemies::ENEMY_ID_KEY.SetMirrored(PrefsEnemies::currentEnemyID, -1);
}

void PrefsCore::AddLvlLostCount(bool write) {
    LVL_LOST_KEY.SetMirrored(lvlLostTimes, SaturatingAdd(lvlLostTimes, 1), write);
}

int PrefsCore::GetLvlLostCount(bool reset, bool write) {
    const int count = lvlLostTimes;
    if (reset) LVL_LOST_KEY.SetMirrored(lvlLostTimes, 0, write);
    return count;
}

void PrefsCore::AddCoins(int amount, bool updateTxt, bool checkNotifs) {
    AddToBalance(COINS_KEY, coins, amount);
    if (updateTxt) balanceChanged.Raise(Currency::COINS);
    if (checkNotifs) coinsMayBuyUpgrade.Raise();
}

void PrefsCore::AddCores(int amount, bool updateTxt, bool /*checkNotifs*/) {
    AddToBalance(CORES_KEY, cores, amount);
    if (updateTxt) balanceChanged.Raise(Currency::CORES);
}

void PrefsCore::AddSkipits(int amount, bool updateTxt) {
    AddToBalance(SKIPITS_KEY, skipits, amount);
    if (updateTxt) balanceChanged.Raise(Currency::SKIPITS);
    skipitsChanged.Raise(skipits > 0);
    if (amount > 0) skipitsGained.Raise();
}

void PrefsCore::AddPlanetPoints(int amount) { AddToBalance(PLANET_POINTS_KEY, medals, amount); }

void PrefsCore::ClearDataJson(std::string_view key) { Preferences::Delete(key); }

}  // namespace kv
