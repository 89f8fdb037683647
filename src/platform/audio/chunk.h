#pragma once

#include <array>

namespace kv {

// What two loudspeakers play in 3 ms: the mix is made of such pieces.
struct Chunk {
    static constexpr int kFrames = 128;
    using Side = std::array<float, kFrames>;

    Side left{}, right{};
};

}  // namespace kv
