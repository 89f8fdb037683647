#include "platform/desktop/sound_device.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <SDL.h>

#include <algorithm>
#include <optional>
#include <span>

#include "platform/audio/audio_mixer.h"
#include "platform/audio/audio_output.h"
#include "platform/audio/audio_source.h"
#include "platform/audio/signal_path.h"
#include "platform/base/journal.h"
#include "platform/desktop/clip_buffers.h"
#include "platform/desktop/music_stream.h"
#include "platform/engine.h"

namespace kv {
namespace {

constexpr std::size_t kVoices = 48;
constexpr float kMostGain = 8.f;
// The game listens at half volume, which the device's limiter lets us make up for.
constexpr float kMakeUpGain = 1.6f;
// The device plays a mono sound through both speakers at half its level.
constexpr float kMonoGain = 1.6f;
constexpr float kHighestPeak = 0.89f;  // 1 dB below full scale
constexpr float kLatestStart = 0.25f;  // a one-shot that is not rendered by then has missed its moment
constexpr float kFadeOut = 0.05f;

}  // namespace

// The mixer, and the speakers that it feeds. Its limiter holds peaks at full scale and cannot be told
// otherwise, so the mix passes through here to be turned down.
class SoundDevice::Connection {
public:
    Connection() : device(alcLoopbackOpenDeviceSOFT(nullptr)) {
        if (device == nullptr) return;
        // clang-format off
        const ALCint wishes[]{ALC_FREQUENCY, kSampleRate,
                              ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT,
                              ALC_FORMAT_TYPE_SOFT, ALC_FLOAT_SOFT,
                              ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE,
                              ALC_MONO_SOURCES, kVoices,
                              ALC_STEREO_SOURCES, 0,
                              ALC_MAX_AUXILIARY_SENDS, 0,
                              ALC_HRTF_SOFT, ALC_FALSE, 0};
        // clang-format on
        context = alcCreateContext(device, wishes);
        if (context == nullptr) return;
        alcMakeContextCurrent(context);
        OpenSpeakers();
    }
    Connection(const Connection&) = delete;
    ~Connection() {
        if (IsOpen()) SDL_CloseAudioDevice(speakers);
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
        alcMakeContextCurrent(nullptr);
        if (context != nullptr) alcDestroyContext(context);
        if (device != nullptr) alcCloseDevice(device);
    }

    bool IsOpen() const { return speakers != 0; }
    void Suspend(bool suspended) { SDL_PauseAudioDevice(speakers, suspended ? 1 : 0); }

private:
    static constexpr int kChannels = 2, kFramesAtOnce = 1024;

    void OpenSpeakers() {
        if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return;
        SDL_AudioSpec format{};
        format.freq = kSampleRate;
        format.format = AUDIO_F32SYS;
        format.channels = kChannels;
        format.samples = kFramesAtOnce;
        format.callback = Mix;
        format.userdata = device;
        speakers = SDL_OpenAudioDevice(nullptr, /*iscapture=*/0, &format, nullptr, /*allowed_changes=*/0);
        if (IsOpen()) Suspend(/*suspended=*/false);
    }

    // On the speakers' thread.
    static void Mix(void* mixer, Uint8* bytes, int count) {
        const std::span samples(reinterpret_cast<float*>(bytes), static_cast<std::size_t>(count) / sizeof(float));
        alcRenderSamplesSOFT(static_cast<ALCdevice*>(mixer), bytes, static_cast<ALCsizei>(samples.size()) / kChannels);
        for (float& sample : samples) sample = Clamp(sample, -1.f, 1.f) * kHighestPeak;
    }

    ALCdevice* device;
    ALCcontext* context = nullptr;
    SDL_AudioDeviceID speakers = 0;
};

namespace {

// One source of the device, and the clip that sounds on it.
class Voice {
public:
    Voice() {
        alGenSources(1, &handle);
        alSourcef(handle, AL_MAX_GAIN, kMostGain);
    }
    Voice(const Voice&) = delete;
    ~Voice() {
        Release();
        alDeleteSources(1, &handle);
    }

    void Begin(AudioSource& from, const AudioClip& played, float volumeFactor, bool asOwnClip) {
        Release();
        owner = &from;
        clip = &played;
        factor = volumeFactor;
        ownClip = asOwnClip;
        since = Time::RealTime();
        phase = Phase::WAITING;
    }

    // The device glides to a new gain, whereas a plain stop would click.
    void FadeOut() {
        if (phase == Phase::FREE || phase == Phase::FADING) return;
        alSourcef(handle, AL_GAIN, 0.f);
        since = Time::RealTime();
        phase = Phase::FADING;
    }

    void Update(ClipBuffers& buffers) {
        if (owner == nullptr) FadeOut();
        if (phase == Phase::FADING && Age() > kFadeOut) Release();
        if (phase == Phase::FREE || phase == Phase::FADING) return;

        alSourcef(handle, AL_GAIN,
                  factor * owner->volume * AudioMixer::GainOf(*clip) * kMakeUpGain * (clip->patch ? kMonoGain : 1.f));
        alSourcef(handle, AL_PITCH, owner->pitch);
        if (phase == Phase::WAITING)
            TryToStart(buffers);
        else if (music)
            FollowAsMusic();
        else
            FollowAsEffect();
    }

    bool BelongsTo(const AudioSource& source) const { return owner == &source; }
    bool PlaysOwnClip() const { return ownClip; }
    // The lowest gives way when all are taken: free ones, then one-shots from the oldest on.
    std::pair<int, float> Worth() const {
        return {phase == Phase::FREE ? 0 : (ownClip && phase != Phase::FADING ? 2 : 1), since};
    }

private:
    enum class Phase { FREE, WAITING, SOUNDING, FADING };

    float Age() const { return Time::RealTime() - since; }
    bool Loops() const { return ownClip && owner->loop; }

    void TryToStart(ClipBuffers& buffers) {
        alSourcei(handle, AL_LOOPING, clip->patch && Loops());
        if (clip->score) {
            music.emplace(clip->score, handle);
        } else if (const ALuint buffer = buffers.Ask(clip->patch)) {
            alSourcei(handle, AL_BUFFER, static_cast<ALint>(buffer));
            alSourcePlay(handle);
        } else {
            if (!Loops() && Age() > kLatestStart) Release();
            return;
        }
        phase = Phase::SOUNDING;
    }

    void FollowAsMusic() {
        music->paused = owner->IsPaused();
        if (!Loops() && Age() > clip->Length()) FadeOut();
    }

    void FollowAsEffect() {
        ALint state = 0;
        alGetSourcei(handle, AL_SOURCE_STATE, &state);
        if (state == AL_STOPPED)
            Release();
        else if (state == AL_PLAYING && owner->IsPaused())
            alSourcePause(handle);
        else if (state == AL_PAUSED && !owner->IsPaused())
            alSourcePlay(handle);
    }

    void Release() {
        music.reset();
        alSourceRewind(handle);
        alSourcei(handle, AL_BUFFER, 0);
        owner = nullptr;
        phase = Phase::FREE;
    }

    ALuint handle = 0;
    Phase phase = Phase::FREE;
    Ref<AudioSource> owner;
    const AudioClip* clip = nullptr;
    float factor = 1.f;
    bool ownClip = false;
    float since = 0.f;
    std::optional<MusicStream> music;
};

}  // namespace

class SoundDevice::Speaker final : public AudioOutput {
public:
    explicit Speaker(std::unique_ptr<Connection> open) : connection(std::move(open)) {
        // What began while the scene was loading.
        Engine::Current().Root()->ForEachInChildren<AudioSource>([this](AudioSource& source) {
            if (source.IsPlaying()) PlayOwnClip(source);
        });
        current = this;
    }
    ~Speaker() { current = nullptr; }

    void Update() {
        for (Voice& voice : voices) voice.Update(buffers);
    }

    void PlayOwnClip(AudioSource& source) override {
        for (Voice& voice : voices) {
            if (voice.BelongsTo(source) && voice.PlaysOwnClip()) voice.FadeOut();
        }
        Play(source, *source.clip, 1.f, /*asOwnClip=*/true);
    }

    void PlayOneShot(AudioSource& source, const AudioClip& clip, float volumeFactor) override {
        Play(source, clip, volumeFactor, /*asOwnClip=*/false);
    }

    void Stop(const AudioSource& source) override {
        for (Voice& voice : voices) {
            if (voice.BelongsTo(source)) voice.FadeOut();
        }
    }

    void Suspend(bool suspended) override { connection->Suspend(suspended); }

private:
    // What is rendered while the frame is drawn sounds at its end, as what was there already does.
    void Play(AudioSource& source, const AudioClip& clip, float volumeFactor, bool asOwnClip) {
        if (clip.patch) buffers.Ask(clip.patch);
        TakeVoice().Begin(source, clip, volumeFactor, asOwnClip);
    }

    Voice& TakeVoice() { return *std::ranges::min_element(voices, {}, &Voice::Worth); }

    // In this order, so that each goes before what it stands on.
    std::unique_ptr<Connection> connection;
    ClipBuffers buffers;
    std::array<Voice, kVoices> voices;
};

SoundDevice::SoundDevice() : opening(std::async(std::launch::async, std::make_unique<Connection>)) {}

SoundDevice::~SoundDevice() = default;

void SoundDevice::Update() {
    if (opening.valid()) {
        if (auto connection = opening.get(); connection->IsOpen())
            speaker = std::make_unique<Speaker>(std::move(connection));
        else
            Log::Info("No sound device: the game stays silent.");
    }
    if (speaker) speaker->Update();
}

}  // namespace kv
