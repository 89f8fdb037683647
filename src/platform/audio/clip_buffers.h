#pragma once

#include <condition_variable>
#include <cstdint>
#include <memory>
#include <mutex>
#include <thread>
#include <vector>

namespace kv {

struct Patch;

// The sound effects that were heard lately, rendered. A thread of its own renders what is asked for,
// mostly within 5 ms, so that none is kept just in case.
class ClipBuffers {
public:
    using Samples = std::shared_ptr<const std::vector<std::int16_t>>;

    ClipBuffers();

    Samples Ask(const std::shared_ptr<const Patch>& patch);  // none while it is being rendered

private:
    struct Clip {
        std::shared_ptr<const Patch> patch;
        Samples samples;
    };

    void MakeRoom();
    void Work(const std::stop_token& stop);

    std::mutex mutex;
    std::condition_variable_any wake;
    std::vector<Clip> clips;  // the last one was asked for last
    std::jthread worker;
};

}  // namespace kv
