#pragma once

#include <optional>
#include <string>
#include <string_view>

// Small files, read and written whole.
namespace kv {

// None if it is not there, or far larger than any file of the game; that is logged.
std::optional<std::string> ReadWholeFile(const std::string& path);
// After a kill or a power cut the file is the old one or the new one.
bool ReplaceWholeFile(const std::string& path, std::string_view text);
// The same in two steps, for a file that somebody else writes.
std::string DraftOf(const std::string& path);
bool PublishDraft(const std::string& path);

// A pipe or a device is none: it could keep the game waiting for ever.
bool IsOrdinaryFile(const std::string& path);

// For what nobody needs for long. Each user of the machine has another one.
std::string OwnTemporaryFolder(std::string_view name);

}  // namespace kv
