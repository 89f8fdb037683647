#include "platform/desktop/sound_device.h"

#include <SDL.h>

#include "platform/audio/signal_path.h"
#include "platform/audio/speaker.h"
#include "platform/base/journal.h"

namespace kv {

class SoundDevice::Connection {
public:
    Connection() {
        if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return;
        SDL_AudioSpec format{};
        format.freq = kSampleRate;
        format.format = AUDIO_F32SYS;
        format.channels = 2;
        format.samples = 1024;
        format.callback = Mix;
        format.userdata = this;
        device = SDL_OpenAudioDevice(nullptr, /*iscapture=*/0, &format, nullptr, /*allowed_changes=*/0);
    }
    Connection(const Connection&) = delete;
    ~Connection() {
        if (IsOpen()) SDL_CloseAudioDevice(device);
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
    }

    bool IsOpen() const { return device != 0; }
    void ListenTo(Speaker& mixer) {
        speaker = &mixer;
        SDL_PauseAudioDevice(device, /*pause_on=*/0);
    }

private:
    // On a thread of SDL's.
    static void Mix(void* connection, Uint8* bytes, int count) {
        static_cast<Connection*>(connection)
            ->speaker->Mix({reinterpret_cast<float*>(bytes), static_cast<std::size_t>(count) / sizeof(float)});
    }

    SDL_AudioDeviceID device = 0;
    Speaker* speaker = nullptr;
};

SoundDevice::SoundDevice() : opening(std::async(std::launch::async, std::make_unique<Connection>)) {}

SoundDevice::~SoundDevice() = default;

void SoundDevice::Update() {
    if (opening.valid()) {
        connection = opening.get();
        if (connection->IsOpen()) {
            speaker = std::make_unique<Speaker>();
            connection->ListenTo(*speaker);
        } else {
            Log::Info("No sound device: the game stays silent.");
        }
    }
    if (speaker) speaker->Update();
}

}  // namespace kv
