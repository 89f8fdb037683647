#include "platform/base/names.h"

#include <string>
#include <unordered_set>

namespace kv {

std::string_view Intern(std::string_view text) {
    struct Hash : std::hash<std::string_view> {
        using is_transparent = void;
    };
    static auto* const texts = new std::unordered_set<std::string, Hash, std::equal_to<>>;
    const auto known = texts->find(text);
    return known != texts->end() ? *known : *texts->emplace(text).first;
}

}  // namespace kv
