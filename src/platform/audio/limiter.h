#pragma once

#include "platform/audio/chunk.h"

namespace kv {

// Turns down what is too loud. It passes each chunk on when it has heard the next, and so is turned down in time.
class Limiter {
public:
    static constexpr float kHighestPeak = 0.89f;  // 1 dB below full scale

    void Pass(Chunk& chunk);  // takes the next one, and gives the one before in return

private:
    Chunk ahead;
    // Of the latest chunks: as many as a low note takes to swing, for the gain would follow the wave otherwise.
    std::array<float, 8> peaks{};
    std::size_t latest = 0;
    float gain = 1.f;
};

}  // namespace kv
