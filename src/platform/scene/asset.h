#pragma once

#include <concepts>
#include <string_view>

namespace kv {

// Something that objects share: a mesh, a material, a sound. A class of assets names the section
// of the data files that lists them, and is read like any record (see fields.h). An asset is made
// when it is first asked for and lives as long as the run.
//
//     struct Material : Asset {
//         static constexpr std::string_view kSection = "materials";
class Asset {
public:
    Asset() = default;
    Asset(const Asset&) = delete;
    Asset& operator=(const Asset&) = delete;
    virtual ~Asset() = default;

    std::string_view name;  // if written out in place: the name of the object that holds it
};

template <class T>
concept AssetClass = std::derived_from<T, Asset>;

}  // namespace kv
