#include "arena_stage.h"

namespace kv {

KV_COMPONENT(StillPivot);

}  // namespace kv
