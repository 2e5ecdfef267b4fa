#include "server/Database.h"

#include "core/StringExtensions.h"
#include "server/Schema.h"

#include <exception>
#include <sqlite3.h>
#include <utility>

namespace warren {

namespace {

constexpr int BusyMilliseconds = 5000; // another program may look into the same file

[[noreturn]] void Fail(sqlite3* connection) {
    if (!connection)
        throw DatabaseError("no memory for the database");
    const int code = sqlite3_errcode(connection);
    throw DatabaseError(sqlite3_errmsg(connection), code == SQLITE_CORRUPT || code == SQLITE_NOTADB);
}

void Execute(sqlite3* connection, const char* sql) {
    if (sqlite3_exec(connection, sql, nullptr, nullptr, nullptr) != SQLITE_OK)
        Fail(connection);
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

Database::Database(const std::filesystem::path& file) : _connection(nullptr, sqlite3_close) {
    sqlite3* connection = nullptr;
    const int flags = SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE | SQLITE_OPEN_NOMUTEX;
    const int result = sqlite3_open_v2(file.c_str(), &connection, flags, nullptr);
    _connection.reset(connection);
    if (result != SQLITE_OK)
        Fail(connection);

    sqlite3_create_function(connection, "lower", 1, SQLITE_UTF8 | SQLITE_DETERMINISTIC, nullptr, Lower, nullptr,
                            nullptr);
    sqlite3_busy_timeout(connection, BusyMilliseconds);
    Execute(connection, "PRAGMA journal_mode = WAL");
    Execute(connection, "PRAGMA synchronous = FULL"); // what the player was told is saved survives a power cut, too
    Execute(connection, "PRAGMA foreign_keys = ON");
    Migrate();
}

Database::~Database() = default;

void Database::Transaction(const std::function<void()>& work) {
    const std::lock_guard lock(_mutex);
    Execute(_connection.get(), "BEGIN IMMEDIATE");
    try {
        work();
        Execute(_connection.get(), "COMMIT");
    } catch (...) {
        sqlite3_exec(_connection.get(), "ROLLBACK", nullptr, nullptr, nullptr); // SQLite may have done it already
        throw;
    }
}

void Database::Pause(const std::function<void()>& work) {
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
    if (failure)
        std::rethrow_exception(failure);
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

void Database::Migrate() {
    int64_t version = 0;
    Transaction([&] {
        Rows rows = Select("PRAGMA user_version");
        rows.Next();
        version = rows.Integer(0);
    });
    const auto steps = Schema::Steps();
    if (version > static_cast<int64_t>(steps.size()))
        throw DatabaseError("the data was written by a newer version of the program");

    for (auto step = static_cast<size_t>(version); step < steps.size(); ++step) {
        Transaction([&] {
            Execute(_connection.get(), steps[step]);
            Execute(_connection.get(), ("PRAGMA user_version = " + std::to_string(step + 1)).c_str());
        });
    }
}

} // namespace warren
