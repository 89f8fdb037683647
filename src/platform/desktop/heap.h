#pragma once

// Keeps the memory that a software driver takes from spreading through the heap.
namespace kv::Heap {

void Steady();  // call it before the driver is loaded

// While it exists, the driver's blocks for shaders get pages of their own: it begins many and fills few, and a page
// that nobody writes to takes no memory.
class RoomForShaders {
public:
    RoomForShaders();
    RoomForShaders(const RoomForShaders&) = delete;
    ~RoomForShaders();
};

}  // namespace kv::Heap
