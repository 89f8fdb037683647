#pragma once

namespace kv {

class AudioClip;
class AudioSource;

// The loudspeaker, as the sources see it; a headless run has none. It reads volume, pitch and
// pause from a source for as long as something of it sounds.
class AudioOutput {
public:
    static inline AudioOutput* current = nullptr;

    virtual void PlayOwnClip(AudioSource& source) = 0;  // in place of the one that still plays
    virtual void PlayOneShot(AudioSource& source, const AudioClip& clip, float volumeFactor) = 0;
    virtual void Stop(const AudioSource& source) = 0;
    virtual void Suspend(bool suspended) = 0;  // everything, where it is

protected:
    ~AudioOutput() = default;
};

}  // namespace kv
