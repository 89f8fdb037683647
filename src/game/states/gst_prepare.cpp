#include "game/states/gst_prepare.h"

namespace kv {

PerRun<GSt_init> GSt_init::inst;
PerRun<GSt_prepare> GSt_prepare::inst;
void GSt_init::Apply() {}
void GSt_prepare::Apply() {}
void GSt_prepare::ShowMainMenu() {}
void GSt_prepare::OnPlayButtonPressed() {}
void GSt_prepare::ProceedToBattle() {}

}  // namespace kv
