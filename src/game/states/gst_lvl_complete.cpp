#include "game/states/gst_lvl_complete.h"

namespace kv {

PerRun<GSt_lvlComplete> GSt_lvlComplete::inst;
void GSt_lvlComplete::Apply() {}
void GSt_lvlComplete::OnButtonNextPressed(int, int) {}

}  // namespace kv
