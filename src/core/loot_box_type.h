#pragma once

namespace kv {

enum class LootBoxType { SIMPLE = 0, ADVANCED = 1, ULTRA = 2 };

}  // namespace kv
