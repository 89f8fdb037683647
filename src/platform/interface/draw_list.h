#pragma once

#include "platform/base/pool.h"

namespace kv {

class Mask;
class Object;

// What lies over what. Drawing and touches both go by these lists.
namespace DrawList {

struct Entry {
    Object* object;
    const Mask* mask;  // the nearest above it, if any
    float opacity;     // of all groups on and above it
    int order;
};

// Both replace the contents of `entries`, from back to front.
void OfInterface(PoolVector<Entry>& entries);  // the active objects of all canvases that have components
void OfWorld(PoolVector<Entry>& entries);      // the active objects elsewhere that have a Graphic

}  // namespace DrawList
}  // namespace kv
