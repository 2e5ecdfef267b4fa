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

// The rows that a SELECT finds, one after the other:
//
//     Rows rows = data.Select("SELECT name, age FROM users WHERE id = ?", id);
//     while (rows.Next())
//         Greet(rows.Text(0), rows.Integer(1));
class Rows {
public:
    Rows(Rows&&) = default;
    ~Rows();

    bool Next();
    std::string Text(int column) const; // an absent value is an empty text
    int64_t Integer(int column) const;

private:
    friend class Database;
    using Statement = std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)>;
    Rows(Statement& home, Statement statement) : _home(&home), _statement(std::move(statement)) {}

    void Bind(int index, std::string_view text);
    void Bind(int index, int64_t number);

    Statement* _home; // keeps the statement for the next time
    Statement _statement;
};

// The data of the backend, in one SQLite file. Schema.cpp has its tables.
//
// One transaction runs at a time. Its changes are on the disk when it returns, so a crash only loses whole transactions
// that haven't.
class Database {
public:
    // What it takes to recover a damaged file, whenever the damage shows.
    struct RecoveryHooks {
        std::function<void(std::string_view line)> report;
        std::function<void(Database& data)> refill; // with what ships with the program
    };

    static std::filesystem::path FileIn(const std::filesystem::path& dataFolder) {
        return dataFolder / "backend.sqlite";
    }

    // This and all other members throw a DatabaseError. Without `care` that includes damage.
    explicit Database(const std::filesystem::path& file, RecoveryHooks hooks = {});
    ~Database();

    // Undoes all changes if `work` throws. The members below Write() are called inside `work`. After a recovery `work`
    // runs a second time.
    void Transaction(const std::function<void()>& work);

    // The same in two steps, so that other transactions can run during the wait.
    uint64_t Write(const std::function<void()>& work);
    void WaitForDisk(uint64_t written) { _disk.Wait(written); }

    // Returns false, and does nothing, if another program uses the file.
    bool TransactionAlone(const std::function<void()>& work);

    // Replaces the copy beside the file, and recovers the file if it is damaged. This takes long for much data, but
    // other transactions can run. It ends early once `isWanted` returns false.
    void BackUp(const std::function<bool()>& isWanted = {});

    // The old file after a recovery. Empty if there was none.
    std::filesystem::path DamagedFile();

    // Bytes of the file that are in use, and how many this transaction has added.
    int64_t Size();
    int64_t Growth() { return Size() - _sizeBefore; }

    // Commits, and lets other transactions run while slow work runs that needs no data. No rows may be open.
    void Pause(const std::function<void()>& slowWork);

    // The same between two portions of long work.
    void Yield();

    // An empty text is bound as an absent value.
    template<class... Values> Rows Select(Sql sql, const Values&... values) {
        Rows rows = Prepare(sql);
        int index = 0;
        (rows.Bind(++index, values), ...);
        return rows;
    }

    // For INSERT, UPDATE and DELETE. Gives the number of rows that it concerned.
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
    int64_t _size = 0;          // bytes in use
    int64_t _sizedChanges = -1; // the number of changes for which `_size` holds
    int64_t _sizeBefore = 0;    // the transaction
    int _recoveries = 0;
};

} // namespace warren
