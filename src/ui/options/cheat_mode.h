#pragma once

#include "platform/scene/component.h"

namespace kv {

// The developer's panel beside the options. Only a development run keeps it, and no button opens it.
class CheatMode final : public Component {
public:
    void Init() { Hide(); }
    void Show() { object->SetActive(true); }
    void Hide() { object->SetActive(false); }

    void Describe(auto& fields) {
        KV_OPERATION(AddCoins);
        KV_OPERATION(AddCores);
        KV_OPERATION(AddMedals);
        KV_OPERATION(AddSkipits);
        KV_OPERATION(SetMaxMissionsPerPack);
    }

private:
    void AddCoins(int amount);
    void AddCores(int amount);
    void AddMedals(int amount);
    void AddSkipits(int amount);
    void SetMaxMissionsPerPack(int count);
};

}  // namespace kv
