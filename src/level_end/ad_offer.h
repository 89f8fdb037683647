#pragma once

namespace kv {

// Whether an advertisement or a ticket is at hand. If not, a toast at this height says so.
bool CheckAdIsReady(float toastY);

}  // namespace kv
