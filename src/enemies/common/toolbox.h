#pragma once

// All that the source file of an enemy type needs: the contract, and every class that the scene fields
// of Enemy point at. Not for headers.
#include "enemies/common/enemy_contract.h"
#include "enemies/enemy_projectile.h"
#include "enemies/minions/enemy_minion.h"
#include "enemies/modules/enemy_weapon.h"
#include "platform/animation/animator.h"
#include "platform/graphics/particle_system.h"
#include "presentation/shaker.h"
#include "presentation/sound_player.h"
