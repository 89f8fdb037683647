#include "combat/weapons/weapon_pool.h"

namespace kv {

KV_COMPONENT(WeaponPool);

}  // namespace kv
