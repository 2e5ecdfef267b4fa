#include "server/DatabaseRecovery.h"

#include "server/Database.h"
#include "server/PrivateFile.h"
#include "server/Schema.h"
#include "server/TableReader.h"
#include "server/WalMarker.h"

#include <algorithm>
#include <array>
#include <map>
#include <memory>
#include <nlohmann/json.hpp>
#include <sqlite3.h>
#include <string>
#include <string_view>
#include <vector>

namespace warren::DatabaseRecovery {

namespace {

constexpr int BusyMilliseconds = 5000;

using Connection = std::unique_ptr<sqlite3, int (*)(sqlite3*)>;
using Statement = std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)>;

// Tables that aren't restored from the backup. Otherwise players who have logged out after the backup would be logged
// in again, and links to e-mail addresses that players have given up would work again.
constexpr std::array<std::string_view, 2> NotFromCopy = {"sessions", "letters"};

Connection Open(const std::filesystem::path& file, int flags) {
    sqlite3* connection = nullptr;
    sqlite3_open_v2(file.c_str(), &connection, flags, nullptr);
    // Keeps SQLite from writing the log into the file, so that a damaged file stays as it is.
    sqlite3_db_config(connection, SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, 1, nullptr);
    return Connection(connection, sqlite3_close);
}

// Creates an empty database. Removes what an interrupted attempt may have left.
Connection Create(const std::filesystem::path& file) {
    std::filesystem::remove(file);
    std::filesystem::remove(file.string() + "-journal");
    MakePrivate(file);
    return Open(file, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE);
}

// Null if a table that the statement needs is lost.
Statement Prepare(const Connection& connection, const std::string& sql) {
    sqlite3_stmt* statement = nullptr;
    sqlite3_prepare_v2(connection.get(), sql.c_str(), -1, &statement, nullptr);
    return Statement(statement, sqlite3_finalize);
}

std::string_view Text(const Statement& row, int column) {
    const unsigned char* text = sqlite3_column_text(row.get(), column);
    const auto size = static_cast<size_t>(sqlite3_column_bytes(row.get(), column));
    return text ? std::string_view(reinterpret_cast<const char*>(text), size) : std::string_view();
}

struct Table {
    std::string name;
    std::vector<std::string> columns; // in the order in which they are stored
    std::string number;               // name of the column that is an alias of the rowid; mostly empty
    bool hasNumbers = false;
};

std::vector<Table> TablesOf(const Connection& data) {
    std::vector<Table> tables;
    const Statement names =
        Prepare(data, "SELECT name, wr FROM pragma_table_list "
                      "WHERE schema = 'main' AND type = 'table' AND name NOT LIKE 'sqlite_%' ORDER BY name");
    while (names && sqlite3_step(names.get()) == SQLITE_ROW) {
        Table& table = tables.emplace_back();
        table.name = Text(names, 0);
        table.hasNumbers = sqlite3_column_int(names.get(), 1) == 0;
        // Lists the columns in the order in which they are stored. Tables without rowids store the primary key first.
        const Statement columns = Prepare(data, "SELECT name, pk, type FROM pragma_table_info('" + table.name + "')" +
                                                    (table.hasNumbers ? "" : " ORDER BY pk = 0, pk, cid"));
        while (columns && sqlite3_step(columns.get()) == SQLITE_ROW) {
            table.columns.emplace_back(Text(columns, 0));
            if (table.hasNumbers && sqlite3_column_int(columns.get(), 1) > 0 && Text(columns, 2) == "INTEGER")
                table.number = table.columns.back();
        }
    }
    return tables;
}

// Whether a column with this name holds JSON.
bool IsJson(std::string_view table, std::string_view column) {
    constexpr std::array<std::string_view, 6> Names = {"json", "published", "shipped", "data", "appData", "memory"};
    return std::ranges::find(Names, column) != Names.end() || (table == "users" && column == "user");
}

// Whether all rows can be read, and all JSON in them is valid, which SQLite doesn't check. Also returns false if
// `isWanted` ends the check.
bool IsWhole(const Connection& data, const Table& table, const IsWanted& isWanted) {
    const Statement row = Prepare(data, "SELECT * FROM " + table.name + " NOT INDEXED");
    if (!row)
        return false;
    int result = 0;
    while ((result = sqlite3_step(row.get())) == SQLITE_ROW) {
        if (isWanted && !isWanted())
            return false;
        for (int column = 0; column < sqlite3_column_count(row.get()); ++column) {
            if (sqlite3_column_type(row.get(), column) == SQLITE_TEXT &&
                IsJson(table.name, sqlite3_column_name(row.get(), column)) &&
                !nlohmann::json::accept(Text(row, column)))
                return false;
        }
    }
    return result == SQLITE_DONE;
}

// Whether the text has control characters. In columns without JSON, they are a sign of damage, because the server never
// stores any there.
bool HasControls(std::string_view text) {
    return std::ranges::any_of(text, [](unsigned char letter) { return letter < ' '; });
}

// Inserts rows into a table, except for those that it already has.
class Filler {
public:
    Filler(const Connection& data, const Table& table) : _data(data), _table(table) {}

    // Returns false if the row is damaged. Adds the number of inserted rows to `count`.
    bool Put(const TableReader::Row& row, int64_t& count);

private:
    Statement& InsertOf(size_t columns);

    const Connection& _data;
    const Table& _table;
    // INSERT statements by their number of values. Rows that were stored before a column was added have fewer values.
    std::map<size_t, Statement> _insertBySize;
};

bool Filler::Put(const TableReader::Row& row, int64_t& count) {
    if (row.values.size() > _table.columns.size())
        return false;
    const Statement& insert = InsertOf(row.values.size());
    int place = 0;
    if (_table.hasNumbers)
        sqlite3_bind_int64(insert.get(), ++place, row.number);
    for (size_t i = 0; i < row.values.size(); ++i) {
        if (_table.columns[i] == _table.number)
            continue;
        ++place;
        if (const auto* text = std::get_if<std::string>(&row.values[i])) {
            if (IsJson(_table.name, _table.columns[i]) ? !nlohmann::json::accept(*text) : HasControls(*text))
                return false;
            sqlite3_bind_text64(insert.get(), place, text->data(), text->size(), SQLITE_STATIC, SQLITE_UTF8);
        } else if (const auto* number = std::get_if<int64_t>(&row.values[i])) {
            sqlite3_bind_int64(insert.get(), place, *number);
        } else {
            sqlite3_bind_null(insert.get(), place);
        }
    }
    if (sqlite3_step(insert.get()) == SQLITE_DONE)
        count += sqlite3_changes(_data.get());
    sqlite3_reset(insert.get());
    return true;
}

Statement& Filler::InsertOf(size_t columns) {
    const auto known = _insertBySize.find(columns);
    if (known != _insertBySize.end())
        return known->second;
    std::string names = _table.hasNumbers ? "rowid" : "";
    std::string values = _table.hasNumbers ? "?" : "";
    for (size_t i = 0; i < columns; ++i) {
        if (_table.columns[i] == _table.number)
            continue;
        names += (names.empty() ? "" : ", ") + _table.columns[i];
        values += values.empty() ? "?" : ", ?";
    }
    const std::string sql = "INSERT OR IGNORE INTO " + _table.name + " (" + names + ") VALUES (" + values + ")";
    return _insertBySize.emplace(columns, Prepare(_data, sql)).first->second;
}

using PageByTable = std::map<std::string, uint32_t>; // the first page of each table

// Copies the rows of a table. Returns false if rows are missing or damaged.
bool CopyRows(const TableReader& from, const PageByTable& pages, const Connection& to, const Table& table,
              int64_t& count) {
    const auto page = pages.find(table.name);
    if (page == pages.end())
        return false;
    Filler filler(to, table);
    bool areRowsWhole = true;
    const bool areAllRead = from.ForEachRow(
        page->second, [&](const TableReader::Row& row) { areRowsWhole = filler.Put(row, count) && areRowsWhole; });
    return areRowsWhole && areAllRead;
}

void Execute(const Connection& connection, const std::string& sql) {
    if (sqlite3_exec(connection.get(), sql.c_str(), nullptr, nullptr, nullptr) != SQLITE_OK)
        throw DatabaseError(sqlite3_errmsg(connection.get()));
}

// Copies the whole database. Returns false if `isWanted` has ended the copying.
bool CopyPages(const Connection& from, const Connection& to, const IsWanted& isWanted) {
    constexpr int PagesPerStep = 4000;
    // Keeps one snapshot. Otherwise each change by another program would restart the backup.
    Execute(from, "BEGIN; SELECT 1 FROM sqlite_schema");
    sqlite3_backup* backup = sqlite3_backup_init(to.get(), "main", from.get(), "main");
    int result = backup ? SQLITE_OK : SQLITE_ERROR;
    while (result == SQLITE_OK && (!isWanted || isWanted()))
        result = sqlite3_backup_step(backup, PagesPerStep);
    sqlite3_backup_finish(backup);
    if (result != SQLITE_OK && result != SQLITE_DONE)
        throw DatabaseError(sqlite3_errmsg(to.get()));
    return result == SQLITE_DONE;
}

void AskWhileWorking(const Connection& connection, const IsWanted& isWanted) {
    constexpr int Steps = 100'000;
    const auto ask = [](void* wanted) { return (*static_cast<const IsWanted*>(wanted))() ? 0 : 1; };
    if (isWanted)
        sqlite3_progress_handler(connection.get(), Steps, ask, const_cast<IsWanted*>(&isWanted));
}

// Whether the last error was caused by damage. A file that another program has locked isn't damaged, and neither is one
// on a full disk.
bool IsDamage(const Connection& data) {
    constexpr std::array<int, 7> Damage = {SQLITE_CORRUPT,        SQLITE_NOTADB,     SQLITE_ERROR,
                                           SQLITE_IOERR,          SQLITE_IOERR_READ, SQLITE_IOERR_SHORT_READ,
                                           SQLITE_IOERR_CORRUPTFS};
    const int exact = sqlite3_extended_errcode(data.get());
    return std::ranges::find(Damage, (exact & 0xff) == SQLITE_IOERR ? exact : exact & 0xff) != Damage.end();
}

} // namespace

bool IsDamaged(const std::filesystem::path& file, const IsWanted& isWanted) {
    const Connection data = Open(file, SQLITE_OPEN_READWRITE);
    AskWhileWorking(data, isWanted);
    const Statement check = Prepare(data, "PRAGMA integrity_check(1)");
    if (!check || sqlite3_step(check.get()) != SQLITE_ROW)
        return IsDamage(data);
    return Text(check, 0) != "ok" ||
           !std::ranges::all_of(TablesOf(data), [&](const Table& table) { return IsWhole(data, table, isWanted); });
}

Copied MakeCopy(const std::filesystem::path& file, const std::filesystem::path& copy, const IsWanted& isWanted) {
    {
        const Connection data = Open(file, SQLITE_OPEN_READWRITE);
        const Connection target = Create(copy);
        sqlite3_busy_timeout(data.get(), BusyMilliseconds);
        if (!CopyPages(data, target, isWanted))
            return Copied::GivenUp;
        Execute(target, "PRAGMA journal_mode = DELETE"); // leaves a single file, without a write-ahead log
        WalMarker::Remove(target.get());
    }
    const bool isDamaged = IsDamaged(copy, isWanted);
    if (isWanted && !isWanted())
        return Copied::GivenUp;
    return isDamaged ? Copied::Damaged : Copied::Whole;
}

int64_t NumberOfCopy(const std::filesystem::path& copy) {
    if (!std::filesystem::exists(copy))
        return 0;
    const Connection data = Open(copy, SQLITE_OPEN_READONLY);
    const Statement number = Prepare(data, "SELECT max(number) FROM copies");
    return number && sqlite3_step(number.get()) == SQLITE_ROW ? sqlite3_column_int64(number.get(), 0) : 0;
}

bool IsLogDamaged(const std::filesystem::path& file) {
    return WriteAheadLog(file.string() + "-wal").isDamaged;
}

Result CarryOver(const std::filesystem::path& oldFile, const std::filesystem::path& log,
                 const std::filesystem::path& copy, const std::filesystem::path& newFile) {
    const TableReader old(oldFile, log);
    const TableReader earlier(copy);
    const Connection data = Create(newFile);
    int64_t version = old.Version();
    if (version == 0 || version > Schema::Latest())
        version = std::min<int64_t>(earlier.Version(), Schema::Latest());
    if (version > 0 && version < Schema::First)
        throw OlderDataError();
    Execute(data, "BEGIN");
    for (int64_t step = Schema::First; step <= version; ++step)
        Execute(data, Schema::StepTo(step));
    Execute(data, "PRAGMA user_version = " + std::to_string(version));

    const PageByTable earlierPages = earlier.FirstPages();
    PageByTable pages = old.FirstPages();
    // Adds the first pages of tables that can't be found in the old file. Takes their numbers from the backup, because
    // a table's first page never changes.
    pages.insert(earlierPages.begin(), earlierPages.end());
    Result result;
    for (const Table& table : TablesOf(data)) {
        if (!CopyRows(old, pages, data, table, result.records) &&
            std::ranges::find(NotFromCopy, table.name) == NotFromCopy.end())
            CopyRows(earlier, earlierPages, data, table, result.fromCopy);
    }
    Execute(data, "COMMIT");
    result.records += result.fromCopy;
    return result;
}

void RemoveOrphans(const std::filesystem::path& file) {
    const Connection data = Open(file, SQLITE_OPEN_READWRITE);
    Statement links = Prepare(data, R"(
        SELECT group_concat(iif(on_delete = 'CASCADE', 'DELETE FROM ' || child.name,
                                'UPDATE ' || child.name || ' SET ' || "from" || ' = NULL') ||
                            ' WHERE ' || "from" || ' NOT IN (SELECT ' || coalesce("to", 'id') || ' FROM ' || "table" || ')', ';')
        FROM pragma_table_list child, pragma_foreign_key_list(child.name) WHERE child.schema = 'main')");
    sqlite3_step(links.get());
    const std::string removals(Text(links, 0));
    links.reset();
    Execute(data, "PRAGMA foreign_keys = ON; BEGIN; " + removals + "; COMMIT");
    Execute(data, "PRAGMA journal_mode = DELETE"); // leaves a single file, without a write-ahead log
}

} // namespace warren::DatabaseRecovery
