#pragma once

#include <span>

#include "platform/audio/clip_buffers.h"
#include "platform/audio/limiter.h"
#include "platform/audio/playback.h"
#include "platform/base/random.h"

namespace kv {

// Makes the audio sources heard by whoever has use for the samples. One thread may call Mix, all else is the game's.
class Speaker {
public:
    static inline Speaker* current = nullptr;  // none in a run without sound

    Speaker();
    Speaker(const Speaker&) = delete;
    ~Speaker();

    void Update();  // once a frame
    // The next samples, interleaved. It neither waits nor allocates, so that a sound card can rely on it.
    void Mix(std::span<float> leftAndRight);

    // For whoever measures, in place of Mix: the next 3 ms before the limiter, music apart. Who mixes faster than time
    // passes must wait until they are rendered.
    void AddTo(Chunk& effects, Chunk& music);
    bool IsRendered() const;
    std::function<void(const Playback&)> onBegin;  // told of each sound, if set

    // For the sources. It reads volume, pitch and pause from one for as long as something of it sounds.
    void PlayOwnClip(AudioSource& source);  // in place of the one that still plays
    void PlayOneShot(AudioSource& source, const AudioClip& clip, float volumeFactor);
    void Stop(const AudioSource& source);

    void Suspend(bool away);  // everything, where it is

private:
    void Play(AudioSource& source, const AudioClip& clip, float volumeFactor, bool asOwnClip);
    float Vary(const AudioClip& clip);

    ClipBuffers buffers;
    std::array<Playback, 48> playbacks;
    bool suspended = false;
    RandomSource chance;
    float lastTurn = 0.f;  // 0 to 1, of what a clip may vary

    Limiter limiter;
    Chunk chunk;
    std::size_t passed = Chunk::kFrames;  // of the chunk
};

}  // namespace kv
