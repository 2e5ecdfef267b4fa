#include "server/Database.h"

#include "core/StringExtensions.h"
#include "engine/Files.h"
#include "server/DatabaseRecovery.h"
#include "server/PrivateFile.h"
#include "server/Recovery.h"
#include "server/Schema.h"
#include "server/WalMarker.h"

#include <algorithm>
#include <cassert>
#include <exception>
#include <sqlite3.h>
#include <thread>
#include <typeinfo>
#include <utility>
#include <vector>

namespace warren {

namespace {

constexpr int BusyMilliseconds = 5000; // how long to wait for another program that uses the file

// The last system error that occurred while SQLite wrote its write-ahead log.
std::error_code ErrorOfLog(sqlite3* connection) {
    sqlite3_file* log = nullptr;
    int error = 0;
    if (sqlite3_file_control(connection, nullptr, SQLITE_FCNTL_JOURNAL_POINTER, &log) == SQLITE_OK && log->pMethods)
        log->pMethods->xFileControl(log, SQLITE_FCNTL_LAST_ERRNO, &error);
    return {error, std::generic_category()};
}

// Whether the last write failed because the disk is full, or the user's disk quota is exhausted. SQLite reports the
// latter as a plain write error.
bool IsDiskFull(sqlite3* connection) {
    return sqlite3_errcode(connection) == SQLITE_FULL ||
           (sqlite3_extended_errcode(connection) == SQLITE_IOERR_WRITE && Files::IsDiskFull(ErrorOfLog(connection)));
}

[[noreturn]] void Fail(sqlite3* connection) {
    if (!connection)
        throw DatabaseError("no memory for the database");
    if (IsDiskFull(connection))
        throw FullDiskError(sqlite3_errmsg(connection));
    throw DatabaseError(sqlite3_errmsg(connection));
}

void Execute(sqlite3* connection, const char* sql) {
    if (sqlite3_exec(connection, sql, nullptr, nullptr, nullptr) != SQLITE_OK)
        Fail(connection);
}

[[maybe_unused]] bool IsReading(sqlite3* connection) {
    sqlite3_stmt* statement = nullptr;
    while ((statement = sqlite3_next_stmt(connection, statement))) {
        if (sqlite3_stmt_busy(statement))
            return true;
    }
    return false;
}

// Replaces SQLite's own `lower`, which knows only English letters.
void Lower(sqlite3_context* context, int, sqlite3_value** values) {
    const auto* text = reinterpret_cast<const char*>(sqlite3_value_text(values[0]));
    if (!text)
        return; // NULL stays NULL
    const std::string lower = StringExtensions::ToLower({text, static_cast<size_t>(sqlite3_value_bytes(values[0]))});
    sqlite3_result_text64(context, lower.data(), lower.size(), SQLITE_TRANSIENT, SQLITE_UTF8);
}

} // namespace

Rows::~Rows() {
    if (!_statement)
        return;
    sqlite3_reset(_statement.get());
    sqlite3_clear_bindings(_statement.get());
    *_home = std::move(_statement);
}

bool Rows::Next() {
    const int result = sqlite3_step(_statement.get());
    if (result != SQLITE_ROW && result != SQLITE_DONE)
        Fail(sqlite3_db_handle(_statement.get()));
    return result == SQLITE_ROW;
}

std::string Rows::Text(int column) const {
    const unsigned char* text = sqlite3_column_text(_statement.get(), column);
    const auto size = static_cast<size_t>(sqlite3_column_bytes(_statement.get(), column));
    return text ? std::string(reinterpret_cast<const char*>(text), size) : std::string();
}

int64_t Rows::Integer(int column) const {
    return sqlite3_column_int64(_statement.get(), column);
}

void Rows::Bind(int index, std::string_view text) {
    const int result = text.empty() ? sqlite3_bind_null(_statement.get(), index)
                                    : sqlite3_bind_text64(_statement.get(), index, text.data(), text.size(),
                                                          SQLITE_TRANSIENT, SQLITE_UTF8);
    if (result != SQLITE_OK)
        Fail(sqlite3_db_handle(_statement.get()));
}

void Rows::Bind(int index, int64_t number) {
    if (sqlite3_bind_int64(_statement.get(), index, number) != SQLITE_OK)
        Fail(sqlite3_db_handle(_statement.get()));
}

Database::Database(const std::filesystem::path& file, RecoveryHooks hooks)
    : _file(file), _hooks(std::move(hooks)), _users(Beside(".lock")), _connection(nullptr, sqlite3_close_v2) {
    if (Recovery::IsUnfinished(file)) {
        const auto alone = TakeAlone("its recovery is unfinished");
        Recovery::Finish(file);
    }
    bool isLogMissing = false;
    bool isLogDamaged = false;
    if (const std::unique_lock alone(_users, std::try_to_lock); alone) { // skipped if another program uses the file
        isLogMissing = WalMarker::IsLogMissing(file);
        isLogDamaged = _hooks.refill && DatabaseRecovery::IsLogDamaged(file);
    }
    try {
        // Looks for lost data before opening the file, because SQLite would create an empty file.
        if (_hooks.refill && Recovery::IsLost(file))
            Recover("there is nothing in it");
        else if (isLogDamaged) // recovers the data before SQLite drops everything after the damaged page
            Recover("its log has lost a page");
        else
            Open();
    } catch (const DatabaseError& error) {
        if (!IsDamage(error))
            throw;
        Recover(error.what());
    }
    if (isLogMissing && _hooks.report)
        _hooks.report("backend: " + _file.string() + " was copied or kept without its log, " +
                      _file.filename().string() + "-wal, so what was saved last is missing. Copy the whole folder.");
}

Database::~Database() {
    const std::unique_lock alone(_users, std::try_to_lock);
    if (alone && _connection)
        WalMarker::Remove(_connection.get());
    Close();
    if (alone && std::filesystem::exists(_file))
        WalMarker::LeaveEmptyLog(_file);
}

std::unique_lock<FileLock> Database::TakeAlone(const std::string& reason) {
    std::unique_lock alone(_users, std::try_to_lock);
    if (!alone)
        throw DataInUseError(reason + "; another program uses " + _file.string() + ": stop it first");
    return alone;
}

void Database::Open() {
    Connect();
    std::unique_lock<FileLock> alone;
    if (const int64_t version = Version(); version > 0 && version < Schema::Latest())
        alone = TakeAlone("the data is of an older version");
    Migrate();
    WalMarker::Set(_connection.get());
    _disk.Open(Beside("-wal"));
    Recovery::Link(_file);
}

void Database::Connect() {
    MakePrivate(_file);
    sqlite3* connection = nullptr;
    const int flags = SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE | SQLITE_OPEN_NOMUTEX;
    const int result = sqlite3_open_v2(_file.c_str(), &connection, flags, nullptr);
    _connection.reset(connection);
    _sizedChanges = -1;
    if (result != SQLITE_OK)
        Fail(connection);

    sqlite3_create_function(connection, "lower", 1, SQLITE_UTF8 | SQLITE_DETERMINISTIC, nullptr, Lower, nullptr,
                            nullptr);
    sqlite3_busy_timeout(connection, BusyMilliseconds);
    Execute(connection, "PRAGMA foreign_keys = ON");
    Execute(connection, "PRAGMA cache_size = -32000"); // in kB
    Execute(connection, "PRAGMA journal_mode = WAL");
    Execute(connection, "PRAGMA synchronous = NORMAL"); // SQLite itself doesn't flush the log: WaitForDisk() does
}

void Database::Close() {
    for (auto& [sql, statement] : _statements)
        statement.reset();
    _connection.reset();
}

void Database::Transaction(const std::function<void()>& work) {
    WaitForDisk(Write(work));
}

uint64_t Database::Write(const std::function<void()>& work) {
    const std::lock_guard lock(_mutex);
    if (!_connection)
        Open(); // opens the file again after a failed recovery, for example when the disk was full
    const int64_t before = sqlite3_total_changes64(_connection.get());
    try {
        Attempt(work);
    } catch (const DatabaseError& error) {
        if (!IsDamage(error))
            throw;
        Recover(error.what());
        Attempt(work);
    }
    return sqlite3_total_changes64(_connection.get()) != before ? _disk.Note() : 0;
}

bool Database::TransactionAlone(const std::function<void()>& work) {
    const std::unique_lock alone(_users, std::try_to_lock);
    if (alone)
        Transaction(work);
    return alone.owns_lock();
}

void Database::Attempt(const std::function<void()>& work) {
    Execute(_connection.get(), "BEGIN IMMEDIATE");
    try {
        _sizeBefore = Size();
        work();
        Execute(_connection.get(), "COMMIT");
    } catch (...) {
        // Ignores errors, because SQLite may have rolled back already.
        sqlite3_exec(_connection.get(), "ROLLBACK", nullptr, nullptr, nullptr);
        _sizedChanges = -1;
        throw;
    }
}

// Cached until the next change, because most requests only read.
int64_t Database::Size() {
    constexpr int64_t PageSize = 4096;
    const int64_t changes = sqlite3_total_changes64(_connection.get());
    if (changes != _sizedChanges) {
        Rows pages = Select("PRAGMA page_count");
        Rows unused = Select("PRAGMA freelist_count");
        pages.Next();
        unused.Next();
        _size = (pages.Integer(0) - unused.Integer(0)) * PageSize;
        _sizedChanges = changes;
    }
    return _size;
}

void Database::BackUp(const std::function<bool()>& isWanted) {
    FileLock copying(Beside(".copy.lock"));
    const std::lock_guard onlyOne(copying); // one backup at a time, among all programs
    NumberCopy();
    int recoveries = 0;
    {
        const std::lock_guard lock(_mutex);
        recoveries = _recoveries;
    }
    const std::filesystem::path fresh = Beside(".copy.new");
    const DatabaseRecovery::Copied copied = DatabaseRecovery::MakeCopy(_file, fresh, isWanted);

    const std::lock_guard lock(_mutex);
    // Discards the copy if it is incomplete, or if a recovery has made a newer backup meanwhile.
    if (recoveries != _recoveries || copied == DatabaseRecovery::Copied::GivenUp)
        std::filesystem::remove(fresh);
    else if (copied == DatabaseRecovery::Copied::Whole)
        std::filesystem::rename(fresh, Beside(".copy"));
    else if (_hooks.refill)
        Recover("damage showed when it was copied");
}

// Numbers the backups, so that a later one has a higher number. If the last backup is newer than the file, an
// administrator has restored an old file: then that backup is kept under another name.
void Database::NumberCopy() {
    const std::filesystem::path copy = Beside(".copy");
    const int64_t last = DatabaseRecovery::NumberOfCopy(copy);
    int64_t own = 0;
    Transaction([&] {
        Rows rows = Select("SELECT max(number) FROM copies");
        rows.Next();
        own = rows.Integer(0);
        Run("INSERT INTO copies (number) VALUES (?)", std::max(own, last) + 1);
        Run("DELETE FROM copies WHERE number <= ?", std::max(own, last));
    });
    if (own >= last)
        return;
    const std::filesystem::path kept = Files::FreeNameBeside(_file, "newer");
    std::filesystem::rename(copy, kept);
    if (_hooks.report)
        _hooks.report("backend: " + _file.string() + " is older than its last copy, which is kept as " + kept.string());
}

std::filesystem::path Database::DamagedFile() {
    const std::lock_guard lock(_mutex);
    return _damagedFile;
}

// Whether a damaged file caused the error. Errors with a type of their own, such as FullDiskError, have other causes.
// For a plain DatabaseError, checks the whole file, which takes long for much data.
bool Database::IsDamage(const DatabaseError& error) const {
    return _hooks.refill && typeid(error) == typeid(DatabaseError) && DatabaseRecovery::IsDamaged(_file);
}

void Database::Recover(const std::string& reason) {
    const auto alone = TakeAlone(reason);
    ++_recoveries;
    if (_connection) // keeps SQLite from writing the log into the damaged file
        sqlite3_db_config(_connection.get(), SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, 1, nullptr);
    Close();
    const Recovery::Outcome outcome = Recovery::Run(_file, _hooks.refill);
    Open();

    std::string told = "backend: " + _file.string() + " was damaged: " + reason + ". ";
    if (!outcome.damagedFile.empty()) {
        _damagedFile = outcome.damagedFile;
        told += "It is kept as " + _damagedFile.string() + "; ";
    }
    _hooks.report(told + std::to_string(outcome.records) + " records could be carried over, " +
                  std::to_string(outcome.recordsFromCopy) + " of them from the last copy.");
}

void Database::Pause(const std::function<void()>& slowWork) {
    assert(!IsReading(_connection.get()));
    const int64_t growth = Growth();
    Execute(_connection.get(), "COMMIT");
    _mutex.unlock();
    std::exception_ptr failure;
    try {
        slowWork();
    } catch (...) {
        failure = std::current_exception();
    }
    _mutex.lock();
    Execute(_connection.get(), "BEGIN IMMEDIATE");
    _sizeBefore = Size() - growth;
    if (failure)
        std::rethrow_exception(failure);
}

// Sleeps for a moment, so that a waiting thread gets the lock. Otherwise this thread would usually take it again first.
void Database::Yield() {
    Pause([this] {
        // Waits for the disk here. Otherwise the next short transaction would also wait for what this long job has
        // written.
        _disk.Wait(_disk.Note());
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    });
}

Rows Database::Prepare(Sql sql) {
    Rows::Statement& home = _statements.try_emplace(sql.Text(), nullptr, sqlite3_finalize).first->second;
    Rows::Statement statement = std::exchange(home, Rows::Statement(nullptr, sqlite3_finalize));
    if (!statement) {
        sqlite3_stmt* prepared = nullptr;
        if (sqlite3_prepare_v3(_connection.get(), sql.Text(), -1, SQLITE_PREPARE_PERSISTENT, &prepared, nullptr) !=
            SQLITE_OK)
            Fail(_connection.get());
        statement.reset(prepared);
    }
    return Rows(home, std::move(statement));
}

int Database::ChangedRows() const {
    return sqlite3_changes(_connection.get());
}

int64_t Database::Version() {
    Rows rows = Select("PRAGMA user_version");
    rows.Next();
    return rows.Integer(0);
}

void Database::Migrate() {
    const int64_t version = Version();
    if (version > Schema::Latest())
        throw NewerDataError();
    if (version > 0 && version < Schema::First)
        throw OlderDataError();

    for (int64_t next = std::max(version + 1, Schema::First); next <= Schema::Latest(); ++next) {
        Attempt([&] {
            if (Version() >= next) // another program has migrated the file meanwhile
                return;
            Execute(_connection.get(), Schema::StepTo(next));
            Execute(_connection.get(), ("PRAGMA user_version = " + std::to_string(next)).c_str());
        });
    }
}

} // namespace warren
