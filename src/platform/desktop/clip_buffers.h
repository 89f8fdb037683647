#pragma once

#include <condition_variable>
#include <memory>
#include <mutex>
#include <thread>
#include <vector>

namespace kv {

struct Patch;

// The sound effects that were heard lately, in the device's memory. A thread of its own renders what is asked for,
// mostly within 5 ms, so that none is kept just in case.
class ClipBuffers {
public:
    ClipBuffers();
    ~ClipBuffers();  // after every source has let go of them

    // The device's name for it, or 0 while it is being rendered. It stays at least until the next question.
    unsigned Ask(const std::shared_ptr<const Patch>& patch);

private:
    struct Clip {
        std::shared_ptr<const Patch> patch;
        unsigned buffer = 0;
        std::size_t bytes = 0;  // none before it is rendered
    };

    void MakeRoom();
    void Work(const std::stop_token& stop);

    std::mutex mutex;
    std::condition_variable_any wake;
    std::vector<Clip> clips;  // the last one was asked for last
    std::jthread worker;
};

}  // namespace kv
