#pragma once

#include "platform/base/random.h"
#include "platform/scene/sequence.h"

namespace kv {

// Taps, holds and drags at random, on buttons and beside them, and now and then leaves the window
// in the middle of it. It goes on from its construction until it is destroyed.
class RestlessFinger {
public:
    explicit RestlessFinger(std::uint64_t seed);
    RestlessFinger(const RestlessFinger&) = delete;
    ~RestlessFinger();

private:
    Sequence Fidget();
    void DrawServicesDay();
    Sequence Gesture();

    RandomSource chance;
    SequenceHandle fidgeting;
};

}  // namespace kv
