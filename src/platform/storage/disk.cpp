#include "platform/storage/disk.h"

#include <fcntl.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <sstream>

#include "platform/base/journal.h"
#include "platform/storage/preference_file.h"

namespace kv {
namespace {

namespace fs = std::filesystem;

bool WriteThrough(const fs::path& path, std::string_view text) {
    const int file = open(path.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, S_IRUSR | S_IWUSR);
    if (file < 0) return false;
    const bool written = write(file, text.data(), text.size()) == std::ssize(text) && fsync(file) == 0;
    return close(file) == 0 && written;
}

class FolderDisk final : public Disk {
public:
    explicit FolderDisk(const fs::path& userFolder) : folder(userFolder), preferences(folder / "preferences.sqlite") {}

    StoredValues LoadValues() override { return preferences.Open(); }
    bool SaveValues(std::span<const Change> changes) override { return preferences.Save(changes); }

    std::optional<std::string> ReadFile(std::string_view name) const override {
        const std::ifstream file(folder / name, std::ios::binary);
        if (!file) return std::nullopt;
        std::ostringstream text;
        text << file.rdbuf();
        return std::move(text).str();
    }

    void ReplaceFile(std::string_view name, std::string_view text) override {
        const fs::path path = folder / name, draft = path.string() + ".new";
        if (!WriteThrough(draft, text) || std::rename(draft.c_str(), path.c_str()) != 0)
            Log::Error("Could not write " + path.string());
    }

    void AppendLine(std::string_view name, std::string_view line) override {
        constexpr std::uintmax_t kLongestFile = 1 << 20;  // then it makes way, so that years of play fill no disk
        const fs::path path = folder / name;
        std::error_code error;
        if (fs::file_size(path, error) > kLongestFile && !error) fs::rename(path, path.string() + ".old", error);
        std::ofstream(path, std::ios::app) << line << '\n';
    }

private:
    fs::path folder;
    PreferenceFile preferences;
};

}  // namespace

bool MemoryDisk::SaveValues(std::span<const Change> changes) {
    for (const auto& [key, value] : changes) {
        if (value != nullptr)
            values.insert_or_assign(std::string(key), *value);
        else
            values.erase(std::string(key));
    }
    return true;
}

std::optional<std::string> MemoryDisk::ReadFile(std::string_view name) const {
    const auto found = files.find(name);
    return found != files.end() ? std::optional(found->second) : std::nullopt;
}

std::unique_ptr<Disk> OpenUserFolder(const std::string& folder) {
    std::error_code error;  // opening the preferences reports it
    fs::create_directories(folder, error);
    return std::make_unique<FolderDisk>(folder);
}

}  // namespace kv
