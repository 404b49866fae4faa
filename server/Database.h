#pragma once

#include "engine/base/Errors.h"

#include <atomic>
#include <cstdint>
#include <filesystem>
#include <initializer_list>
#include <map>
#include <string>
#include <string_view>
#include <variant>

struct sqlite3;
struct sqlite3_stmt;

namespace server {

// The file cannot be read or written now: the disk is full or broken, or another server uses it.
struct DatabaseError : engine::Error {
    DatabaseError(const std::string& what, bool isDamage = false)
        : Error(what)
        , IsDamage(isDamage)
    {
    }
    bool IsDamage; // Pages of the file are spoilt. Tables that lie elsewhere can still be used.
};

// One file of tables. What is committed outlives the program, however it ends. A power cut takes what was
// committed since Sync was last called, but nothing after the end. Every failure throws.
class Database {
public:
    using Value = std::variant<int64_t, std::string_view>;

    // The rows that a statement found. One at a time for each statement.
    class Rows {
    public:
        explicit Rows(sqlite3_stmt* statement)
            : _statement(statement)
        {
        }
        ~Rows();
        Rows(const Rows&) = delete;
        Rows& operator=(const Rows&) = delete;

        bool Next(); // false after the last one
        int64_t Integer(int column) const;
        std::string Text(int column) const;

    private:
        sqlite3_stmt* _statement;
    };

    // Undone at its end unless it was committed.
    class Transaction {
    public:
        explicit Transaction(Database& database);
        ~Transaction();
        Transaction(const Transaction&) = delete;
        Transaction& operator=(const Transaction&) = delete;

        void Commit();

    private:
        Database* _database;
    };

    // Throws when another program has the file open.
    explicit Database(const std::filesystem::path& file);
    ~Database();
    Database(const Database&) = delete;
    Database& operator=(const Database&) = delete;

    // Each "?" stands for one of the values, in order.
    Rows Find(std::string_view sql, std::initializer_list<Value> values = {});
    void Run(std::string_view sql, std::initializer_list<Value> values = {});
    // Returns the first column of the first row, or 0 when there is none.
    int64_t Number(std::string_view sql, std::initializer_list<Value> values = {});

    // Brings what was committed to the disk, which may take long. Any thread may call it at any time.
    void Sync();

    // Makes the file smaller if most of it is free. What fails, as on a full disk, leaves it as it is. No
    // transaction is open.
    void Shrink();

private:
    sqlite3_stmt* Prepare(std::string_view sql);

    const std::filesystem::path _log; // what was committed and is not in the file yet
    sqlite3* _database = nullptr;
    int _changes = 0; // of rows, up to the last commit
    std::atomic<bool> _isAhead = false; // of the disk
    std::map<std::string, sqlite3_stmt*, std::less<>> _statements;
};

}
