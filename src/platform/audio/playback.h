#pragma once

#include "platform/audio/audio_source.h"
#include "platform/audio/channel.h"

namespace kv {

class ClipBuffers;

// A clip that a source plays, from the moment it is asked for; or nothing, until there is another.
class Playback {
public:
    void Begin(AudioSource& from, const AudioClip& played, float volumeFactor, bool asOwnClip);
    void End();  // fades out
    void Update(ClipBuffers& buffers, bool suspended);
    void AddTo(Chunk& mix) { channel.AddTo(mix); }  // on another thread

    bool BelongsTo(const AudioSource& source) const { return owner == &source; }
    bool PlaysOwnClip() const { return ownClip; }
    // The lowest gives way when all are taken: free ones, then those that fade, then one-shots from the oldest on.
    std::pair<int, float> Worth() const;

private:
    float Age() const { return Time::RealTime() - since; }
    bool Loops() const { return ownClip && owner->loop; }
    bool HasEnded() const;
    void TryToStart(ClipBuffers& buffers);

    Channel channel;  // may still fade out something earlier
    bool started = false;

    Ref<AudioSource> owner;
    const AudioClip* clip = nullptr;
    float factor = 1.f;
    bool ownClip = false;
    float since = 0.f;
};

}  // namespace kv
