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

// Nothing is damaged: somebody has to make room.
struct FullDiskError : DatabaseError {
    using DatabaseError::DatabaseError;
};

// Somebody has to stop the other one.
struct DataInUseError : DatabaseError {
    using DatabaseError::DatabaseError;
};

// A newer version of the program has written the data, which this one can't read.
struct NewerDataError : DatabaseError {
    NewerDataError() : DatabaseError("the data was written by a newer version of the program") {}
};

// A version has written it that is too old for this one. Nothing of it is changed.
struct OlderDataError : DatabaseError {
    OlderDataError()
        : DatabaseError(
              "the data was written by an early version of the program: start one of January 2027 with it once") {}
};

// A statement as it stands in the source. A text put together at run time doesn't compile: values are always bound.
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

// Everything that the backend keeps, in one SQLite file. What a transaction has changed is on the disk when it returns;
// a crash at any moment loses whole transactions only.
//
// One transaction runs at a time. The tables stand in Schema.cpp.
class Database {
public:
    // What it takes to go on when the file turns out to be damaged, whenever that shows: a new one takes its place,
    // with all that can still be read in it and in the last copy.
    struct Care {
        std::function<void(std::string_view line)> report;
        std::function<void(Database& data)> refill; // with what ships with the program
    };

    // Throws what all members throw: a DatabaseError. Without care damage is only one more of them.
    static std::filesystem::path FileIn(const std::filesystem::path& dataFolder) {
        return dataFolder / "backend.sqlite";
    }

    explicit Database(const std::filesystem::path& file, Care care = {});
    ~Database();

    // All that `work` does, or, when it throws, nothing. Everything below is called from inside. After a rescue the
    // work is done once more.
    void Transaction(const std::function<void()>& work);

    // The same in two steps, for whoever has to let others go on before he waits for the disk.
    uint64_t Write(const std::function<void()>& work);
    void WaitForDisk(uint64_t written) { _disk.Wait(written); }

    // The same while no other program uses the file: an older one has to find there what it knows. False when one does.
    bool TransactionAlone(const std::function<void()>& work);

    // Bytes of the file that are in use, and how many more than when this transaction began.
    int64_t Size();
    int64_t Growth() { return Size() - _sizeBefore; }

    // Beside the file, in place of the last copy. Finds damage, too. It takes long for much data, but others go on, and
    // it ends early once nobody wants it.
    void KeepCopy(const std::function<bool()>& isWanted = {});

    // The file that the last rescue has left, if there was one.
    std::filesystem::path DamagedFile();

    // Lets others in while slow work runs that needs no data. What was changed before stays, whatever follows. No rows
    // may be open: they would be read by two threads.
    void Pause(const std::function<void()>& work);

    // The same between two portions of long work. Whoever writes something short meanwhile doesn't have to wait until
    // the disk has all of it.
    void Rest();
    void WaitForDisk() { _disk.Wait(_disk.Note()); }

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
    bool IsLogDamaged();
    bool IsLogMissing();
    void NumberCopy();
    void Open();
    void Connect(const std::filesystem::path& file);
    void LinkFile();
    void Close();
    int64_t Version();
    void Migrate();
    void Attempt(const std::function<void()>& work);
    bool IsDamage(const DatabaseError& error) const;
    std::unique_lock<FileLock> TakeAlone(const std::string& reason);
    void Rescue(const std::string& reason);
    std::filesystem::path OldFile() const;
    void Refill(const std::filesystem::path& file);
    void TakeRescued();
    void RemoveOrphans();
    std::filesystem::path Beside(const char* ending) const { return _file.string() + ending; }

    std::filesystem::path _file;
    Care _care;
    std::filesystem::path _damagedFile;
    FileLock _users;
    std::unique_ptr<sqlite3, int (*)(sqlite3*)> _connection;
    SharedSync _disk;
    TextMap<Rows::Statement> _statements;
    std::mutex _mutex;
    int64_t _size = 0;          // of what is in use
    int64_t _sizedChanges = -1; // how many there had been by then
    int64_t _sizeBefore = 0;    // the transaction
    int _copiesOutdated = 0;    // how often one that is being made was
};

} // namespace warren
