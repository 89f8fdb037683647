#pragma once

#include <functional>
#include <vector>

#include "platform/base/per_run.h"
#include "platform/base/pool.h"

namespace kv {

// Something to be done later. A closure of up to two pointers never allocates.
using Action = std::function<void()>;

// Runs an action that may be unset, and that may replace itself while it runs.
inline void Invoke(const Action& action) {
    if (action) Action{action}();
}

// Numbers the runs of this process, so that a static signal forgets its listeners with the run.
inline unsigned runNumber = 0;

// News for whoever listens, in the order in which they connected. A listener must live as long as
// the signal or the run, or look its receiver up through a Ref.
template <class... Arguments>
class Signal {
public:
    using Listener = std::function<void(Arguments...)>;

    void Connect(Listener listener) {
        if (run != runNumber) Clear();
        listeners.push_back(std::move(listener));
    }

    void Clear() {
        listeners.clear();
        run = runNumber;
    }

    // Tells those who listen now, whatever they do to the signal meanwhile.
    void Raise(Arguments... arguments) const {
        if (run != runNumber) return;
        for (const Listener& listener : PoolVector<Listener>(listeners.begin(), listeners.end()))
            listener(arguments...);
    }

private:
    std::vector<Listener> listeners;
    unsigned run = 0;
};

}  // namespace kv
