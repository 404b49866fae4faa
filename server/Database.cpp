#include "server/Database.h"

#include <fmt/format.h>
#include <sqlite3.h>

#include <fcntl.h>
#include <unistd.h>
#include <utility>

namespace server {
namespace {

constexpr int kPatience = 1000; // milliseconds, for a server that is just ending
constexpr int64_t kMuchFree = 16 << 20; // bytes

void Check(int code, sqlite3* database)
{
    if (code == SQLITE_OK || code == SQLITE_ROW || code == SQLITE_DONE)
        return;
    if (code == SQLITE_FULL)
        throw DatabaseError("The disk is full. Nothing can be saved.");
    const char* const name = sqlite3_db_filename(database, nullptr);
    const char* const file = name ? name : "the server's store";
    if (code == SQLITE_CORRUPT || code == SQLITE_NOTADB)
        throw DatabaseError(
            fmt::format("{} is damaged. Put a copy of it back, or remove it to begin anew.", file), true);
    throw DatabaseError(fmt::format(
        "{}: {}", file, code == SQLITE_BUSY ? "another server uses it" : sqlite3_errmsg(database)));
}

}

Database::Rows::~Rows()
{
    sqlite3_reset(_statement);
    sqlite3_clear_bindings(_statement);
}

bool Database::Rows::Next()
{
    const int code = sqlite3_step(_statement);
    Check(code, sqlite3_db_handle(_statement));
    return code == SQLITE_ROW;
}

int64_t Database::Rows::Integer(int column) const { return sqlite3_column_int64(_statement, column); }

std::string Database::Rows::Text(int column) const
{
    const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(_statement, column));
    return text ? std::string(text, sqlite3_column_bytes(_statement, column)) : std::string();
}

Database::Transaction::Transaction(Database& database)
    : _database(&database)
{
    database.Run("BEGIN");
}

Database::Transaction::~Transaction()
{
    if (_database)
        sqlite3_exec(_database->_database, "ROLLBACK", nullptr, nullptr, nullptr);
}

void Database::Transaction::Commit()
{
    _database->Run("COMMIT");
    if (const int changes = sqlite3_total_changes(_database->_database);
        std::exchange(_database->_changes, changes) != changes)
        _database->_isAhead = true;
    _database = nullptr;
}

Database::Database(const std::filesystem::path& file)
    : _log(file.string() + "-wal")
{
    const int code = sqlite3_open(file.c_str(), &_database);
    try {
        Check(code, _database);
        sqlite3_busy_timeout(_database, kPatience);
        // A commit is cheap because it only goes into the log of changes, which is not brought to the disk.
        for (const char* sql : {"PRAGMA page_size = 16384", "PRAGMA locking_mode = EXCLUSIVE",
                 "PRAGMA journal_mode = WAL", "PRAGMA synchronous = NORMAL", "PRAGMA cache_size = -16000"})
            Find(sql).Next();
    } catch (...) {
        for (const auto& [sql, statement] : _statements)
            sqlite3_finalize(statement);
        sqlite3_close(_database);
        throw;
    }
}

Database::~Database()
{
    for (const auto& [sql, statement] : _statements)
        sqlite3_finalize(statement);
    sqlite3_close(_database);
}

void Database::Sync()
{
    if (!_isAhead.exchange(false))
        return;
    const int log = ::open(_log.c_str(), O_RDONLY | O_CLOEXEC);
    if (log < 0 || ::fdatasync(log) != 0)
        _isAhead = true;
    ::close(log);
}

// It copies what is not free, which is the smaller part. The copy goes through the log of changes, so a power
// cut does no harm, and the log has to be emptied afterwards, whether the copy was finished or not.
void Database::Shrink()
{
    const int64_t free = Number("PRAGMA freelist_count");
    if (free * Number("PRAGMA page_size") < kMuchFree || free < Number("PRAGMA page_count") / 2)
        return;
    for (const char* sql : {"VACUUM", "PRAGMA wal_checkpoint(TRUNCATE)"}) {
        try {
            Run(sql);
        } catch (const DatabaseError&) {
            // The next start tries it again.
        }
    }
}

sqlite3_stmt* Database::Prepare(std::string_view sql)
{
    const auto found = _statements.find(sql);
    if (found != _statements.end())
        return found->second;
    sqlite3_stmt* statement = nullptr;
    Check(sqlite3_prepare_v2(_database, sql.data(), static_cast<int>(sql.size()), &statement, nullptr),
        _database);
    return _statements.emplace(sql, statement).first->second;
}

Database::Rows Database::Find(std::string_view sql, std::initializer_list<Value> values)
{
    sqlite3_stmt* const statement = Prepare(sql);
    int place = 0;
    for (const Value& value : values) {
        ++place;
        if (const auto* text = std::get_if<std::string_view>(&value))
            Check(sqlite3_bind_text64(
                      statement, place, text->data(), text->size(), SQLITE_TRANSIENT, SQLITE_UTF8),
                _database);
        else
            Check(sqlite3_bind_int64(statement, place, std::get<int64_t>(value)), _database);
    }
    return Rows(statement);
}

void Database::Run(std::string_view sql, std::initializer_list<Value> values)
{
    Rows rows = Find(sql, values);
    while (rows.Next()) { }
}

int64_t Database::Number(std::string_view sql, std::initializer_list<Value> values)
{
    Rows rows = Find(sql, values);
    return rows.Next() ? rows.Integer(0) : 0;
}

}
