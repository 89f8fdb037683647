#include "platform/desktop/clip_buffers.h"

#include <AL/al.h>

#include <algorithm>
#include <span>

#include "platform/audio/signal_path.h"
#include "platform/audio/synthesiser.h"

namespace kv {
namespace {

constexpr std::size_t kRoom = 3 << 20;  // bytes: half a minute, and the effects of a fight

}  // namespace

ClipBuffers::ClipBuffers() : worker([this](const std::stop_token& stop) { Work(stop); }) {}

ClipBuffers::~ClipBuffers() {
    worker.request_stop();
    worker.join();
    for (const Clip& clip : clips) alDeleteBuffers(1, &clip.buffer);
}

unsigned ClipBuffers::Ask(const std::shared_ptr<const Patch>& patch) {
    const std::lock_guard lock(mutex);
    const auto known = std::ranges::find(clips, patch, &Clip::patch);
    if (known != clips.end()) {
        std::rotate(known, known + 1, clips.end());
    } else {
        MakeRoom();
        clips.push_back({patch});
        wake.notify_one();
    }
    return clips.back().buffer;
}

void ClipBuffers::MakeRoom() {
    std::size_t bytes = 0;
    for (const Clip& clip : clips) bytes += clip.bytes;
    std::erase_if(clips, [&bytes](const Clip& clip) {
        if (bytes <= kRoom || clip.bytes == 0) return false;
        alGetError();
        alDeleteBuffers(1, &clip.buffer);
        if (alGetError() != AL_NO_ERROR) return false;  // the device keeps what still sounds
        bytes -= clip.bytes;
        return true;
    });
}

void ClipBuffers::Work(const std::stop_token& stop) {
    const auto nextToRender = [this] { return std::ranges::find(clips, std::size_t{0}, &Clip::bytes); };
    std::unique_lock lock(mutex);
    while (wake.wait(lock, stop, [&] { return nextToRender() != clips.end(); }) && !stop.stop_requested()) {
        const std::shared_ptr<const Patch> patch = nextToRender()->patch;
        lock.unlock();
        const std::vector<std::int16_t> samples = To16Bit(RenderSound(*patch));
        const std::size_t bytes = std::span(samples).size_bytes();
        ALuint buffer = 0;
        alGenBuffers(1, &buffer);
        alBufferData(buffer, AL_FORMAT_MONO16, samples.data(), static_cast<ALsizei>(bytes), kSampleRate);
        lock.lock();
        *std::ranges::find(clips, patch, &Clip::patch) = {patch, buffer, bytes};
    }
}

}  // namespace kv
