#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "platform/storage/disk.h"

namespace kv {

struct RunSettings;

// The store of ints, floats and texts under keys. A write shows at once, and reaches the disk with
// the next save: by anybody, on pause, or when the run ends.
namespace Preferences {

// A key that is missing, or holds another kind of value, reads as the fallback.
int GetInt(std::string_view key, int fallback = 0);
float GetFloat(std::string_view key, float fallback = 0.f);
std::string_view GetText(std::string_view key, std::string_view fallback = {});  // until the key is written
bool Has(std::string_view key);

void SetInt(std::string_view key, int value);
void SetFloat(std::string_view key, float value);
void SetText(std::string_view key, std::string_view value);
void Delete(std::string_view key);

// Writes what has changed, all or nothing; what fails is tried again by the next one. The saves of one frame
// become one, before that frame is drawn: a kill cannot fall between a price and its goods.
void Save();
// Saves, and makes the record outlast a power cut and a damaged file. It waits for the disk: not within a fight.
void Secure();
// The same, and `done` runs at the start of the first frame in which that has succeeded; while the disk is full it
// waits. A purchase is finished towards the store only then.
void Secure(std::function<void()> done);

// While one lives, saves wait for its end. The engine holds one around whatever it lets the game do.
class Transaction {
public:
    Transaction();
    Transaction(const Transaction&) = delete;
    ~Transaction();
};

// For tests.
int SaveCount();  // calls of Save in this run
// Is told of every key that this run asks for, with what it reads as when it is missing.
void WatchReads(std::function<void(std::string_view key, const StoredValue& fallback)> watcher);
void SimulateKill();  // nothing more of this run reaches the disk, not even the saves of this frame

void Open(const RunSettings& settings);  // for the engine

}  // namespace Preferences
}  // namespace kv
