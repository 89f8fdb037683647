#include "game/states/gst_cleanup.h"

namespace kv {

PerRun<GSt_cleanup> GSt_cleanup::inst;
void GSt_cleanup::Apply() {}

}  // namespace kv
