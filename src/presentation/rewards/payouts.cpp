#include "presentation/rewards/payouts.h"

#include "core/record/prefs_core.h"
#include "presentation/rewards/earned_currency_effects.h"
#include "presentation/rewards/earned_skipits_effect.h"

namespace kv::Payout {

void Coins(int amount, Action onLanded) {
    const int before = PrefsCore::coins;
    PrefsCore::AddCoins(amount, /*updateTxt=*/false, /*checkNotifs=*/true);
    EarnedCoinsEffect::inst->Play(std::move(onLanded), before, amount, /*playText=*/false);
}

void Cores(int amount, Action onLanded) {
    const int before = PrefsCore::cores;
    PrefsCore::AddCores(amount, /*updateTxt=*/false);
    EarnedCoresEffect::inst->Play(std::move(onLanded), before, amount, /*playText=*/false);
}

void Skipits(int amount, Action onLanded) {
    const int before = PrefsCore::skipits;
    PrefsCore::AddSkipits(amount, /*updateTxt=*/false);
    EarnedSkipitsEffect::inst->Play(before, amount, std::move(onLanded));
}

}  // namespace kv::Payout
