// The balance sheet: what every item of data/equipment/items.json is worth as it grows.
//
//     item_table        all items side by side, at the usual stages of a career
//     item_table ID     one item at every rarity, level by level

#include <cstdio>
#include <string>
#include <vector>

#include "combat/player_controller.h"
#include "core/game_state.h"
#include "equipment/equip_item.h"
#include "equipment/equip_slots_controller.h"
#include "equipment/equip_type_pools_controller.h"
#include "platform/base/number_text.h"
#include "platform/engine.h"

namespace kv {
namespace {

struct Stage {
    int rarity, level;
};
constexpr Stage kCareer[] = {{1, 1}, {1, 10}, {2, 15}, {3, 25}, {4, 40}, {6, 60}};
constexpr int kRarities = 6;
constexpr int kLevels[] = {1, 2, 3, 5, 10, 15, 20, 30, 40, 60};

struct Worth {
    int power = 0;
    float damagePerSecond = 0.f;  // in hundredths, as on the items
    float survival = 0.f;         // blows until the knock-out
};

// One hand attacks without a pause and never misses. Without a weapon it is the bare fist.
float DamagePerSecond(EquipItem* item) {
    using enum EquipmentSpec::CompareType;
    const PlayerController& player = *PlayerController::inst;
    if (item == nullptr || !item->isWeapon()) {
        return player.PunchDamageStd() * player.weaponDamageMultiplier /
               (player.punchPrepareTime + player.punchReloadTime);
    }

    const auto of = [item](EquipmentSpec::CompareType kind) { return item->GetSpecValue(kind); };
    if (item->equipType == EquipType::WEAPON_MEELE) {
        return Lerp(of(Damage), of(Crit_damage), of(Crit_chance) / 100.f) / (player.punchPrepareTime + of(Reload));
    }
    const float pause = player.firePrepareTime + of(Reload);
    if (of(RPM) > 0.f) {
        const auto rounds = static_cast<float>(RoundToInt(of(Rounds)));
        return of(Damage) * rounds / (pause + rounds * 60.f / of(RPM));
    }
    return Max(of(Damage) / pause, of(Charged) / (pause + of(Charge_time)));
}

// Enemies grow too: a blow of 25 gains a tenth with each rarity and a fiftieth with each level.
float BlowAt(Stage stage) {
    return 0.25f * (1.f + 0.1f * static_cast<float>(stage.rarity - 1) + 0.02f * static_cast<float>(stage.level - 1));
}

// The real robot takes a blow every two seconds, behind its shield whenever that can be raised, but never perfectly.
float Survival(Engine& engine, float blow) {
    constexpr float kTick = 0.25f;
    constexpr int kTicksBlocking = 2, kTicksResting = 6;
    constexpr int kMostBlows = 99;
    constexpr float kLeastShare = 0.2f;
    const auto wait = [&engine](int ticks) {
        for (int i = 0; i < ticks; ++i) engine.Step(kTick);
    };

    PlayerController& player = *PlayerController::inst;
    float left = player.healthMax;
    for (int blows = 0; blows < kMostBlows; ++blows) {
        player.StartBlocking();
        wait(kTicksBlocking);
        const float before = player.health = player.healthMax + blow;  // it must not really fall
        player.DealDamage(blow, blow * kLeastShare, DamageType::SIMPLE);
        const float lost = before - player.health;
        player.RequestReleaseAction();
        wait(kTicksResting);
        if (lost >= left) return static_cast<float>(blows) + left / lost;
        left -= lost;
    }
    return kMostBlows;
}

// Of the robot wearing nothing but a new item of this template; none: of the bare robot.
Worth Measure(Engine& engine, const EquipItem* prefab, Stage stage) {
    EquipTypePoolsController& pools = *EquipTypePoolsController::inst;
    EquipItem* item = prefab != nullptr ? pools.GenerateLoot(prefab, stage.rarity, stage.level, false) : nullptr;
    if (item != nullptr) EquipSlotsController::inst->FindAndUseSlotForItem(item, {}, false, false);
    PlayerController::inst->Prepare();
    PlayerController::inst->CalculateStats();
    PlayerController::inst->OnBodyHidden();

    const Worth worth{item != nullptr ? item->CalculatePowerAmount() : 0, DamagePerSecond(item),
                      Survival(engine, BlowAt(stage))};
    if (item != nullptr) {
        EquipSlotsController::inst->DeselectItemFromAllSlots(item, false);
        pools.DeleteItem(item);
    }
    return worth;
}

void PrintHeading(const std::string& corner, const std::vector<std::string>& columns) {
    std::printf("%-24s", corner.c_str());
    for (const std::string& column : columns) std::printf(" | %-17s", column.c_str());
    std::printf("\n%-24s", "");
    for (std::size_t i = 0; i < columns.size(); ++i) std::printf(" | %5s%6s%6s", "power", "dps", "blows");
    std::printf("\n");
}

void PrintRow(Engine& engine, const std::string& name, const EquipItem* prefab, std::span<const Stage> stages) {
    std::printf("%-24s", name.c_str());
    for (const Stage stage : stages) {
        const Worth worth = Measure(engine, prefab, stage);
        std::printf(" | %5d%6.1f%6.1f", worth.power, static_cast<double>(worth.damagePerSecond),
                    static_cast<double>(worth.survival));
    }
    std::printf("\n");
}

std::string Title(const EquipItem& prefab) {
    return ToText(prefab.Item_Unique_ID) + " " + prefab.itemName + (prefab.twoHandsWeapon ? " (2 hands)" : "");
}

void PrintAllItems(Engine& engine) {
    const EquipTypePoolsController& pools = *EquipTypePoolsController::inst;
    std::vector<std::string> columns;
    for (const Stage stage : kCareer)
        columns.push_back(pools.Get_Rarity_Name(stage.rarity) + " " + ToText(stage.level));
    PrintHeading("rarity and level", columns);
    PrintRow(engine, "bare robot", nullptr, kCareer);

    const EquipItem* last = nullptr;
    for (const EquipItem* prefab : pools.itemsPrefabs) {
        if (last == nullptr || last->equipType != prefab->equipType) std::printf("\n");
        PrintRow(engine, Title(*prefab), prefab, kCareer);
        last = prefab;
    }
}

void PrintOneItem(Engine& engine, const EquipItem& prefab) {
    std::vector<std::string> columns;
    for (int rarity = 1; rarity <= kRarities; ++rarity) {
        columns.push_back(EquipTypePoolsController::inst->Get_Rarity_Name(rarity));
    }
    PrintHeading(Title(prefab), columns);
    for (const int level : kLevels) {
        std::vector<Stage> stages;
        for (int rarity = 1; rarity <= kRarities; ++rarity) stages.push_back({rarity, level});
        PrintRow(engine, "level " + ToText(level), &prefab, stages);
    }
}

int Run(const char* wantedID) {
    RunSettings settings;
    settings.keepJournal = false;
    Engine engine(settings);
    engine.Load("game")->Find("BootScreen")->SetActive(false);
    engine.Step();
    GameState::current = GameStateType::ACTIVE;  // only then do blows hurt

    if (wantedID == nullptr) {
        PrintAllItems(engine);
    } else if (const EquipItem* prefab =
                   EquipTypePoolsController::inst->GetEquipItemPrefab(ParseInt(wantedID).value_or(-1))) {
        PrintOneItem(engine, *prefab);
    } else {
        std::fprintf(stderr, "No item has the id %s.\nusage: item_table [ID]\n", wantedID);
        return 2;
    }
    std::printf(
        "\ndps    of one hand that attacks without a pause; the bare fist's unless the item is a weapon\n"
        "blows  until the knock-out, one every two seconds, blocked whenever possible; they grow with the stage; 99 at "
        "most\n");
    return 0;
}

}  // namespace
}  // namespace kv

int main(int count, char** arguments) {
    try {
        return kv::Run(count > 1 ? arguments[1] : nullptr);
    } catch (const kv::DataError& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
