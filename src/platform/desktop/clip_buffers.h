#pragma once

#include <condition_variable>
#include <deque>
#include <map>
#include <memory>
#include <mutex>
#include <thread>

namespace kv {

struct Patch;

// The rendered sound effects, in the device's memory. A thread of its own works through them.
class ClipBuffers {
public:
    ClipBuffers();
    ~ClipBuffers();  // after every source has let go of them

    void Prepare(std::shared_ptr<const Patch> patch);
    // The device's name for it. While there is none it is 0, and the sound is rendered next.
    unsigned Ask(const std::shared_ptr<const Patch>& patch);

private:
    void Work(const std::stop_token& stop);

    std::mutex mutex;
    std::condition_variable_any wake;
    std::deque<std::shared_ptr<const Patch>> waiting;
    std::map<std::shared_ptr<const Patch>, unsigned> buffers;  // 0 while it is being rendered
    std::jthread worker;
};

}  // namespace kv
