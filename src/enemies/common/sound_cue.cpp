#include "enemies/common/sound_cue.h"

#include "presentation/sound_player.h"

namespace kv {

void SoundCue::Play() const {
    if (clip != nullptr) SoundPlayer::inst->PlaySoundFX(clip, volume, source, pitch);
}

Cue Cue::Swing(float at, float volume) {
    return {.at = at, .action = [volume] { SoundPlayer::inst->PlaySwing(volume); }};
}

Cue Cue::Swing(float at, float volume, float pitch) {
    return {.at = at, .action = [volume, pitch] { SoundPlayer::inst->PlaySwing(volume, pitch); }};
}

Cue Cue::Whoosh(float at, float volume) {
    return {.at = at, .action = [volume] { SoundPlayer::inst->PlayWzhooh(volume); }};
}

Cue Cue::Fists(float at) {
    return {.at = at, .action = [] { SoundPlayer::inst->PlayFists(/*player=*/false); }};
}

void Cue::Play() const {
    sound.Play();
    Invoke(action);
}

}  // namespace kv
