#include "platform/base/ref.h"

#include <deque>
#include <vector>

namespace kv {
namespace {

struct Generations {
    std::deque<std::uint32_t> all;
    std::vector<std::uint32_t*> unused;
};

// Never freed: a static Ref may be read while the program shuts down.
Generations& TheGenerations() {
    static auto* const generations = new Generations;
    return *generations;
}

}  // namespace

Referable::Referable() {
    auto& [all, unused] = TheGenerations();
    if (unused.empty()) {
        generation = &all.emplace_back(0);
        if (unused.capacity() < all.size()) unused.reserve(2 * all.size());
    } else {
        generation = unused.back();
        unused.pop_back();
    }
}

Referable::~Referable() {
    ExpireRefs();
    TheGenerations().unused.push_back(generation);
}

}  // namespace kv
