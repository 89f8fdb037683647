#pragma once

#include <optional>

#include "platform/base/names.h"

namespace kv {

// The value that a stored number stands for; none if the enumeration has no such value.
template <class Enum>
std::optional<Enum> StoredEnum(int number) {
    const auto value = static_cast<Enum>(number);
    return EnumName(value).empty() ? std::nullopt : std::optional(value);
}

}  // namespace kv
