#include "platform/scene/scheduler.h"

#include <vector>

namespace kv {
namespace {

struct Entry {
    Stepper* stepper;        // none: a gap, closed when the next frame begins
    std::uint32_t lastPass;  // the pass in which it last stepped
    Stepper::Next waitsFor;
};

struct Order {
    std::vector<Entry> entries;
    // Rises when a frame begins and when its end begins, so that nobody steps twice for one moment.
    std::uint32_t pass = 0;
    bool hasGaps = false;
    bool anyWaitsForEndOfFrame = false;
};

// Never freed: a static tween may leave the order while the program shuts down.
Order& order = *new Order{[] {
    std::vector<Entry> entries;
    entries.reserve(1024);
    return entries;
}()};

}  // namespace

Stepper::~Stepper() {
    if (!IsLaunched()) return;
    order.entries[place].stepper = nullptr;
    order.hasGaps = true;
}

void Stepper::Launch() {
    place = static_cast<std::uint32_t>(order.entries.size());
    order.entries.push_back({this, order.pass, Next::FRAME});
    Scheduler::StepAt(place);
}

inline void Scheduler::StepAt(std::uint32_t place) {
    const Stepper::Next next = order.entries[place].stepper->Step();
    Entry& entry = order.entries[place];  // the step may have grown the list, or destroyed the stepper
    entry.lastPass = order.pass;
    entry.waitsFor = next;
    if (next == Stepper::Next::FRAME) [[likely]]
        return;
    if (next == Stepper::Next::END_OF_FRAME) {
        order.anyWaitsForEndOfFrame = true;
    } else if (entry.stepper != nullptr) {
        entry.stepper->place = Stepper::kNowhere;
        entry.stepper = nullptr;
        order.hasGaps = true;
    }
}

void Scheduler::BeginFrame() {
    ++order.pass;
    if (order.hasGaps) CloseGaps();
}

void Scheduler::StepAllWaitingFor(Stepper::Next moment) {
    if (moment == Stepper::Next::END_OF_FRAME) {
        if (!order.anyWaitsForEndOfFrame) return;
        order.anyWaitsForEndOfFrame = false;
        ++order.pass;
    }
    const auto count = static_cast<std::uint32_t>(order.entries.size());
    for (std::uint32_t place = 0; place < count; ++place) {
        const Entry& entry = order.entries[place];
        if (entry.stepper != nullptr && entry.waitsFor == moment && entry.lastPass != order.pass) StepAt(place);
    }
}

void Scheduler::CloseGaps() {
    std::uint32_t kept = 0;
    for (const Entry entry : order.entries) {
        if (entry.stepper == nullptr) continue;
        entry.stepper->place = kept;
        order.entries[kept++] = entry;
    }
    order.entries.resize(kept);
    order.hasGaps = false;
}

void Scheduler::Clear() {
    for (const Entry& entry : order.entries) {
        if (entry.stepper != nullptr) entry.stepper->place = Stepper::kNowhere;
    }
    order.entries.clear();
}

}  // namespace kv
