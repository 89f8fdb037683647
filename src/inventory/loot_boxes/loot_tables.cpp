#include "inventory/loot_boxes/loot_tables.h"

#include "core/record/key.h"
#include "equipment/equip_type_pools_controller.h"
#include "equipment/up_cards_controller.h"
#include "inventory/loot_boxes/lbox_guarantee.h"
#include "inventory/loot_boxes/lbox_manager.h"
#include "platform/base/random.h"

namespace kv {
namespace {

using namespace Rarity;

constexpr int kMostCoins = 500;

EquipItem* NewItem(int rarity, bool write) {
    return EquipTypePoolsController::inst->GenerateLoot(nullptr, rarity, 1, write);
}

Action Nothing() { return {}; }

Action Items(int count, int rarity) {
    return [count, rarity] {
        for (int made = 1; made <= count; ++made) LBoxManager::UnitedLoot_Add_Equip(NewItem(rarity, made == count));
    };
}

// Luck has brought what was promised, or better: there is a new promise.
void AddAndRearm(LBoxGuarantee* guarantee, int rarity) {
    EquipItem* item = NewItem(rarity, kSaveNow);
    guarantee->CheckAndRearmIfTheSameOrBetterItem(item);
    LBoxManager::UnitedLoot_Add_Equip(item);
}

Action RearmingItem(LBoxGuarantee* guarantee, int rarity) {
    return [guarantee, rarity] { AddAndRearm(guarantee, rarity); };
}

Action GuaranteedItemOr(LBoxGuarantee* guarantee, int fallbackRarity) {
    return [guarantee, fallbackRarity] {
        EquipItem* promised = guarantee->TryGetGuarantee(/*giveNow=*/true);
        promised != nullptr ? LBoxManager::UnitedLoot_Add_Equip(promised) : AddAndRearm(guarantee, fallbackRarity);
    };
}

Action Cards(int count) {
    return [count] {
        for (int made = 1; made <= count; ++made)
            LBoxManager::UnitedLoot_Add_UpCard(UpCardsController::inst->GenerateLoot(made == count));
    };
}

Action SomeCoins() {
    return [] { LBoxManager::UnitedLoot_Add_Coin(Random::Range(0, kMostCoins + 1)); };
}

LootTables Green(LBoxGuarantee* guarantee) {
    return {.equipment = {{25, Nothing()},
                          {50, Items(1, kBasic)},
                          {15, Items(2, kBasic)},
                          {5, Items(3, kBasic)},
                          {5, GuaranteedItemOr(guarantee, kImproved)}},
            .cards = {{40, Cards(1)}, {30, Cards(2)}, {20, Cards(3)}, {10, Cards(4)}},
            .coins = {{100, SomeCoins()}}};
}

LootTables Blue(LBoxGuarantee* guarantee) {
    return {.equipment = {{15, Items(1, kBasic)},
                          {15, Items(2, kBasic)},
                          {20, Items(3, kBasic)},
                          {20, Items(4, kBasic)},
                          {10, Items(1, kImproved)},
                          {10, Items(2, kImproved)},
                          {9.9f, Items(1, kSuper)},
                          {0.1f, RearmingItem(guarantee, kUltra)}},
            .cards = {{50, Nothing()}, {15, Cards(1)}, {20, Cards(2)}, {10, Cards(3)}, {5, Cards(5)}},
            .coins = {{100, Nothing()}}};
}

LootTables Red(LBoxGuarantee* guarantee) {
    return {.equipment = {{15, Items(3, kBasic)},
                          {20, Items(4, kBasic)},
                          {20, Items(5, kBasic)},
                          {15, Items(1, kImproved)},
                          {10, Items(2, kImproved)},
                          {10, Items(3, kImproved)},
                          {8, GuaranteedItemOr(guarantee, kSuper)},
                          {2, Items(1, kUltra)}},
            .cards = {{30, Nothing()}, {20, Cards(1)}, {25, Cards(2)}, {15, Cards(3)}, {10, Cards(5)}},
            .coins = {{100, Nothing()}}};
}

}  // namespace

LootTables LootTablesOf(LootBoxType type, LBoxGuarantee* guarantee) {
    switch (type) {
        case LootBoxType::SIMPLE: return Green(guarantee);
        case LootBoxType::ADVANCED: return Blue(guarantee);
        case LootBoxType::ULTRA: break;
    }
    return Red(guarantee);
}

}  // namespace kv
