#pragma once

#include <atomic>
#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "platform/audio/chunk.h"
#include "platform/audio/music_stream.h"

namespace kv {

// One of the sounds that are heard at once. Two threads share it, and neither ever waits for the other: while it is
// free it belongs to the game's, and from Play on to the one that mixes, until that has come to the end of the sound.
class Channel {
public:
    using Samples = std::shared_ptr<const std::vector<std::int16_t>>;

    // The game's thread. Only a free channel may be told to play or to forget.
    bool IsFree() const { return !sounding; }
    void Play(Samples mono, bool looping);
    void Play(std::unique_ptr<MusicStream> piece);
    void Forget();  // what it has played

    // Orders to what sounds. A new gain, a pause and a stop are glided to.
    std::atomic<float> gain = 1.f, pitch = 1.f;
    std::atomic<bool> paused = false, stopped = false;

    // The mix's thread. It allocates nothing.
    void AddTo(Chunk& mix);
    bool PlaysMusic() const { return sounding && music; }
    bool IsRendered() const;  // so far that the next chunk is whole

private:
    void Begin(float firstLevel);
    void GlideTo(float wanted);
    void AddSound(Chunk& mix, float levelBefore);
    void Read(std::uint64_t frame, std::size_t side, std::span<float> to) const;

    std::atomic<bool> sounding = false;

    Samples clip;
    std::unique_ptr<MusicStream> music;
    bool loops = false;
    std::uint64_t position = 0;
    float level = 0.f, goal = 0.f, stride = 0.f;
};

}  // namespace kv
