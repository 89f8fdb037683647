#include "platform/storage/disk.h"

namespace kv {

void Disk::Apply(std::span<const Change> changes, StoredValues& values) {
    for (const auto& [key, value] : changes) {
        const auto present = values.find(key);
        if (value == nullptr)
            values.erase(std::string(key));
        else if (present != values.end())
            present->second = *value;
        else
            values.emplace(key, *value);
    }
}

bool MemoryDisk::SaveValues(std::span<const Change> changes) {
    if (!full) Apply(changes, values);
    return !full;
}

std::optional<std::string> MemoryDisk::ReadFile(std::string_view name) const {
    const auto found = files.find(name);
    return found != files.end() ? std::optional(found->second) : std::nullopt;
}

}  // namespace kv
