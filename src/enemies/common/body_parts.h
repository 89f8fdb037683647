#pragma once

#include <initializer_list>

#include "enemies/enemy_types.h"

namespace kv {

class Enemy;

// What an enemy does with all its breakable parts, in its Init, Prepare and Disable.
namespace BodyParts {

inline constexpr int kNone = -1;

struct Loss {
    int part;  // its place in `bodyParts`
    Action onTossed;
};
void Init(Enemy& enemy, std::initializer_list<Loss> losses = {});

// Makes them whole, and in a core-boosted fight puts the cores into one. `absent` stays hidden.
void Prepare(Enemy& enemy, const FightSetup& setup, int absent = kNone);
// From a random place on, the first part that may hold the cores; kNone if there is none.
int PickCorePart(const Enemy& enemy, int absent = kNone);

void Disable(Enemy& enemy);  // and the stars over a beaten enemy go with them

}  // namespace BodyParts
}  // namespace kv
