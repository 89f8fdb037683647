#pragma once

#include "platform/storage/disk.h"

struct sqlite3;
struct sqlite3_stmt;

namespace kv {

// The preferences as one SQLite table. A process killed at any moment loses nothing that was saved.
class PreferenceFile {
public:
    explicit PreferenceFile(std::string filePath) : path(std::move(filePath)) {}

    // A damaged file is put aside, and a new one starts with what could still be read of it.
    StoredValues Open();
    bool Save(std::span<const Disk::Change> changes);

private:
    struct Closer {
        void operator()(sqlite3* opened) const;
        void operator()(sqlite3_stmt* statement) const;
    };
    using Statement = std::unique_ptr<sqlite3_stmt, Closer>;

    int Connect(StoredValues& values);
    int ReadAll(StoredValues& values);
    int CheckSoundness();
    int Prepare(Statement& statement, const char* sql);
    int Execute(const char* sql);
    bool Write(const Disk::Change& change);
    void Abandon();
    bool PutAside();

    std::string path;
    std::unique_ptr<sqlite3, Closer> database;
    Statement begin, put, remove, commit;
    bool failing = false;  // the log has heard of it
};

}  // namespace kv
