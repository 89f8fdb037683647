#pragma once

#include <span>

#include "platform/audio/clip_buffers.h"
#include "platform/audio/limiter.h"
#include "platform/audio/playback.h"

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

    // For the sources. It reads volume, pitch and pause from one for as long as something of it sounds.
    void PlayOwnClip(AudioSource& source);  // in place of the one that still plays
    void PlayOneShot(AudioSource& source, const AudioClip& clip, float volumeFactor);
    void Stop(const AudioSource& source);

    void Suspend(bool away);  // everything, where it is

private:
    void Play(AudioSource& source, const AudioClip& clip, float volumeFactor, bool asOwnClip);

    ClipBuffers buffers;
    std::array<Playback, 48> playbacks;
    bool suspended = false;

    Limiter limiter;
    Chunk chunk;
    std::size_t passed = Chunk::kFrames;  // of the chunk
};

}  // namespace kv
