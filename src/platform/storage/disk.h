#pragma once

#include <map>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <variant>

namespace kv {

using StoredValue = std::variant<int, float, std::string>;
using StoredValues = std::map<std::string, StoredValue, std::less<>>;

// What outlives a run: the saved preferences, and a few files beside them.
class Disk {
public:
    struct Change {
        std::string_view key;
        const StoredValue* value;  // none deletes the key
    };

    static Disk& Current();  // of this run

    virtual ~Disk() = default;

    virtual StoredValues LoadValues() = 0;
    virtual bool SaveValues(std::span<const Change> changes) = 0;  // all of them or none

    virtual std::optional<std::string> ReadFile(std::string_view name) const = 0;
    virtual void ReplaceFile(std::string_view name, std::string_view text) = 0;  // whole or not at all
    virtual void AppendLine(std::string_view name, std::string_view line) = 0;
};

// The disk of a run without a user folder. A test that hands its own to one Engine after another
// restarts the game, keeping only what was saved.
class MemoryDisk final : public Disk {
public:
    StoredValues LoadValues() override { return values; }
    bool SaveValues(std::span<const Change> changes) override;
    std::optional<std::string> ReadFile(std::string_view name) const override;
    void ReplaceFile(std::string_view name, std::string_view text) override { files[std::string(name)] = text; }
    void AppendLine(std::string_view name, std::string_view line) override {
        files[std::string(name)].append(line) += '\n';
    }

    StoredValues values;
    std::map<std::string, std::string, std::less<>> files;
};

// The folder is made if need be. What goes wrong with it is logged, and the game plays on.
std::unique_ptr<Disk> OpenUserFolder(const std::string& folder);

}  // namespace kv
