#include "game/states/gst_active.h"

namespace kv {

PerRun<GSt_active> GSt_active::inst;
void GSt_active::Apply() {}

}  // namespace kv
