#pragma once

// The wobble of an item that is put on, which offers, counters and icons borrow. Both are 0 at either end.
namespace kv {

float ItemBump(float share);
float ItemSquash(float share);  // what one axis of a tile gains, and the other loses

}  // namespace kv
