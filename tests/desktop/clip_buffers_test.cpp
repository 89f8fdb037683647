#include "platform/desktop/clip_buffers.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <gtest/gtest.h>

#include "platform/audio/audio_clip.h"
#include "platform/engine.h"

namespace kv {
namespace {

// A device that plays to nobody.
struct SilentDevice {
    SilentDevice() { alcMakeContextCurrent(context); }
    ~SilentDevice() {
        alcMakeContextCurrent(nullptr);
        alcDestroyContext(context);
        alcCloseDevice(device);
    }

    ALCdevice* device = alcLoopbackOpenDeviceSOFT(nullptr);
    const std::array<ALCint, 7> format{
        ALC_FORMAT_CHANNELS_SOFT, ALC_MONO_SOFT, ALC_FORMAT_TYPE_SOFT, ALC_SHORT_SOFT, ALC_FREQUENCY, 44100, 0};
    ALCcontext* context = alcCreateContext(device, format.data());
};

TEST(ClipBuffers, ForgetWhatWasNotHeardLatelyButNeverWhatStillSounds) {
    const Engine engine;
    const SilentDevice device;
    ClipBuffers buffers;
    const auto render = [&buffers](const AudioClip& clip) {
        unsigned buffer = 0;
        while ((buffer = buffers.Ask(clip.patch)) == 0) std::this_thread::yield();
        return buffer;
    };
    const auto bytesOf = [](unsigned buffer) {
        ALint bytes = 0;
        alGetBufferi(buffer, AL_SIZE, &bytes);
        return bytes;
    };
    const auto* gale = Named<const AudioClip*>("boss_gale");
    const unsigned sounding = render(*gale);
    const int bytes = bytesOf(sounding);
    ALuint source = 0;
    alGenSources(1, &source);
    alSourcei(source, AL_BUFFER, static_cast<ALint>(sounding));

    constexpr unsigned kOthers = 60;
    std::vector<const AudioClip*> others = AudioClip::Bank();
    std::erase_if(others, [gale](const AudioClip* clip) { return clip->patch == nullptr || clip == gale; });
    for (unsigned i = 0; i < kOthers; ++i) EXPECT_GT(bytesOf(render(*others[i])), 0);

    unsigned kept = 0;
    for (unsigned name = 1; name <= kOthers + 1; ++name) kept += alIsBuffer(name) == AL_TRUE ? 1 : 0;
    EXPECT_LT(kept, kOthers);
    EXPECT_EQ(render(*gale), sounding);
    EXPECT_EQ(bytesOf(sounding), bytes);
    alDeleteSources(1, &source);
}

}  // namespace
}  // namespace kv
