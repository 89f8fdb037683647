#include "presentation/rewards/payouts.h"

#include "core/player_prefs_controller.h"
#include "presentation/rewards/earned_currency_effects.h"
#include "presentation/rewards/earned_skipits_effect.h"

namespace kv::Payout {

void Coins(int amount, Action onLanded) {
    const int before = Record::coins;
    Record::AddCoins(amount, /*updateTxt=*/false, /*checkNotifs=*/true);
    EarnedCoinsEffect::inst->Play(std::move(onLanded), before, amount, /*playText=*/false);
}

void Cores(int amount, Action onLanded) {
    const int before = Record::cores;
    Record::AddCores(amount, /*updateTxt=*/false);
    EarnedCoresEffect::inst->Play(std::move(onLanded), before, amount, /*playText=*/false);
}

void Skipits(int amount, Action onLanded) {
    const int before = Record::skipits;
    Record::AddSkipits(amount, /*updateTxt=*/false);
    EarnedSkipitsEffect::inst->Play(before, amount, std::move(onLanded));
}

}  // namespace kv::Payout
