#include "server/Database.h"

#include "core/StringExtensions.h"
#include "engine/Files.h"
#include "server/LogMark.h"
#include "server/PrivateFile.h"
#include "server/Salvage.h"
#include "server/Schema.h"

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

constexpr int BusyMilliseconds = 5000; // another program may look into the same file

// What the system said last about the log, to which all is written first.
std::error_code ErrorOfLog(sqlite3* connection) {
    sqlite3_file* log = nullptr;
    int error = 0;
    if (sqlite3_file_control(connection, nullptr, SQLITE_FCNTL_JOURNAL_POINTER, &log) == SQLITE_OK && log->pMethods)
        log->pMethods->xFileControl(log, SQLITE_FCNTL_LAST_ERRNO, &error);
    return {error, std::generic_category()};
}

// A quota is no full disk to SQLite.
bool IsForWantOfRoom(sqlite3* connection) {
    return sqlite3_errcode(connection) == SQLITE_FULL || (sqlite3_extended_errcode(connection) == SQLITE_IOERR_WRITE &&
                                                          Files::IsForWantOfRoom(ErrorOfLog(connection)));
}

[[noreturn]] void Fail(sqlite3* connection) {
    if (!connection)
        throw DatabaseError("no memory for the database");
    if (IsForWantOfRoom(connection))
        throw FullDiskError(sqlite3_errmsg(connection));
    throw DatabaseError(sqlite3_errmsg(connection));
}

void Execute(sqlite3* connection, const char* sql) {
    if (sqlite3_exec(connection, sql, nullptr, nullptr, nullptr) != SQLITE_OK)
        Fail(connection);
}

bool HasContent(const std::filesystem::path& file) {
    std::error_code none;
    const uintmax_t size = std::filesystem::file_size(file, none);
    return !none && size > 0;
}

// A second name, or, where the disk has no such thing, a second file.
void KeepAs(const std::filesystem::path& name, const std::filesystem::path& file) {
    std::error_code none;
    std::filesystem::remove(name, none);
    std::filesystem::create_hard_link(file, name, none);
    if (none)
        std::filesystem::copy_file(file, name);
}

[[maybe_unused]] bool IsReading(sqlite3* connection) {
    sqlite3_stmt* statement = nullptr;
    while ((statement = sqlite3_next_stmt(connection, statement))) {
        if (sqlite3_stmt_busy(statement))
            return true;
    }
    return false;
}

// SQLite's own `lower` knows English letters only.
void Lower(sqlite3_context* context, int, sqlite3_value** values) {
    const auto* text = reinterpret_cast<const char*>(sqlite3_value_text(values[0]));
    if (!text)
        return; // absent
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

Database::Database(const std::filesystem::path& file, Care care)
    : _file(file), _care(std::move(care)), _users(Beside(".lock")), _connection(nullptr, sqlite3_close_v2) {
    if (std::filesystem::exists(Beside(".rescued"))) { // the program was killed before all was in its place
        const auto alone = TakeAlone("it was rescued");
        TakeRescued();
    }
    const bool isLogMissing = IsLogMissing();
    const bool isGone = !HasContent(file) && (HasContent(Beside(".link")) || HasContent(Beside(".copy")));
    try {
        if (isGone && _care.refill)
            Rescue("there is nothing in it"); // to SQLite that is a new one
        else if (_care.refill && IsLogDamaged())
            Rescue("its log has lost a page");
        else
            Open();
    } catch (const DatabaseError& error) {
        if (!IsDamage(error))
            throw;
        Rescue(error.what());
    }
    if (isLogMissing && _care.report)
        _care.report("backend: " + _file.string() + " was copied or kept without its log, " +
                     _file.filename().string() + "-wal, so what was saved last is missing. Copy the whole folder.");
}

Database::~Database() {
    const std::unique_lock alone(_users, std::try_to_lock);
    if (alone && _connection)
        LogMark::Remove(_connection.get());
    Close();
    if (alone && std::filesystem::exists(_file))
        LogMark::LeaveEmptyLog(_file);
}

// To look for it takes long with much data. Whatever has an error of its own is none.
bool Database::IsDamage(const DatabaseError& error) const {
    return _care.refill && typeid(error) == typeid(DatabaseError) && Salvage::IsDamaged(_file);
}

std::unique_lock<FileLock> Database::TakeAlone(const std::string& reason) {
    std::unique_lock alone(_users, std::try_to_lock);
    if (!alone)
        throw DataInUseError(reason + "; another program uses " + _file.string() + ": stop it first");
    return alone;
}

// While another program writes there it only looks so.
bool Database::IsLogDamaged() {
    const std::unique_lock alone(_users, std::try_to_lock);
    return alone && Salvage::IsLogDamaged(_file);
}

bool Database::IsLogMissing() {
    const std::unique_lock alone(_users, std::try_to_lock);
    return alone && LogMark::IsLogMissing(_file);
}

void Database::Open() {
    Connect(_file);
    Execute(_connection.get(), "PRAGMA journal_mode = WAL");
    Execute(_connection.get(), "PRAGMA synchronous = NORMAL"); // keeps the file whole; for the rest see Transaction
    const int64_t version = Version();
    std::unique_lock<FileLock> alone;
    if (version > 0 && version < Schema::Latest())
        alone = TakeAlone("the data is of an older version");
    Migrate();
    LogMark::Set(_connection.get());
    _disk.Open(Beside("-wal"));
    LinkFile();
}

void Database::Connect(const std::filesystem::path& file) {
    MakePrivate(file);
    sqlite3* connection = nullptr;
    const int flags = SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE | SQLITE_OPEN_NOMUTEX;
    const int result = sqlite3_open_v2(file.c_str(), &connection, flags, nullptr);
    _connection.reset(connection);
    _sizedChanges = -1;
    if (result != SQLITE_OK)
        Fail(connection);

    sqlite3_create_function(connection, "lower", 1, SQLITE_UTF8 | SQLITE_DETERMINISTIC, nullptr, Lower, nullptr,
                            nullptr);
    sqlite3_busy_timeout(connection, BusyMilliseconds);
    Execute(connection, "PRAGMA foreign_keys = ON");
    Execute(connection, "PRAGMA cache_size = -32000"); // in kB: everybody asks for the same levels
}

// Whoever removes the file removes only one of its names. The copy is older, and the log begins anew now and then.
void Database::LinkFile() {
    const std::filesystem::path link = Beside(".link");
    std::error_code none; // not every disk has second names
    if (std::filesystem::equivalent(_file, link, none))
        return;
    std::filesystem::remove(link, none);
    std::filesystem::create_hard_link(_file, link, none);
}

void Database::Close() {
    for (auto& [sql, statement] : _statements)
        statement.reset();
    _connection.reset();
}

// What a player was told is saved survives a power cut, too. Others go on while he waits for the disk.
void Database::Transaction(const std::function<void()>& work) {
    WaitForDisk(Write(work));
}

uint64_t Database::Write(const std::function<void()>& work) {
    const std::lock_guard lock(_mutex);
    if (!_connection)
        Open(); // a rescue has failed, for want of room say
    const int64_t before = sqlite3_total_changes64(_connection.get());
    try {
        Attempt(work);
    } catch (const DatabaseError& error) {
        if (!IsDamage(error))
            throw;
        Rescue(error.what());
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
        sqlite3_exec(_connection.get(), "ROLLBACK", nullptr, nullptr, nullptr); // SQLite may have done it already
        _sizedChanges = -1;
        throw;
    }
}

// Only a change can change it, and most calls change nothing.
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

void Database::KeepCopy(const std::function<bool()>& isWanted) {
    FileLock copying(Beside(".copy.lock"));
    const std::lock_guard onlyOne(copying); // of all threads and programs
    NumberCopy();
    int outdated = 0;
    {
        const std::lock_guard lock(_mutex);
        outdated = _copiesOutdated;
    }
    const std::filesystem::path fresh = Beside(".copy.new");
    const Salvage::Copied copied = Salvage::MakeCopy(_file, fresh, isWanted);

    const std::lock_guard lock(_mutex);
    if (outdated != _copiesOutdated || copied == Salvage::Copied::GivenUp)
        std::filesystem::remove(fresh);
    else if (copied == Salvage::Copied::Whole)
        std::filesystem::rename(fresh, Beside(".copy"));
    else if (_care.refill)
        Rescue("damage showed when it was copied");
}

// Somebody may have put back an older file. What is only in the last copy stays then.
void Database::NumberCopy() {
    const std::filesystem::path copy = Beside(".copy");
    const int64_t last = Salvage::NumberOfCopy(copy);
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
    if (_care.report)
        _care.report("backend: " + _file.string() + " is older than its last copy, which is kept as " + kept.string());
}

std::filesystem::path Database::DamagedFile() {
    const std::lock_guard lock(_mutex);
    return _damagedFile;
}

// Whatever happens to the program: it begins with what it had, until all that could be saved is in one new file.
void Database::Rescue(const std::string& reason) {
    const auto alone = TakeAlone(reason);
    ++_copiesOutdated;
    if (_connection)
        sqlite3_db_config(_connection.get(), SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, 1, nullptr);
    Close();
    const std::filesystem::path fresh = Beside(".new");
    const Salvage::Result saved = Salvage::CarryOver(OldFile(), Beside("-wal"), Beside(".copy"), fresh);
    Refill(fresh);

    const bool isThere = HasContent(_file);
    const std::filesystem::path damaged = Files::FreeNameBeside(_file, "damaged");
    if (isThere)
        KeepAs(damaged, _file);
    if (HasContent(Beside("-wal")))
        KeepAs(damaged.string() + "-wal", Beside("-wal"));
    std::filesystem::rename(fresh, Beside(".rescued"));
    TakeRescued();
    Open();

    std::string told = "backend: " + _file.string() + " was damaged: " + reason + ". ";
    if (isThere) {
        _damagedFile = damaged;
        told += "It is kept as " + damaged.string() + "; ";
    }
    _care.report(told + std::to_string(saved.records) + " records could be carried over, " +
                 std::to_string(saved.fromCopy) + " of them from the last copy.");
}

// Without it the log still tells what has changed lately.
std::filesystem::path Database::OldFile() const {
    for (const char* ending : {"", ".link"}) {
        if (HasContent(Beside(ending)))
            return Beside(ending);
    }
    return Beside(".copy");
}

// With what ships with the program.
void Database::Refill(const std::filesystem::path& file) {
    try {
        Connect(file);
        Migrate();
        Attempt([this] {
            _care.refill(*this);
            RemoveOrphans();
        });
    } catch (...) {
        Close();
        throw;
    }
    Close();
}

// Puts what was rescued into its place, and can begin again at each point.
void Database::TakeRescued() {
    // A log fits only the copy of its own file, should that be gone next. Another copy may be in the making meanwhile.
    std::filesystem::copy_file(Beside(".rescued"), Beside(".new.copy"),
                               std::filesystem::copy_options::overwrite_existing);
    std::filesystem::rename(Beside(".new.copy"), Beside(".copy"));
    std::filesystem::remove(Beside("-wal"));
    std::filesystem::remove(Beside("-shm"));
    std::filesystem::rename(Beside(".rescued"), _file);
}

// What belongs to lost players, levels and the like.
void Database::RemoveOrphans() {
    std::vector<std::string> removals;
    {
        Rows rows = Select(R"(
            SELECT iif(link.on_delete = 'CASCADE', 'DELETE FROM ' || child.name,
                       'UPDATE ' || child.name || ' SET ' || link."from" || ' = NULL') ||
                   ' WHERE ' || link."from" || ' NOT IN (SELECT ' || coalesce(link."to", 'id') || ' FROM ' || link."table" || ')'
            FROM pragma_table_list child, pragma_foreign_key_list(child.name) link WHERE child.schema = 'main')");
        while (rows.Next())
            removals.push_back(rows.Text(0));
    }
    for (const std::string& removal : removals)
        Execute(_connection.get(), removal.c_str());
}

void Database::Pause(const std::function<void()>& work) {
    assert(!IsReading(_connection.get()));
    const int64_t growth = Growth();
    Execute(_connection.get(), "COMMIT");
    _mutex.unlock();
    std::exception_ptr failure;
    try {
        work();
    } catch (...) {
        failure = std::current_exception();
    }
    _mutex.lock();
    Execute(_connection.get(), "BEGIN IMMEDIATE");
    _sizeBefore = Size() - growth;
    if (failure)
        std::rethrow_exception(failure);
}

// Whoever takes the lock again at once gets it before those who have to wake up.
void Database::Rest() {
    Pause([this] {
        WaitForDisk();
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

// Another program may begin with the same new file.
void Database::Migrate() {
    const int64_t version = Version();
    if (version > Schema::Latest())
        throw NewerDataError();
    if (version > 0 && version < Schema::First)
        throw OlderDataError();

    for (int64_t next = std::max(version + 1, Schema::First); next <= Schema::Latest(); ++next) {
        Attempt([&] {
            if (Version() >= next)
                return;
            Execute(_connection.get(), Schema::StepTo(next));
            Execute(_connection.get(), ("PRAGMA user_version = " + std::to_string(next)).c_str());
        });
    }
}

} // namespace warren
