#include "server/Salvage.h"

#include "server/Database.h"
#include "server/Schema.h"

#include <algorithm>
#include <array>
#include <fstream>
#include <memory>
#include <nlohmann/json.hpp>
#include <numeric>
#include <sqlite3.h>
#include <string>
#include <string_view>
#include <vector>

namespace warren::Salvage {

namespace {

using Connection = std::unique_ptr<sqlite3, int (*)(sqlite3*)>;
using Statement = std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)>;

// Whoever has logged out since the copy was made mustn't be let in again.
constexpr std::array<std::string_view, 2> NotFromCopy = {"sessions", "letters"};

Connection Open(const std::filesystem::path& file, int flags) {
    sqlite3* connection = nullptr;
    sqlite3_open_v2(file.c_str(), &connection, flags, nullptr);
    // A damaged file stays as it is, for whoever wants to look into it.
    sqlite3_db_config(connection, SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, 1, nullptr);
    return Connection(connection, sqlite3_close);
}

// What an interrupted attempt may have left is no part of it.
Connection Create(const std::filesystem::path& file) {
    std::filesystem::remove(file);
    std::filesystem::remove(file.string() + "-journal");
    return Open(file, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE);
}

// Null when that much is lost.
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
    std::string columns;
    std::string values; // a question mark for each of them
    std::string order;  // in which its rows lie in the file
};

std::vector<Table> TablesOf(const Connection& data) {
    std::vector<Table> tables;
    const Statement names = Prepare(data, "SELECT name, wr FROM pragma_table_list "
                                          "WHERE schema = 'main' AND type = 'table' AND name NOT LIKE 'sqlite_%'");
    while (names && sqlite3_step(names.get()) == SQLITE_ROW) {
        Table& table = tables.emplace_back();
        table.name = Text(names, 0);
        const bool hasNumbers = sqlite3_column_int(names.get(), 1) == 0;
        table.order = hasNumbers ? "rowid" : "";
        const Statement columns = Prepare(data, "SELECT name, pk, type FROM pragma_table_info('" + table.name + "')");
        bool isNumberNamed = !hasNumbers;
        while (columns && sqlite3_step(columns.get()) == SQLITE_ROW) {
            const std::string name(Text(columns, 0));
            const bool isKey = sqlite3_column_int(columns.get(), 1) > 0;
            isNumberNamed = isNumberNamed || (isKey && Text(columns, 2) == "INTEGER");
            if (isKey && !hasNumbers)
                table.order += (table.order.empty() ? "" : ", ") + name;
            table.columns += (table.columns.empty() ? "" : ", ") + name;
            table.values += table.values.empty() ? "?" : ", ?";
        }
        if (!isNumberNamed) { // the order in which levels were made, say
            table.columns += ", rowid";
            table.values += ", ?";
        }
    }
    return tables;
}

// Some columns hold JSON, by these names.
bool IsJson(std::string_view table, std::string_view column) {
    constexpr std::array<std::string_view, 6> Names = {"json", "published", "shipped", "data", "appData", "memory"};
    return std::ranges::find(Names, column) != Names.end() || (table == "users" && column == "user");
}

bool IsWhole(const Statement& row, const Table& table) {
    for (int column = 0; column < sqlite3_column_count(row.get()); ++column) {
        if (sqlite3_column_type(row.get(), column) != SQLITE_NULL &&
            IsJson(table.name, sqlite3_column_name(row.get(), column)) && !nlohmann::json::accept(Text(row, column)))
            return false;
    }
    return true;
}

// Calls `use` with each row that is whole. False when there were others, or when not all could be reached.
template<class Use> bool ForEachRow(const Connection& data, const Table& table, bool isBackwards, Use use) {
    const Statement row = Prepare(data, "SELECT " + table.columns + " FROM " + table.name + " NOT INDEXED ORDER BY " +
                                            table.order + (isBackwards ? " DESC" : ""));
    if (!row)
        return false;
    bool isWhole = true;
    int result = 0;
    while ((result = sqlite3_step(row.get())) == SQLITE_ROW) {
        if (IsWhole(row, table))
            use(row);
        else
            isWhole = false;
    }
    return isWhole && result == SQLITE_DONE;
}

// Leaves rows alone that are there already. False when something is missing.
bool CopyRows(const Connection& from, const Connection& to, const Table& table, int64_t& count) {
    const Statement insert =
        Prepare(to, "INSERT OR IGNORE INTO " + table.name + " (" + table.columns + ") VALUES (" + table.values + ")");
    const auto copy = [&](const Statement& row) {
        for (int column = 0; column < sqlite3_column_count(row.get()); ++column)
            sqlite3_bind_value(insert.get(), column + 1, sqlite3_column_value(row.get(), column));
        sqlite3_step(insert.get());
        count += sqlite3_changes(to.get());
        sqlite3_reset(insert.get());
    };
    // What lies behind a damaged page is reached from the other end.
    return ForEachRow(from, table, false, copy) || (ForEachRow(from, table, true, copy) && false);
}

void Execute(const Connection& connection, const std::string& sql) {
    if (sqlite3_exec(connection.get(), sql.c_str(), nullptr, nullptr, nullptr) != SQLITE_OK)
        throw DatabaseError(sqlite3_errmsg(connection.get()));
}

// SQLite reads nothing of a file that is shorter than its head says.
class FilledUp {
public:
    explicit FilledUp(const std::filesystem::path& file) : _file(file), _size(std::filesystem::file_size(file)) {
        if (const uintmax_t size = SizeInHead(); size > _size)
            std::filesystem::resize_file(file, size);
    }
    FilledUp(const FilledUp&) = delete;
    ~FilledUp() {
        std::error_code none;
        std::filesystem::resize_file(_file, _size, none);
    }

private:
    uintmax_t SizeInHead() const;

    std::filesystem::path _file;
    uintmax_t _size;
};

uintmax_t FilledUp::SizeInHead() const {
    constexpr std::string_view Magic = "SQLite format 3";
    std::array<unsigned char, 32> head{};
    std::ifstream(_file, std::ios::binary).read(reinterpret_cast<char*>(head.data()), head.size());
    if (!std::equal(Magic.begin(), Magic.end(), head.begin()))
        return 0;
    const auto number = [&head](size_t begin, size_t count) {
        return std::accumulate(head.begin() + begin, head.begin() + begin + count, uintmax_t(0),
                               [](uintmax_t sum, unsigned char byte) { return sum * 256 + byte; });
    };
    return number(16, 2) * number(28, 4); // a page, and how many there are
}

// Another program that holds the file is no damage, and neither is a full disk.
bool IsDamage(const Connection& data) {
    const int code = sqlite3_errcode(data.get());
    return code == SQLITE_CORRUPT || code == SQLITE_NOTADB || code == SQLITE_IOERR || code == SQLITE_ERROR;
}

size_t VersionOf(const Connection& data) {
    const Statement version = Prepare(data, "PRAGMA user_version");
    return version && sqlite3_step(version.get()) == SQLITE_ROW
               ? static_cast<size_t>(sqlite3_column_int64(version.get(), 0))
               : 0;
}

} // namespace

bool IsDamaged(const std::filesystem::path& file) {
    const Connection data = Open(file, SQLITE_OPEN_READWRITE);
    const Statement check = Prepare(data, "PRAGMA integrity_check(1)");
    if (!check || sqlite3_step(check.get()) != SQLITE_ROW)
        return IsDamage(data);
    return Text(check, 0) != "ok" || !std::ranges::all_of(TablesOf(data), [&data](const Table& table) {
               return ForEachRow(data, table, false, [](const Statement&) {});
           });
}

bool KeepCopy(sqlite3* data, const std::filesystem::path& copy) {
    std::filesystem::path fresh = copy;
    fresh += ".new";
    {
        const Connection target = Create(fresh);
        sqlite3_backup* backup = sqlite3_backup_init(target.get(), "main", data, "main");
        const bool isWhole = backup && sqlite3_backup_step(backup, -1) == SQLITE_DONE;
        if (sqlite3_backup_finish(backup) != SQLITE_OK || !isWhole)
            throw DatabaseError(sqlite3_errmsg(target.get()));
        Execute(target, "PRAGMA journal_mode = DELETE"); // one file is easier to keep than three
    }
    if (IsDamaged(fresh))
        return false;
    std::filesystem::rename(fresh, copy);
    return true;
}

Result CarryOver(const std::filesystem::path& damaged, const std::filesystem::path& copy,
                 const std::filesystem::path& newFile) {
    const FilledUp whole(damaged);
    const Connection old = Open(damaged, SQLITE_OPEN_READWRITE);
    const Connection earlier = Open(copy, SQLITE_OPEN_READWRITE);
    const Connection data = Create(newFile);
    const auto steps = Schema::Steps();
    size_t version = VersionOf(old);
    if (version == 0 || version > steps.size())
        version = std::min(VersionOf(earlier), steps.size());
    for (size_t step = 0; step < version; ++step)
        Execute(data, steps[step]);
    Execute(data, "PRAGMA user_version = " + std::to_string(version));

    Result result;
    Execute(data, "BEGIN");
    for (const Table& table : TablesOf(data)) {
        if (!CopyRows(old, data, table, result.records) &&
            std::ranges::find(NotFromCopy, table.name) == NotFromCopy.end())
            CopyRows(earlier, data, table, result.fromCopy);
    }
    Execute(data, "COMMIT");
    result.records += result.fromCopy;
    return result;
}

} // namespace warren::Salvage
