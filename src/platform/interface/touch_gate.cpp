#include "platform/interface/touch_gate.h"

#include "platform/interface/button.h"

namespace kv {

bool TouchGate::AllAdmit(const Button& button) {
    for (const Object* above = button.object; above != nullptr; above = above->Parent()) {
        const TouchGate* gate = above->Get<TouchGate>();
        if (gate != nullptr && !gate->Admits(button)) return false;
    }
    return true;
}

bool TouchGate::AdmitOnePressPerFrame(const Button& button) {
    TouchGate* gate = button.object->GetInParents<TouchGate>();
    return gate == nullptr || std::exchange(gate->frameOfLastPress, Time::FrameCount()) != Time::FrameCount();
}

}  // namespace kv
