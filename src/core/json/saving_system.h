#pragma once

#include "core/json/data_local.h"
#include "platform/storage/disk.h"

namespace kv {

// A record as an indented JSON file of its own, named by `T::kFullName`, in the user's folder.
template <class T>
struct SavingSystem {
    static void SaveJsonData(const T& data) { Disk::Current().ReplaceFile(T::kFullName, ToJson(data).Indented()); }

    static T LoadJsonData() {
        const std::optional<std::string> text = Disk::Current().ReadFile(T::kFullName);
        Log::Info(text ? "Loaded: " + *text : "No save data to load");
        return DataLocal<T>::Load(text.value_or(""));
    }
};

}  // namespace kv
