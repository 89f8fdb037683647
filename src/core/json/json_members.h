#pragma once

#include <string_view>

// A record that is kept as JSON lists its members once, in their stored order:
//
//     void Members(auto& visit) { KV_MEMBERS(Name, Point, Rank); }
//
// Their names are part of the stored format. core/json/json_record.h reads and writes such records.
#define KV_MEMBERS(...) ::kv::detail::VisitMembers(visit, #__VA_ARGS__, __VA_ARGS__)

namespace kv::detail {

constexpr std::string_view TakeMemberName(std::string_view& names) {
    names.remove_prefix(names.find_first_not_of(", "));
    const std::string_view name = names.substr(0, names.find(','));
    names.remove_prefix(name.size());
    return name;
}

void VisitMembers(auto& visit, std::string_view names, auto&... members) {
    (visit(TakeMemberName(names), members), ...);
}

}  // namespace kv::detail
