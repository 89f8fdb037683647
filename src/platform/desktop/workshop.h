#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <future>
#include <map>
#include <mutex>
#include <thread>

namespace kv {

// Makes triangles and pictures on a thread of its own, so that no frame waits for them.
class Workshop {
public:
    Workshop();

    template <class Job>
    auto Order(Job job) {
        auto task = std::make_shared<std::packaged_task<decltype(job())()>>(std::move(job));
        Queue([task] { (*task)(); });
        return task->get_future();
    }

    bool allowsStandIns = false;  // a window would rather be on time; a photograph would rather be exact

private:
    void Queue(std::function<void()> job);
    void Work(const std::stop_token& stop);

    std::mutex mutex;
    std::condition_variable_any wake;
    std::deque<std::function<void()>> jobs;
    std::jthread worker;
};

// One thing at all the sizes at which it has been shown, numbered from coarse to fine. `Raw` is made
// on any thread, and `Made` is constructed from it on the one that draws.
template <class Made, class Raw>
class Sizes {
public:
    // While `wanted` is in the making, the nearest other size stands in, but none below `roughest`.
    // `make` turns a size into a Raw; what it refers to must outlive the workshop's thread.
    template <class Make>
    const Made& At(int wanted, int roughest, Workshop& workshop, const Make& make) {
        if (ordered.valid() && ordered.wait_for(std::chrono::seconds(0)) == std::future_status::ready)
            made.try_emplace(orderedSize, ordered.get());
        auto found = made.lower_bound(wanted);
        if (found != made.end() && found->first == wanted) return found->second;
        if (!workshop.allowsStandIns) return made.try_emplace(wanted, make(wanted)).first->second;

        if (found == made.end() && !made.empty() && made.rbegin()->first >= roughest) --found;
        if (found == made.end()) found = made.try_emplace(roughest, make(roughest)).first;
        if (found->first != wanted && !ordered.valid()) {
            orderedSize = wanted;
            ordered = workshop.Order([make, wanted] { return make(wanted); });
        }
        return found->second;
    }

private:
    std::map<int, Made> made;
    std::future<Raw> ordered;
    int orderedSize = 0;
};

}  // namespace kv
