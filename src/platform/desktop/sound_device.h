#pragma once

#include <future>
#include <memory>

namespace kv {

// Makes the audio sources heard. Create it after the Engine and let it go before. It opens and renders on threads of
// its own; without a device it does nothing.
class SoundDevice {
public:
    SoundDevice();
    SoundDevice(const SoundDevice&) = delete;
    ~SoundDevice();

    void Update();  // before every frame; first when the scene is loaded

private:
    class Connection;
    class Speaker;
    std::future<std::unique_ptr<Connection>> opening;
    std::unique_ptr<Speaker> speaker;
};

}  // namespace kv
