#pragma once

namespace kv {

// How often this thread has asked the heap for memory so far.
long AllocationCount();

}  // namespace kv
