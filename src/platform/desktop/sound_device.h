#pragma once

#include <memory>

namespace kv {

// Makes the audio sources heard. Create it after the Engine, let it go before, and update it once
// a frame. It renders on threads of its own; without a device it does nothing.
class SoundDevice {
public:
    SoundDevice();
    SoundDevice(const SoundDevice&) = delete;
    ~SoundDevice();

    void Update();
    bool IsOpen() const { return speaker != nullptr; }

private:
    class Speaker;
    std::unique_ptr<Speaker> speaker;
};

}  // namespace kv
