#include "enemies/common/body_parts.h"

#include <algorithm>

#include "enemies/enemy.h"
#include "enemies/modules/enemy_module.h"
#include "presentation/effects/orbiting_effects.h"

namespace kv::BodyParts {

void Init(Enemy& enemy, std::initializer_list<Loss> losses) {
    for (int place = 0; EnemyModule * part : enemy.bodyParts) {
        const Loss* loss = std::ranges::find(losses, place++, &Loss::part);
        part->Init(enemy.getHealthTotal(), loss != losses.end() ? loss->onTossed : Action{});
    }
}

void Prepare(Enemy& enemy, const FightSetup& setup, int absent) {
    const int corePart = setup.isCoreBoosted ? PickCorePart(enemy, absent) : kNone;
    for (int place = 0; EnemyModule * part : enemy.bodyParts) {
        if (place != absent)
            part->Prepare(enemy.getHealthTotal(), setup.isWeaken == WeakenKind::DAMAGED, place == corePart);
        ++place;
    }
}

int PickCorePart(const Enemy& enemy, int absent) {
    const int count = static_cast<int>(enemy.bodyParts.size());
    const int start = Random::Range(0, count);
    for (int step = 0; step < count; ++step) {
        const int place = (start + step) % count;
        if (place != absent && enemy.bodyParts[static_cast<std::size_t>(place)]->goodForCoreBoosting) return place;
    }
    return kNone;
}

void Disable(Enemy& enemy) {
    for (EnemyModule* part : enemy.bodyParts) part->Disable();
    if (enemy.knockedOut) KnockedOutEffect::inst->Stop();
}

}  // namespace kv::BodyParts
