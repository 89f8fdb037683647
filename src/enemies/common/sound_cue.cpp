#include "enemies/common/sound_cue.h"

#include "presentation/sound_player.h"

namespace kv {
namespace {

Sequence PlayLater(float seconds, SoundCue cue) {
    co_await Seconds(seconds);
    cue.Play();
}

}  // namespace

void SoundCue::Play() const {
    if (clip != nullptr) SoundPlayer::inst->PlaySoundFX(clip, volume, source, pitch);
}

void SoundCue::PlayAfter(float seconds, Component& host) const { host.StartSequence(PlayLater(seconds, *this)); }

}  // namespace kv
