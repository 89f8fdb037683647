#include "enemies/roster_one/hands.h"

#include "enemies/modules/enemy_module.h"

namespace kv {

void Hands::Watch(EnemyModule& left, EnemyModule& right) {
    left.SetOnTossed([this] { OnLeftHandTossed(); });
    right.SetOnTossed([this] { OnRightHandTossed(); });
    left.onReloadComplete = [this] { OnLeftHandRestored(); };
    right.onReloadComplete = [this] { OnRightHandRestored(); };
}

}  // namespace kv
