#pragma once

namespace kv {

// Names one owned item: its template's unique id, and its number among the items of that template.
struct ItemID {
    int id = -1, subID = -1;

    constexpr bool operator==(const ItemID&) const = default;
};

}  // namespace kv
