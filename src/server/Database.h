#pragma once

#include "engine/TextMap.h"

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
    explicit DatabaseError(const std::string& reason, bool damaged = false)
        : runtime_error(reason), isDamaged(damaged) {}
    bool isDamaged; // the file is no database, or no longer one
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
    // Throws what all members throw: a DatabaseError.
    explicit Database(const std::filesystem::path& file);
    ~Database();

    // All that `work` does, or, when it throws, nothing. Everything below is called from inside.
    void Transaction(const std::function<void()>& work);

    // Lets others in while slow work runs that needs no data. What was changed before stays, whatever follows.
    void Pause(const std::function<void()>& work);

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
    void Migrate();

    std::unique_ptr<sqlite3, int (*)(sqlite3*)> _connection;
    TextMap<Rows::Statement> _statements;
    std::mutex _mutex;
};

} // namespace warren
