#pragma once

#include <array>
#include <string_view>
#include <utility>

namespace kv {

// A copy of the text that lives as long as the program. Equal texts share one copy.
std::string_view Intern(std::string_view text);

namespace detail {

// The last identifier of the template argument in a compiler's signature; empty for a bare number.
constexpr std::string_view LastIdentifier(std::string_view signature) {
    signature.remove_suffix(signature.size() - signature.rfind(']'));
    const std::string_view name = signature.substr(signature.find_last_of(":) ") + 1);
    return name[0] == '-' || (name[0] >= '0' && name[0] <= '9') ? std::string_view{} : name;
}

template <auto Value>
constexpr auto NameOfValue() {
    return LastIdentifier(__PRETTY_FUNCTION__);
}

inline constexpr int kLowestEnumValue = -2;
inline constexpr int kEnumValueCount = 64;

template <class Enum>
inline constexpr auto kEnumNames = []<int... I>(std::integer_sequence<int, I...>) {
    return std::array{NameOfValue<static_cast<Enum>(I + kLowestEnumValue)>()...};
}
(std::make_integer_sequence<int, kEnumValueCount>{});

}  // namespace detail

template <class T>
constexpr auto TypeName() {
    return detail::LastIdentifier(__PRETTY_FUNCTION__);
}

// The name that a value of an `enum class` has in the code, for values from -2 to 61; else empty.
template <class Enum>
constexpr std::string_view EnumName(Enum value) {
    const long long index = static_cast<long long>(value) - detail::kLowestEnumValue;
    return index >= 0 && index < detail::kEnumValueCount ? detail::kEnumNames<Enum>[static_cast<std::size_t>(index)]
                                                         : std::string_view{};
}

}  // namespace kv
