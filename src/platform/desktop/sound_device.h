#pragma once

#include <future>
#include <memory>

namespace kv {

class Speaker;

// Makes the audio sources heard on the machine's loudspeakers, which it opens on a thread of its own. Create it after
// the Engine and let it go before. While there are none it tries again now and then.
class SoundDevice {
public:
    SoundDevice();
    SoundDevice(const SoundDevice&) = delete;
    ~SoundDevice();

    void Update();  // before every frame; first when the scene is loaded

private:
    class Connection;

    void Open();
    void OnOpened();

    std::unique_ptr<Speaker> speaker;
    std::unique_ptr<Connection> connection;  // goes first, since it listens to the speaker
    std::future<std::unique_ptr<Connection>> opening;
    float nextTry = 0.f;  // real time
    float pause = 0.f;    // between two tries
};

}  // namespace kv
