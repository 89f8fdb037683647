#include "platform/storage/preference_file.h"

#include <sqlite3.h>

#include <algorithm>
#include <cfloat>
#include <climits>
#include <filesystem>
#include <utility>
#include <vector>

#include "platform/base/journal.h"

namespace kv {
namespace {

// A busy, locked or full disk says nothing about the file; a plain error is a table that is not ours.
bool MeansDamage(int status) { return status == SQLITE_CORRUPT || status == SQLITE_NOTADB || status == SQLITE_ERROR; }

std::string TextAt(sqlite3_stmt* row, int column) {
    const auto* bytes = static_cast<const char*>(sqlite3_column_blob(row, column));
    return {bytes, bytes + sqlite3_column_bytes(row, column)};
}

std::optional<StoredValue> ValueAt(sqlite3_stmt* row, int column) {
    switch (sqlite3_column_type(row, column)) {
        case SQLITE_INTEGER:
            return static_cast<int>(std::clamp<sqlite3_int64>(sqlite3_column_int64(row, column), INT_MIN, INT_MAX));
        case SQLITE_FLOAT:
            return static_cast<float>(std::clamp<double>(sqlite3_column_double(row, column), -FLT_MAX, FLT_MAX));
        case SQLITE_TEXT: return TextAt(row, column);
        default: return std::nullopt;
    }
}

void Bind(sqlite3_stmt* statement, int place, int value) { sqlite3_bind_int(statement, place, value); }
void Bind(sqlite3_stmt* statement, int place, float value) {
    sqlite3_bind_double(statement, place, static_cast<double>(value));
}
void Bind(sqlite3_stmt* statement, int place, std::string_view text) {
    sqlite3_bind_text64(statement, place, text.data(), text.size(), nullptr, SQLITE_UTF8);
}

bool Run(sqlite3_stmt* statement) {
    const bool done = sqlite3_step(statement) == SQLITE_DONE;
    sqlite3_reset(statement);
    return done;
}

}  // namespace

void PreferenceFile::Closer::operator()(sqlite3* opened) const { sqlite3_close_v2(opened); }
void PreferenceFile::Closer::operator()(sqlite3_stmt* statement) const { sqlite3_finalize(statement); }

StoredValues PreferenceFile::Open() {
    StoredValues values;
    int status = Connect(values);
    if (MeansDamage(status) && PutAside()) {
        std::vector<Disk::Change> rescued;
        for (const auto& [key, value] : values) rescued.push_back({key, &value});
        status = Connect(values);
        if (status == SQLITE_OK) Save(rescued);
    }
    if (status != SQLITE_OK) {
        Log::Error("Could not open " + path + " (" + sqlite3_errstr(status) + "): this run will not be saved");
        Abandon();
    }
    return values;
}

int PreferenceFile::Connect(StoredValues& values) {
    sqlite3* opened = nullptr;
    int status = sqlite3_open_v2(path.c_str(), &opened,
                                 SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE | SQLITE_OPEN_NOMUTEX, nullptr);
    database.reset(opened);
    // Holding the lock keeps a second game out and spares each save its system calls. With a writable
    // schema, SQLite also reads a file that was cut short. Small pages make small saves.
    if (status == SQLITE_OK) {
        status = Execute(
            "PRAGMA locking_mode = EXCLUSIVE; PRAGMA writable_schema = ON; PRAGMA page_size = 1024;"
            "CREATE TABLE IF NOT EXISTS preferences (key TEXT PRIMARY KEY, value) WITHOUT ROWID");
    }
    if (status == SQLITE_OK) status = ReadAll(values);
    if (status == SQLITE_OK) status = CheckSoundness();
    // A save is handed to the system, and waits for no disk: a power cut may cost the last saves, never the file.
    if (status == SQLITE_OK)
        status = Execute("PRAGMA writable_schema = OFF; PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL");
    if (status == SQLITE_OK) status = Prepare(begin, "BEGIN");
    if (status == SQLITE_OK) status = Prepare(put, "INSERT OR REPLACE INTO preferences VALUES (?, ?)");
    if (status == SQLITE_OK) status = Prepare(remove, "DELETE FROM preferences WHERE key = ?");
    if (status == SQLITE_OK) status = Prepare(commit, "COMMIT");
    return status;
}

// From both ends, so that a hole in the middle hides only what lay in it.
int PreferenceFile::ReadAll(StoredValues& values) {
    const auto read = [&](const char* sql) {
        Statement rows;
        if (const int status = Prepare(rows, sql); status != SQLITE_OK) return status;
        while (sqlite3_step(rows.get()) == SQLITE_ROW) {
            if (auto value = ValueAt(rows.get(), 1)) values.emplace(TextAt(rows.get(), 0), std::move(*value));
        }
        return sqlite3_reset(rows.get());
    };
    const int status = read("SELECT key, value FROM preferences ORDER BY key");
    if (status != SQLITE_OK) read("SELECT key, value FROM preferences ORDER BY key DESC");
    return status;
}

int PreferenceFile::CheckSoundness() {
    Statement check;
    if (const int status = Prepare(check, "PRAGMA integrity_check(1)"); status != SQLITE_OK) return status;
    if (const int status = sqlite3_step(check.get()); status != SQLITE_ROW) return status;
    return TextAt(check.get(), 0) == "ok" ? SQLITE_OK : SQLITE_CORRUPT;
}

int PreferenceFile::Prepare(Statement& statement, const char* sql) {
    sqlite3_stmt* prepared = nullptr;
    const int status = sqlite3_prepare_v2(database.get(), sql, -1, &prepared, nullptr);
    statement.reset(prepared);
    return status;
}

int PreferenceFile::Execute(const char* sql) { return sqlite3_exec(database.get(), sql, nullptr, nullptr, nullptr); }

// Lets go of the file without writing to it once more.
void PreferenceFile::Abandon() {
    if (database != nullptr) sqlite3_db_config(database.get(), SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, 1, nullptr);
    for (Statement* statement : {&begin, &put, &remove, &commit}) statement->reset();
    database.reset();
}

bool PreferenceFile::PutAside() {
    Abandon();
    std::error_code error;
    std::string aside;
    for (int number = 1; aside.empty() || std::filesystem::exists(aside, error); ++number)
        aside = path + ".damaged" + std::to_string(number);
    if (std::rename(path.c_str(), aside.c_str()) != 0) return false;
    std::filesystem::rename(path + "-wal", aside + "-wal", error);
    Log::Error("The preferences were damaged and have been put aside as " + aside);
    return true;
}

bool PreferenceFile::Write(const Disk::Change& change) {
    sqlite3_stmt* statement = change.value != nullptr ? put.get() : remove.get();
    Bind(statement, 1, change.key);
    if (change.value != nullptr) std::visit([&](const auto& value) { Bind(statement, 2, value); }, *change.value);
    return Run(statement);
}

bool PreferenceFile::Save(std::span<const Disk::Change> changes) {
    if (database == nullptr) return false;
    const bool saved = Run(begin.get()) &&
                       std::ranges::all_of(changes, [this](const auto& change) { return Write(change); }) &&
                       Run(commit.get());
    if (!saved) {
        if (!failing) Log::Error("Could not save " + path + ": " + sqlite3_errmsg(database.get()));
        Execute("ROLLBACK");
    }
    failing = !saved;
    return saved;
}

}  // namespace kv
