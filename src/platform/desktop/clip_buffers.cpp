#include "platform/desktop/clip_buffers.h"

#include <AL/al.h>

#include "platform/audio/signal_path.h"
#include "platform/audio/synthesiser.h"

namespace kv {

ClipBuffers::ClipBuffers() : worker([this](const std::stop_token& stop) { Work(stop); }) {}

ClipBuffers::~ClipBuffers() {
    worker.request_stop();
    worker.join();
    for (const auto& [patch, buffer] : buffers) alDeleteBuffers(1, &buffer);
}

void ClipBuffers::Prepare(std::shared_ptr<const Patch> patch) {
    const std::lock_guard lock(mutex);
    waiting.push_back(std::move(patch));
    wake.notify_one();
}

unsigned ClipBuffers::Ask(const std::shared_ptr<const Patch>& patch) {
    const std::lock_guard lock(mutex);
    if (const auto found = buffers.find(patch); found != buffers.end()) return found->second;
    waiting.push_front(patch);
    wake.notify_one();
    return 0;
}

void ClipBuffers::Work(const std::stop_token& stop) {
    std::unique_lock lock(mutex);
    while (wake.wait(lock, stop, [this] { return !waiting.empty(); }) && !stop.stop_requested()) {
        const auto [entry, isNew] = buffers.emplace(std::move(waiting.front()), 0);
        waiting.pop_front();
        if (!isNew) continue;

        lock.unlock();
        const std::vector<std::int16_t> samples = To16Bit(RenderSound(*entry->first));
        ALuint buffer = 0;
        alGenBuffers(1, &buffer);
        alBufferData(buffer, AL_FORMAT_MONO16, samples.data(), static_cast<ALsizei>(std::span(samples).size_bytes()),
                     kSampleRate);
        lock.lock();
        entry->second = buffer;
    }
}

}  // namespace kv
