#pragma once

#include <vector>

#include "platform/base/signal.h"

namespace kv {

// One outcome of a weighted draw.
struct LootChance {
    float chancePercent = 0.f;  // its weight
    Action onChanceOk;          // may be none
};

// Draws one of several outcomes, each as often as its weight says, and runs its action.
class LootChancesController {
public:
    LootChancesController() = default;
    explicit LootChancesController(std::vector<LootChance> outcomes);

    void Seed(bool recalcChancesSum);  // one draw; whoever has changed `chances` has the sum worked out anew

    std::vector<LootChance> chances;
    float totalChancesSum = 0.f;

private:
    void SumUp();
    const LootChance& Draw() const;
};

}  // namespace kv
