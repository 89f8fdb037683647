// A player who never pays lives with the game, from an empty record and through the real buttons: a few sittings a
// day on the moved calendar. It prints a line a day, and fails on a dead end or an error in the log.
//
//     journey [--days N] [--seed N] [--fights N] [--every DAYS] [--skill KIND] [--no-upgrades] [--tell]

#include <cstdio>
#include <map>
#include <optional>
#include <set>

#include "combat/player_controller.h"
#include "combat/player_robot.h"
#include "core/fight.h"
#include "core/game_state.h"
#include "core/lesson.h"
#include "core/player_prefs_controller.h"
#include "core/remote/my_firebase_remote_config.h"
#include "enemies/enemy.h"
#include "enemies/enemy_controller.h"
#include "equipment/equip_item.h"
#include "equipment/equip_slot.h"
#include "equipment/equip_slots_controller.h"
#include "equipment/equip_type_pools_controller.h"
#include "game/autoplay/scripted_player.h"
#include "inventory/equip_item_screen.h"
#include "inventory/inventory_menu.h"
#include "inventory/loot_boxes/lbox_offer.h"
#include "inventory/loot_boxes/lbox_receive_menu.h"
#include "inventory/loot_boxes/lboxes_controller.h"
#include "inventory/merge/flask_btn.h"
#include "inventory/merge/merge_system.h"
#include "map/ui/planets_menu.h"
#include "platform/base/calendar.h"
#include "platform/base/journal.h"
#include "platform/base/number_text.h"
#include "platform/engine.h"
#include "platform/interface/button.h"
#include "platform/interface/image.h"
#include "platform/interface/pointer.h"
#include "platform/interface/scroll_rect.h"
#include "platform/storage/disk.h"
#include "progression/daily_missions/daily_mission.h"
#include "progression/daily_missions/daily_missions_controller.h"
#include "progression/daily_missions/dm_main_button.h"
#include "progression/daily_missions/dm_milestones.h"
#include "progression/experience/user_xp_btn.h"
#include "progression/experience/user_xp_menu.h"
#include "progression/experience/xp_rewards.h"
#include "progression/experience/xp_track.h"
#include "progression/patrol/patrol_screen.h"
#include "pvp/pvp_screen_menu.h"
#include "ui/menu/new_main_menu.h"

namespace kv {
namespace {

using Prefs = PlayerPrefsController;

constexpr int kHoursOfSittings[] = {8, 13, 20};
constexpr float kLongestBattle = 900.f;  // real seconds, with the menus before it

struct Wishes {
    int days = 7, seed = 1, fightsInSitting = 6, every = 1;
    ScriptedPlayer::Skill skill = ScriptedPlayer::Skill::AVERAGE;
    bool upgrades = true, tellsFights = false;
};

bool Wait(const std::function<bool()>& condition, float seconds) {
    return Engine::Current().StepUntil(condition, seconds);
}

// As soon as the finger can reach it. False if it never can.
bool Tap(const Button* button, float patience = 3.f) {
    if (button == nullptr) return false;
    const auto reachable = [button] {
        if (!button->object->IsActive()) return false;
        if (ScrollRect* list = button->object->GetInParents<ScrollRect>()) list->Reveal(*button->GetRect());
        return Pointer::WhatIsAt(button->GetRect()->ScreenPoint()).button == button;
    };
    if (!Wait(reachable, patience)) return false;
    Pointer::Tap(button->GetRect()->ScreenPoint());
    Engine::Current().StepSeconds(0.7f);
    return true;
}

bool Tap(const Object* holder, float patience = 3.f) { return Tap(holder->GetInChildren<Button>(), patience); }
bool OpenPage(MenuPage page) { return Tap(NewMainMenu::inst->ButtonOf(page)->button); }

// What a player does between fights. Each errand may be cut short by a popup; the way on is found all the same.
namespace Errands {

void SeeBoxesThrough() {
    const LBoxReceiveMenu& reveal = *LBoxReceiveMenu::inst;
    while (Wait([&] { return reveal.IsActive(); }, 1.f)) {
        Wait([&] { return reveal.CanClick(); }, 15.f);
        if (!Tap(reveal.go_layer_next, 0.5f) && !Tap(reveal.go_layer_ok, 8.f)) return;
    }
}

void ClaimPatrol() {
    if (!PatrolScreen::inst->patrolComplete_partially || !Tap(Patrol_MainButton::inst->button)) return;
    Tap(PatrolScreen::inst->btnClaim);
    Tap(PatrolScreen::inst->closeButton, 6.f);
}

void ClaimDailyMissions() {
    const DailyMissionsController& daily = *DailyMissionsController::inst;
    if (!daily.CheckClaim() || !Tap(DM_MainButton::inst->button)) return;
    Engine::Current().StepSeconds(1.5f);
    while (Tap(daily.GetMissionToClaim())) {
    }
    while (daily.GetMilestoneToClaim() != nullptr && Tap(daily.GetMilestoneToClaim()->btn_claim)) SeeBoxesThrough();
    Tap(daily.closeButton);
}

void ClaimLevelRewards() {
    UserXpMenu& menu = *UserXpMenu::inst;
    if (!UserXpMenu::IsAvailable() || !menu.HasAvailableRewards() || !Tap(UserXpBtn::inst->btn_xpMenu)) return;
    for (const XpLvlRewardsPair* row : menu.rewardsPairs) {
        if (row->reward_free->currState == XpRewardState::UNLOCKED && Tap(row->reward_free->btn)) SeeBoxesThrough();
    }
    Tap(menu.closeButton);
}

void OpenBoxes() {
    const LBoxesController& boxes = *LBoxesController::inst;
    const auto wanted = [&boxes](LootBoxType kind) {
        const bool buys =
            kind == LootBoxType::ADVANCED && *Prefs::cores >= *MyFirebaseRemoteConfig::blue_box_price_cores;
        return buys || boxes.BoxesQuantity(kind) > 0;
    };
    for (const LootBoxType kind : {LootBoxType::ADVANCED, LootBoxType::ULTRA}) {
        if (wanted(kind) && OpenPage(MenuPage::SHOP) && Tap(boxes.OfferOf(kind)->universalBtn)) SeeBoxesThrough();
    }
}

std::vector<Ref<EquipItem>> OwnedItems() {
    std::vector<Ref<EquipItem>> owned;
    for (const auto& [id, items] : EquipTypePoolsController::inst->instances_primID_rarLvl)
        owned.insert(owned.end(), items.begin(), items.end());
    return owned;
}

void Merge() {
    MergeSystem& merge = *MergeSystem::inst;
    if (!merge.IsMergeAvailable(/*fullCheck=*/true) || !Tap(InventoryMenu::inst->flaskBtn->object)) return;
    for (EquipItem* item : OwnedItems()) {
        if (item == nullptr || item->MergeUnavailable() || !Tap(item->object, 0.5f) || !Tap(merge.go_btnMerge, 1.5f))
            continue;
        Tap(merge.go_btnOk, 5.f);
        break;
    }
    Tap(merge.go_btnReset, 0.5f);
    Tap(merge.go_btnClose, 1.f);
}

// The slot in which this item would add the most power; none if it would add none.
const EquipSlot* SlotToImprove(EquipItem& item) {
    using enum EquipSlotType;
    const EquipSlotsController& slots = *EquipSlotsController::inst;
    if (slots.FindFirstSlotWithItem(&item, /*uidOnly=*/false) != nullptr || item.twoHandsWeapon) return nullptr;
    const auto powerIn = [](const EquipSlot* slot) {
        return slot->selectedItem ? slot->selectedItem->CalculatePowerAmount() : -1;
    };
    const EquipSlot* slot = item.isWeapon() ? slots.FindFirstSlotWithItem(&item, /*uidOnly=*/true)
                                            : slots.Slot(static_cast<EquipSlotType>(item.equipType));
    if (slot == nullptr) slot = std::ranges::min({slots.Slot(HAND_R), slots.Slot(HAND_L)}, {}, powerIn);
    return item.CalculatePowerAmount() > powerIn(slot) ? slot : nullptr;
}

void WearTheBest() {
    const EquipItemScreen& screen = *EquipItemScreen::inst;
    for (EquipItem* item : OwnedItems()) {
        const EquipSlot* slot = SlotToImprove(*item);
        if (slot == nullptr || !Tap(item->object)) continue;
        const bool right = slot->equipSlotType == EquipSlotType::HAND_R;
        Tap(!item->isWeapon() ? screen.btn_equipSingle : right ? screen.btn_equipRight : screen.btn_equipLeft);
        Tap(screen.closeButton, 0.3f);
    }
}

// The item of the lowest level first, since that is the cheapest step.
void Upgrade() {
    for (;;) {
        const EquipSlot* cheapest = nullptr;
        for (const EquipSlot* slot : EquipSlotsController::inst->equipSlots) {
            if (slot->selectedItem == nullptr || !EquipItemScreen::CheckCanUpgradeItem(slot->selectedItem)) continue;
            if (cheapest == nullptr ||
                slot->selectedItem->currUpgradeLevel() < cheapest->selectedItem->currUpgradeLevel())
                cheapest = slot;
        }
        if (cheapest == nullptr || !Tap(cheapest->button)) return;
        const bool upgraded = Tap(EquipItemScreen::inst->btn_upgrade);
        if (!Tap(EquipItemScreen::inst->closeButton) || !upgraded) return;
    }
}

void LookForAMatch() {
    if (!OpenPage(MenuPage::PVP) || !Tap(PVPscreenMenu::inst->object->Find("Play"), 8.f)) return;
    Wait([] { return Fight::now->pvpBattleStarted; }, 30.f);
}

void RunAll(bool upgrades) {
    ClaimPatrol();
    ClaimDailyMissions();
    ClaimLevelRewards();
    OpenBoxes();
    if (!OpenPage(MenuPage::INVENTORY)) return;
    if (upgrades) Merge();
    WearTheBest();
    if (upgrades) Upgrade();
}

}  // namespace Errands

std::string Pairing() {
    const auto points = [](float share) { return ToText(RoundToInt(share * 100.f)); };
    const PlayerController& robot = *PlayerController::inst;
    const Enemy& enemy = *EnemyController::inst->enemyCurr;
    return "strikes for " + points(robot.playerRobot->GetOneStrikeDamage()) + " with " + points(robot.healthMax) +
           " health, against " + enemy.enemyName + " with " + points(enemy.getHealthTotal());
}

class Journey {
public:
    explicit Journey(const Wishes& given) : wishes(given) {}

    void Live() {
        std::puts("day  minutes  level  planet  power  wins  losses  longest run of losses  coins  cores");
        for (int day = 0; day < wishes.days; day += wishes.every) {
            for (const int hour : kHoursOfSittings) Sit(day, hour);
        }
        std::printf("daily missions finished:");
        for (const DailyTask task : tasksFinished) std::printf(" %s", ToText(task).c_str());
        std::puts("");
    }

private:
    void Sit(int day, int hour) {
        Engine engine({.seed = static_cast<std::uint64_t>(wishes.seed * 10000 + day * 24 + hour), .disk = &disk});
        Calendar::Set(DateTime::From(2025, 1, 15, hour).PlusSeconds(day * 24. * 3600.));
        engine.Load("game");
        for (int fight = 0; fight < wishes.fightsInSitting; ++fight) Battle(engine, /*inLeague=*/fight == 1);
        seconds += Time::RealTime();
        for (const DailyMission* card : engine.Root()->GetAllInChildren<DailyMission>()) {
            if (card->currState == DailyMission::State::FINISH) tasksFinished.insert(card->task);
        }
        if (hour != std::end(kHoursOfSittings)[-1]) return;
        std::printf("%3d %8.0f %6d %7d %6d %5d %7d %22d %6d %6d\n", day + 1, static_cast<double>(seconds / 60.f),
                    *Prefs::level, Fight::now->unlockedPlanetIdTotal + 1,
                    EquipSlotsController::inst->CalculateTotalPWR(), wins, losses, std::exchange(mostLossesInRow, 0),
                    *Prefs::coins, *Prefs::cores);
        std::fflush(stdout);
    }

    void Battle(Engine& engine, bool inLeague) {
        const auto in = [](GameStateType state) { return [state] { return GameState::current == state; }; };
        const auto mapIsFree = [] { return PlanetsMenu::inst->CanClick() && !Lesson::InMenuTutorialActive(); };
        std::optional<ScriptedPlayer> player(std::in_place, wishes.skill, wins + losses + 1);
        Play([&] { return mapIsFree() || GameState::BattleIsOn(); });
        if (!GameState::BattleIsOn()) {
            player.reset();
            engine.StepSeconds(1.f);
            Errands::RunAll(wishes.upgrades);
            if (inLeague) Errands::LookForAMatch();
            player.emplace(wishes.skill, wins + losses + 1);
        }

        const int level = Prefs::level;
        Play(in(GameStateType::ACTIVE));
        const bool boss = Fight::now->isBossMission, match = Fight::now->pvpBattleStarted;
        const std::string pairing = wishes.tellsFights ? Pairing() : "";
        Play(in(GameStateType::CLEANUP));
        Play(in(GameStateType::PREPARE));
        if (match) return;
        const bool won = *Prefs::level > level;
        if (wishes.tellsFights) std::printf("     level %d %s: %s\n", level, won ? "won " : "lost", pairing.c_str());
        ++(won ? wins : losses);
        lossesInRow = won ? 0 : lossesInRow + 1;
        mostLossesInRow = Max(mostLossesInRow, lossesInRow);
        if (won && boss)
            std::printf("     a boss falls after %.0f minutes\n",
                        static_cast<double>((seconds + Time::RealTime()) / 60.f));
    }

    static void Play(const std::function<bool()>& until) {
        const bool arrived = Wait(until, kLongestBattle);
        const std::string where = " at level " + ToText(*Prefs::level) + " in " + ToText(*GameState::current);
        for (const std::string& error : Journal::Texts(Journal::Kind::ERROR)) throw std::runtime_error(error + where);
        if (!arrived) throw std::runtime_error("a dead end" + where);
        Journal::Clear();
    }

    Wishes wishes;
    MemoryDisk disk;
    std::set<DailyTask> tasksFinished;
    float seconds = 0.f;
    int wins = 0, losses = 0, lossesInRow = 0, mostLossesInRow = 0;
};

Wishes Parse(const std::vector<std::string_view>& arguments) {
    Wishes wishes;
    for (auto argument = arguments.begin(); argument != arguments.end(); ++argument) {
        const std::string_view name = *argument;
        if (name == "--no-upgrades" || name == "--tell") {
            name == "--tell" ? wishes.tellsFights = true : wishes.upgrades = false;
            continue;
        }
        const std::string_view value = ++argument != arguments.end() ? *argument : "";
        const std::map<std::string_view, int*> numbers{{"--days", &wishes.days},
                                                       {"--seed", &wishes.seed},
                                                       {"--fights", &wishes.fightsInSitting},
                                                       {"--every", &wishes.every}};
        int* number = numbers.contains(name) ? numbers.at(name) : nullptr;
        if (const auto skill = ParseEnum<ScriptedPlayer::Skill>(value); skill && name == "--skill")
            wishes.skill = *skill;
        else if (number != nullptr && ParseInt(value) > 0)
            *number = *ParseInt(value);
        else
            throw std::runtime_error(
                "journey [--days N] [--seed N] [--fights N] [--every DAYS] [--skill KIND] [--no-upgrades] [--tell]");
    }
    return wishes;
}

}  // namespace
}  // namespace kv

int main(int argc, char** argv) {
    try {
        kv::Journey(kv::Parse({argv + 1, argv + argc})).Live();
        return EXIT_SUCCESS;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "journey: %s\n", error.what());
        return EXIT_FAILURE;
    }
}
