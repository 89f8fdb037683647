#include "platform/audio/speaker.h"

#include <algorithm>

#include "platform/engine.h"

namespace kv {

Speaker::Speaker() {
    // What began while the scene was loading.
    Engine::Current().Root()->ForEachInChildren<AudioSource>([this](AudioSource& source) {
        if (source.IsPlaying()) PlayOwnClip(source);
    });
    current = this;
}

Speaker::~Speaker() { current = nullptr; }

void Speaker::Update() {
    for (Playback& playback : playbacks) playback.Update(buffers, suspended);
}

void Speaker::Mix(std::span<float> leftAndRight) {
    for (std::size_t i = 0; i < leftAndRight.size(); i += 2) {
        if (passed == Chunk::kFrames) {
            chunk = {};
            for (Playback& playback : playbacks) playback.AddTo(chunk);
            limiter.Pass(chunk);
            passed = 0;
        }
        leftAndRight[i] = chunk.left[passed];
        leftAndRight[i + 1] = chunk.right[passed++];
    }
}

void Speaker::PlayOwnClip(AudioSource& source) {
    for (Playback& playback : playbacks) {
        if (playback.BelongsTo(source) && playback.PlaysOwnClip()) playback.End();
    }
    Play(source, *source.clip, 1.f, /*asOwnClip=*/true);
}

void Speaker::PlayOneShot(AudioSource& source, const AudioClip& clip, float volumeFactor) {
    Play(source, clip, volumeFactor, /*asOwnClip=*/false);
}

void Speaker::Stop(const AudioSource& source) {
    for (Playback& playback : playbacks) {
        if (playback.BelongsTo(source)) playback.End();
    }
}

void Speaker::Suspend(bool away) {
    if (std::exchange(suspended, away) != away) Update();
}

// What is rendered while the frame is drawn sounds at its end, as what was there already does.
void Speaker::Play(AudioSource& source, const AudioClip& clip, float volumeFactor, bool asOwnClip) {
    if (clip.patch) buffers.Ask(clip.patch);
    std::ranges::min_element(playbacks, {}, &Playback::Worth)->Begin(source, clip, volumeFactor, asOwnClip);
}

}  // namespace kv
