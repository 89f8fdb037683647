#pragma once

#include <span>

#include "platform/audio/audio_output.h"
#include "platform/audio/clip_buffers.h"
#include "platform/audio/limiter.h"
#include "platform/audio/playback.h"

namespace kv {

// Makes the audio sources heard by whoever has use for the samples. One thread may call Mix, all else is the game's.
class Speaker final : public AudioOutput {
public:
    Speaker();
    ~Speaker();

    void Update();  // once a frame
    // The next samples, interleaved. It neither waits nor allocates, so that a sound card can rely on it.
    void Mix(std::span<float> leftAndRight);

    void PlayOwnClip(AudioSource& source) override;
    void PlayOneShot(AudioSource& source, const AudioClip& clip, float volumeFactor) override;
    void Stop(const AudioSource& source) override;
    void Suspend(bool away) override;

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
