#pragma once

#include "engine/TextMap.h"
#include "server/FileLock.h"
#include "server/SharedSync.h"

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <mutex>
#include <stdexcept>
#include <string>
#include <string_view>

struct sqlite3;
struct sqlite3_stmt;

namespace warren {

struct DatabaseError : std::runtime_error {
    using runtime_error::runtime_error;
};

struct FullDiskError : DatabaseError {
    using DatabaseError::DatabaseError;
};

// Another program uses the data, and must be stopped first.
struct DataInUseError : DatabaseError {
    using DatabaseError::DatabaseError;
};

struct NewerDataError : DatabaseError {
    NewerDataError() : DatabaseError("the data was written by a newer version of the program") {}
};

struct OlderDataError : DatabaseError {
    OlderDataError()
        : DatabaseError("the data is from before January 2027. Start a version of that month with it once, which "
                        "converts it") {}
};

// An SQL statement. Only literals compile, so that values are always bound.
class Sql {
public:
    consteval Sql(const char* text) : _text(text) {}
    const char* Text() const { return _text; }

private:
    const char* _text;
};

// The rows of a SELECT, read one after the other:
//
//     Rows rows = data.Select("SELECT name, age FROM users WHERE id = ?", id);
//     while (rows.Next())
//         Greet(rows.Text(0), rows.Integer(1));
class Rows {
public:
    Rows(Rows&&) = default;
    ~Rows();

    bool Next();
    std::string Text(int column) const; // empty if the value is NULL
    int64_t Integer(int column) const;

private:
    friend class Database;
    using Statement = std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)>;
    Rows(Statement& home, Statement statement) : _home(&home), _statement(std::move(statement)) {}

    void Bind(int index, std::string_view text);
    void Bind(int index, int64_t number);

    Statement* _home; // where the prepared statement is kept for reuse
    Statement _statement;
};

// The backend's data, in one SQLite file. Schema.cpp defines its tables.
//
// One transaction runs at a time. Transaction() returns when the changes are on disk, so a crash can't undo them.
class Database {
public:
    // Callbacks for the recovery of a damaged file. Without `refill` there is no recovery.
    struct RecoveryHooks {
        std::function<void(std::string_view line)> report; // writes a line to the log
        std::function<void(Database& data)> refill;        // adds the content that ships with the program
    };

    static std::filesystem::path FileIn(const std::filesystem::path& dataFolder) {
        return dataFolder / "backend.sqlite";
    }

    // All members throw a DatabaseError if they fail. If the file is damaged and `hooks` allow a recovery, they recover
    // the file instead.
    explicit Database(const std::filesystem::path& file, RecoveryHooks hooks = {});
    ~Database();

    // Runs `work` in a transaction, and undoes all changes if it throws. Size() and the members below it may only be
    // called inside `work`. After a recovery, `work` runs a second time.
    void Transaction(const std::function<void()>& work);

    // Transaction() in two steps. WaitForDisk() takes the result of Write(), and lets other transactions run meanwhile.
    uint64_t Write(const std::function<void()>& work);
    void WaitForDisk(uint64_t written) { _disk.Wait(written); }

    // Runs the transaction only if no other program uses the file. Otherwise returns false.
    bool TransactionAlone(const std::function<void()>& work);

    // Replaces the backup beside the file. If the file turns out to be damaged, recovers it instead. This takes long
    // for much data, but other transactions can run. It ends early once `isWanted` returns false.
    void BackUp(const std::function<bool()>& isWanted = {});

    // The damaged file that was kept by a recovery. Empty if there was none.
    std::filesystem::path DamagedFile();

    // Bytes in use in the file, and how many of them this transaction has added.
    int64_t Size();
    int64_t Growth() { return Size() - _sizeBefore; }

    // Commits, runs `slowWork` without the database lock, and begins a new transaction. Other requests may change the
    // data meanwhile, so records that the caller has read before may be out of date. No Rows may be in use.
    void Pause(const std::function<void()>& slowWork);

    // Lets other transactions run between two batches of long work.
    void Yield();

    // An empty text is bound as NULL.
    template<class... Values> Rows Select(Sql sql, const Values&... values) {
        Rows rows = Prepare(sql);
        int index = 0;
        (rows.Bind(++index, values), ...);
        return rows;
    }

    // Runs an INSERT, UPDATE or DELETE. Returns the number of changed rows.
    template<class... Values> int Run(Sql sql, const Values&... values) {
        Select(sql, values...).Next();
        return ChangedRows();
    }

private:
    Rows Prepare(Sql sql);
    int ChangedRows() const;
    void Open();
    void Connect();
    void Close();
    int64_t Version();
    void Migrate();
    void Attempt(const std::function<void()>& work);
    void NumberCopy();
    std::unique_lock<FileLock> TakeAlone(const std::string& reason);
    bool IsDamage(const DatabaseError& error) const;
    void Recover(const std::string& reason);
    std::filesystem::path Beside(const char* ending) const { return _file.string() + ending; }

    std::filesystem::path _file;
    RecoveryHooks _hooks;
    std::filesystem::path _damagedFile;
    FileLock _users;
    std::unique_ptr<sqlite3, int (*)(sqlite3*)> _connection;
    SharedSync _disk;
    TextMap<Rows::Statement> _statements;
    std::mutex _mutex;
    int64_t _size = 0;          // last result of Size()
    int64_t _sizedChanges = -1; // SQLite's change counter when `_size` was computed
    int64_t _sizeBefore = 0;    // size at the beginning of the transaction
    int _recoveries = 0;
};

} // namespace warren
