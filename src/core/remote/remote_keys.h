#pragma once

#include "platform/base/json.h"

namespace kv {

// The game's own remote values as they stand, by key; a record with all its members.
Json RemoteValuesInForce();

}  // namespace kv
