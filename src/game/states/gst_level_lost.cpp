#include "game/states/gst_level_lost.h"

namespace kv {

PerRun<GSt_levelLost> GSt_levelLost::inst;
PerRun<GSt_levelLost::GSt_revive> GSt_levelLost::GSt_revive::inst;
void GSt_levelLost::Apply() {}
void GSt_levelLost::OnButtonRetryPressed() {}
void GSt_levelLost::GSt_revive::Apply() {}

}  // namespace kv
