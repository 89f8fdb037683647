#include "platform/base/per_run.h"

namespace kv {
namespace {

constinit PerRunBase* first = nullptr;

}  // namespace

PerRunBase::PerRunBase() : next(std::exchange(first, this)) {}

void PerRunBase::ResetAll() {
    for (PerRunBase* entry = first; entry != nullptr; entry = entry->next) entry->Reset();
}

}  // namespace kv
