#pragma once

namespace kv {

// Which reticle an attack is aimed with.
enum class ScopeMode { DEFAULT = 0, SHARP = 1, SWORD = 2 };

}  // namespace kv
