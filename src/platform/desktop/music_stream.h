#pragma once

#include <atomic>
#include <memory>
#include <thread>

namespace kv {

struct Score;

// Feeds a piece of music to one source of the device, from a thread of its own, so that a long
// frame of the game never makes it stutter. The source is the stream's for as long as it lives.
class MusicStream {
public:
    MusicStream(std::shared_ptr<const Score> score, unsigned source);

    std::atomic<bool> paused = false;

private:
    void Feed(const std::stop_token& stop, std::shared_ptr<const Score> score, unsigned source) const;

    std::jthread feeder;
};

}  // namespace kv
