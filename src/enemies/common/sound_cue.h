#pragma once

namespace kv {

class AudioClip;
class Component;

// One of an enemy's sounds, as it is to be played. Without a clip it is silent.
struct SoundCue {
    const AudioClip* clip = nullptr;
    float volume = 1.f;
    int source = 0;
    float pitch = 1.f;

    void Play() const;
    void PlayAfter(float seconds, Component& host) const;  // dropped if the host is hidden before
};

}  // namespace kv
