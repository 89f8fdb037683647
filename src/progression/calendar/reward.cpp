#include "progression/calendar/reward.h"

#include <algorithm>

#include "core/player_prefs_controller.h"
#include "core/saturating.h"
#include "equipment/up_cards_controller.h"
#include "inventory/loot_boxes/lboxes_controller.h"
#include "platform/base/number_text.h"
#include "presentation/rewards/earned_currency_effects.h"
#include "presentation/rewards/earned_skipits_effect.h"
#include "presentation/rewards/flying_lootboxes.h"

namespace kv {
namespace {

using Record = PlayerPrefsController;

void GiveCards(UpCardType type, int quantity) {
    if (UpCardsController::inst != nullptr) return UpCardsController::inst->AddUpCards(type, quantity, kSaveNow);
    Record::SetUpgradeCardsOfEquipType(type, SaturatingAdd(Record::GetUpgradeCardsOfEquipType(type), quantity),
                                       kSaveNow);
}

void GiveCores(int quantity) {
    const int before = Record::cores;
    Record::AddCores(quantity, /*updateTxt=*/false, /*checkNotifs=*/true);
    EarnedCoresEffect::inst->Play({}, before, quantity, /*playText=*/false);
}

void GiveSkipits(int quantity) {
    const int before = Record::skipits;
    Record::AddSkipits(quantity, /*updateTxt=*/false);
    EarnedSkipitsEffect::inst->Play(before, quantity, {});
}

void GiveCoins(int quantity) {
    const int before = Record::coins;
    Record::AddCoins(quantity, /*updateTxt=*/false, /*checkNotifs=*/true);
    EarnedCoinsEffect::inst->Play({}, before, quantity, /*playText=*/false);
}

}  // namespace

const Reward* RewardList::Item(int id) const {
    const auto found = std::ranges::find(rewards, id, &Reward::id);
    return found != rewards.end() ? &*found : nullptr;
}

void RewardList::RequireIds(int first, int count, Reader& reader) const {
    for (int id = first; id < first + count; ++id)
        reader.Require(Item(id) != nullptr, "no reward has id " + ToText(id));
}

void RewardController::GetReward(const Reward& reward, const Object* source, const Action& hideDown,
                                 const Action& showUp, const Action& option) {
    switch (reward.typeReward) {
        case TypeReward::UpgradeCard: return GiveCards(reward.upCardType, reward.quantity);
        case TypeReward::Core: return GiveCores(reward.quantity);
        case TypeReward::Skipit: return GiveSkipits(reward.quantity);
        case TypeReward::Coin: return GiveCoins(reward.quantity);
        case TypeReward::LootBox: break;
    }
    LBoxesController::inst->AddBoxesFromOutside(reward.lootBoxType, reward.quantity, /*sfx=*/true, kSaveNow);
    if (reward.lootBoxType != LootBoxType::SIMPLE) {
        return FlyingLootboxes3DController::inst->EngageLootboxesDirect({}, source->Position(),
                                                                        {{reward.lootBoxType, reward.quantity}});
    }
    Invoke(option);
    if (LBoxesController::inst->OpenGreenLootBoxes(showUp)) Invoke(hideDown);
}

}  // namespace kv
