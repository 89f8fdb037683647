#pragma once

namespace kv {

// Connects signals to their listeners in other folders. Call it before the first Init.
void Wire();

}  // namespace kv
