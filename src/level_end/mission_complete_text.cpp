#include "level_end/mission_complete_text.h"

namespace kv {

KV_COMPONENT(MissionCompleteText);

void MissionCompleteText::OnCreate() {
    inst = this;
    VictoryBanner::OnCreate();
}

}  // namespace kv
