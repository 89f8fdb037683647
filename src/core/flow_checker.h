#pragma once

namespace kv {

// Whether a screen is shown, hidden, opening or closing.
struct FlowChecker {
    enum class FlowState { OFF = 0, ON = 1, FLOW_TO_ON = 2, FLOW_TO_OFF = 3 };
    using enum FlowState;

    FlowState currState = OFF;
};

}  // namespace kv
