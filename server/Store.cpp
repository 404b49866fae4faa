#include "server/Store.h"

#include "engine/base/Bytes.h"
#include "engine/base/Clock.h"
#include "engine/base/Json.h"
#include "engine/base/Table.h"
#include "server/Addresses.h"
#include "server/friends/Directory.h"
#include "server/friends/Friendships.h"

#include <fmt/format.h>

#include <condition_variable>
#include <cstdlib>
#include <mutex>
#include <utility>

namespace server {
namespace {

constexpr int64_t kKeptReplies = 100; // of each session, the newest
constexpr int64_t kKeptBytes = 1 << 20; // of replies, of each session; the newest one is always kept
constexpr int64_t kKeptSessions = 10; // of each club, the newest
constexpr int64_t kMostClubs = 2000;
constexpr int64_t kMostFoundings = 20; // of one address in a day
constexpr int64_t kMostUnknownNames = 100;
constexpr int64_t kLargestRecord = 512 << 10; // bytes
constexpr int64_t kMoreForLarger = 64 << 10; // bytes by which a record may grow that was larger already
constexpr int64_t kMinute = 60; // seconds
constexpr int64_t kHour = 60 * kMinute;
constexpr int64_t kDay = 24 * kHour;
constexpr int64_t kSessionLife = 30 * kDay;
constexpr int64_t kNewcomerLife = 3 * kDay; // in a full store, since he was last seen

std::vector<const Schema*>& AllSchemas()
{
    static std::vector<const Schema*> all;
    return all;
}

// The first stores had these tables and counted no steps.
const Schema kAccounts("accounts",
    {
        "CREATE TABLE IF NOT EXISTS clubs (id TEXT PRIMARY KEY, identity TEXT UNIQUE, record TEXT)",
        "CREATE TABLE IF NOT EXISTS sessions (key TEXT PRIMARY KEY, club TEXT, language TEXT, replaced "
        "INTEGER, "
        "since INTEGER) WITHOUT ROWID",
        "CREATE INDEX IF NOT EXISTS sessions_of_club ON sessions (club)",
        "CREATE TABLE IF NOT EXISTS answers (session TEXT, place INTEGER, request INTEGER, content TEXT, "
        "reply TEXT, since INTEGER, PRIMARY KEY (session, place)) WITHOUT ROWID",
        "CREATE TABLE IF NOT EXISTS unknown_commands (name TEXT PRIMARY KEY, count INTEGER) WITHOUT ROWID",
        "ALTER TABLE sessions ADD number INTEGER DEFAULT 0",
        "DELETE FROM answers WHERE session NOT IN (SELECT key FROM sessions)",
        "CREATE TRIGGER answers_go_with_session AFTER DELETE ON sessions "
        "BEGIN DELETE FROM answers WHERE session = old.key; END",
        "DELETE FROM unknown_commands WHERE name NOT IN "
        "(SELECT name FROM unknown_commands ORDER BY count DESC LIMIT 100)",
        "CREATE TABLE foundings (address TEXT, since INTEGER)",
        // Clubs of guests that never finished a match. The first club of a store is its host's.
        "CREATE TABLE newcomers (club TEXT PRIMARY KEY, seen INTEGER) WITHOUT ROWID",
        "INSERT INTO newcomers SELECT id, coalesce((SELECT max(since) + 86400 FROM sessions WHERE club = "
        "id), "
        "0) FROM clubs WHERE instr(record, '\"match_stats\":{}') > 0 AND "
        "instr(record, '\"results\":[],\"last_day\"') > 0 AND rowid > (SELECT min(rowid) FROM clubs)",
        "CREATE TABLE larger_clubs (club TEXT PRIMARY KEY, bytes INTEGER) WITHOUT ROWID",
        "CREATE TRIGGER notes_go_with_club AFTER DELETE ON clubs BEGIN "
        "DELETE FROM newcomers WHERE club = old.id; DELETE FROM larger_clubs WHERE club = old.id; END",
    });

// A store appears under its name only when it is complete, so an empty file is one that has lost its clubs.
const std::filesystem::path& Existing(const std::filesystem::path& file)
{
    if (!std::filesystem::exists(file)) {
        const std::filesystem::path fresh = file.string() + ".new";
        std::filesystem::remove(file.string() + "-wal"); // The log of a lost store would spoil the new one.
        Database(fresh).Run("PRAGMA user_version = 1");
        std::filesystem::rename(fresh, file);
    } else if (std::filesystem::file_size(file) == 0) {
        throw engine::Error(
            file.string() + " is empty. Put back a copy of it, or remove it to found a new club.");
    }
    return file;
}

// Returns the club of a row with its id and record, or nothing when the record is damaged.
std::optional<Club> ReadClub(const Database::Rows& row)
{
    try {
        Club club;
        engine::ReadJson(row.Text(1), club);
        return club.User && club.User->Id.Value() == row.Text(0) ? std::optional(std::move(club))
                                                                 : std::nullopt;
    } catch (const engine::JsonError&) {
        return {};
    }
}

int64_t Now() { return engine::Clock::Current().UnixMilliseconds() / 1000; }

// Returns false when the statement has come upon damage, and has done nothing.
bool IsSound(Database& tables, std::string_view sql, std::initializer_list<Database::Value> values = {})
{
    try {
        tables.Run(sql, values);
        return true;
    } catch (const DatabaseError& error) {
        if (!error.IsDamage)
            throw;
        return false;
    }
}

void CopySoundReplies(Database& tables)
{
    const std::string copy = "INSERT INTO sound_answers SELECT * FROM answers ";
    if (IsSound(tables, "SELECT count(*) FROM answers")) {
        // The damage lies within long replies. A search would stumble over them, because it reads what it
        // passes, but counting does not.
        constexpr int64_t kStep = 1000;
        const int64_t count = tables.Number("SELECT count(*) FROM answers");
        for (int64_t first = 0; first < count; first += kStep) {
            if (IsSound(tables, copy + "LIMIT ? OFFSET ?", {kStep, first}))
                continue;
            for (int64_t each = first; each < first + kStep; ++each)
                IsSound(tables, copy + "LIMIT 1 OFFSET ?", {each});
        }
        return;
    }
    // A page with many replies is damaged. Nothing can be counted beyond it, but a search goes past it.
    std::vector<std::string> sessions;
    for (Database::Rows rows = tables.Find("SELECT key FROM sessions"); rows.Next();)
        sessions.push_back(rows.Text(0));
    for (const std::string& session : sessions) {
        if (IsSound(tables, copy + "WHERE session = ?", {session}))
            continue;
        for (int64_t place = 0; place < kKeptReplies; ++place)
            IsSound(tables, copy + "WHERE session = ? AND place = ?", {session, place});
    }
}

}

Schema::Schema(const char* module, std::vector<const char*> steps)
    : Module(module)
    , Steps(std::move(steps))
{
    AllSchemas().push_back(this);
}

Schema::~Schema() { std::erase(AllSchemas(), this); }

Store::Store(const std::filesystem::path& file, std::chrono::milliseconds syncTime)
    : _database(Existing(file))
{
    _database.Shrink();
    Transaction transaction(*this);
    _database.Run(
        "CREATE TABLE IF NOT EXISTS versions (module TEXT PRIMARY KEY, steps INTEGER) WITHOUT ROWID");
    for (const Schema* schema : AllSchemas())
        Upgrade(*schema);
    directory::NoteMissing(_database);
    transaction.Commit();
    _syncing = std::jthread([this, syncTime](const std::stop_token& end) { KeepSyncing(end, syncTime); });
}

void Store::KeepSyncing(const std::stop_token& end, std::chrono::milliseconds syncTime)
{
    std::mutex mutex;
    std::unique_lock lock(mutex);
    std::condition_variable_any pause;
    while (!pause.wait_for(lock, end, syncTime, [&] { return end.stop_requested(); }))
        _database.Sync();
}

void Store::Tidy()
{
    if (std::abs(Now() - _tidied) < kHour)
        return;
    _tidied = Now();
    _database.Run("DELETE FROM sessions WHERE since < ?", {Now() - kSessionLife});
    _database.Run("DELETE FROM answers WHERE since < ?", {Now() - kSessionLife});
    _database.Run("DELETE FROM foundings WHERE since <= ?", {Now() - kDay});
}

void Store::Upgrade(const Schema& schema)
{
    const auto known = static_cast<int64_t>(schema.Steps.size());
    int64_t done = 0;
    if (Database::Rows rows = _database.Find("SELECT steps FROM versions WHERE module = ?", {schema.Module});
        rows.Next())
        done = rows.Integer(0);
    if (done > known)
        throw engine::Error("the clubs were stored by a newer version of the game");
    if (done == known) // A full disk must not keep the server from starting.
        return;
    for (; done < known; ++done)
        _database.Run(schema.Steps[done]);
    _database.Run("INSERT OR REPLACE INTO versions VALUES (?, ?)", {schema.Module, known});
}

void Store::Mark() { _database.Run("SAVEPOINT mark"); }

void Store::ReturnToMark()
{
    _newest.reset();
    _database.Run("ROLLBACK TO mark");
}

Store::Transaction::~Transaction()
{
    if (!_isCommitted)
        _store._newest.reset();
}

void Store::Transaction::Commit()
{
    _changes.Commit();
    _isCommitted = true;
}

Session Store::FindSession(const std::string& key)
{
    Session session{.Key = key};
    int64_t since = Now();
    if (Database::Rows rows =
            _database.Find("SELECT club, language, replaced, since FROM sessions WHERE key = ?", {key});
        rows.Next()) {
        session.Club = rows.Text(0);
        session.Language = rows.Text(1);
        session.Replaced = rows.Integer(2) != 0;
        since = rows.Integer(3);
    }
    if (Now() - since > kMinute)
        _database.Run("UPDATE sessions SET since = ? WHERE key = ?", {Now(), key});
    return session;
}

void Store::LogIn(const Session& session)
{
    // Sessions replaced before the last one will not ask again.
    _database.Run("DELETE FROM answers WHERE session IN "
                  "(SELECT key FROM sessions WHERE club = ? AND replaced = 1 AND key <> ?)",
        {session.Club, session.Key});
    _database.Run("UPDATE sessions SET replaced = 1 WHERE club = ?", {session.Club});
    _database.Run("INSERT OR REPLACE INTO sessions VALUES (?1, ?2, ?3, 0, ?4, "
                  "(SELECT coalesce(max(number), 0) + 1 FROM sessions WHERE club = ?2))",
        {session.Key, session.Club, session.Language, Now()});
    _database.Run("DELETE FROM sessions WHERE key IN "
                  "(SELECT key FROM sessions WHERE club = ? ORDER BY number DESC LIMIT -1 OFFSET ?)",
        {session.Club, kKeptSessions});
}

std::vector<std::string> Store::ClubsSeenLately()
{
    std::vector<std::string> clubs;
    Database::Rows rows = _database.Find("SELECT club FROM sessions WHERE since > ?", {Now() - 30 * kMinute});
    while (rows.Next())
        clubs.push_back(rows.Text(0));
    return clubs;
}

std::optional<std::string> Store::FindReply(const Session& session, int64_t request, std::string_view content)
{
    Database::Rows rows = _database.Find(
        "SELECT reply FROM answers WHERE session = ? AND place = ? AND request = ? AND content = ?",
        {session.Key, request % kKeptReplies, request, engine::Sha256(content)});
    return rows.Next() ? std::optional(rows.Text(0)) : std::nullopt;
}

void Store::KeepReply(
    const Session& session, int64_t request, std::string_view content, std::string_view reply)
{
    // The length of a blob is known without reading it.
    _database.Run("INSERT OR REPLACE INTO answers SELECT key, ?, ?, ?, CAST(? AS BLOB), ? FROM sessions "
                  "WHERE key = ?",
        {request % kKeptReplies, request, engine::Sha256(content), reply, Now(), session.Key});
    _database.Run(
        "DELETE FROM answers WHERE session = ?1 AND request <> ?2 AND place IN "
        "(SELECT place FROM (SELECT place, sum(length(reply)) OVER (ORDER BY request DESC) AS bytes "
        "FROM answers WHERE session = ?1) WHERE bytes > ?3)",
        {session.Key, request, kKeptBytes});
}

// Nothing can be deleted from a damaged table. So what can be read moves to a new one, and the store forgets
// where the old one lies.
bool Store::DropDamagedReplies()
{
    if (IsSound(_database, "SELECT sum(length(CAST(reply AS BLOB))) FROM answers"))
        return false;
    _database.Run("DROP TABLE IF EXISTS sound_answers");
    _database.Run("CREATE TEMP TABLE sound_answers AS SELECT * FROM answers LIMIT 0");
    CopySoundReplies(_database);
    std::string table;
    if (Database::Rows rows = _database.Find("SELECT sql FROM sqlite_master WHERE name = 'answers'");
        rows.Next())
        table = rows.Text(0);
    Database::Transaction changes(_database);
    _database.Run("PRAGMA writable_schema = ON");
    _database.Run("DELETE FROM sqlite_master WHERE name = 'answers'");
    _database.Run("PRAGMA writable_schema = RESET");
    _database.Run(table);
    _database.Run("INSERT INTO answers SELECT * FROM sound_answers");
    changes.Commit();
    _database.Run("DROP TABLE sound_answers");
    return true;
}

std::string Store::FindClub(std::string_view identity)
{
    Database::Rows rows =
        _database.Find("SELECT id FROM clubs WHERE identity = ?", {engine::Sha256(identity)});
    return rows.Next() ? rows.Text(0) : std::string();
}

bool Store::MakeRoom(std::string_view address, std::string_view replaced)
{
    if (_database.Number(
            "SELECT count(*) FROM foundings WHERE address = ? AND since > ?", {address, Now() - kDay})
        >= kMostFoundings)
        return false;
    std::string leaving(replaced);
    if (leaving.empty()) {
        if (_database.Number("SELECT count(*) FROM clubs") < kMostClubs)
            return true;
        Database::Rows rows = _database.Find(
            "SELECT club FROM newcomers WHERE seen <= ? ORDER BY seen LIMIT 1", {Now() - kNewcomerLife});
        if (rows.Next())
            leaving = rows.Text(0);
    }
    if (!leaving.empty())
        Delete(leaving);
    return !leaving.empty();
}

void Store::Found(std::string_view identity, const Club& club, std::string_view address)
{
    if (address != kOwnAddress)
        _database.Run("INSERT INTO foundings VALUES (?, ?)", {address, Now()});
    const std::string& id = club.User->Id.Value();
    _database.Run("INSERT INTO clubs VALUES (?, ?, '')", {id, engine::Sha256(identity)});
    _database.Run("INSERT INTO newcomers VALUES (?, ?)", {id, Now()});
    Save(club);
}

void Store::NoteHost(std::string_view club) { _database.Run("DELETE FROM newcomers WHERE club = ?", {club}); }

bool Store::Has(std::string_view club)
{
    return _database.Number("SELECT count(*) FROM clubs WHERE id = ?", {club}) > 0;
}

std::optional<Club> Store::Load(std::string_view id)
{
    if (_newest && _newest->User->Id.Value() == id)
        return std::exchange(_newest, std::nullopt);
    Database::Rows rows = _database.Find("SELECT id, record FROM clubs WHERE id = ?", {id});
    return rows.Next() ? ReadClub(rows) : std::nullopt;
}

void Store::Save(Club club)
{
    const std::string record = engine::ToJson(club);
    Write(std::move(club), record);
}

bool Store::SaveUnlessTooLarge(Club club)
{
    const std::string record = engine::ToJson(club);
    if (std::ssize(record) > kLargestRecord && std::ssize(record) > LargestRecordOf(club.User->Id.Value()))
        return false;
    Write(std::move(club), record);
    return true;
}

// Notes when the club is first found to be larger than a new one may become.
int64_t Store::LargestRecordOf(std::string_view club)
{
    _database.Run("INSERT OR IGNORE INTO larger_clubs SELECT id, length(CAST(record AS BLOB)) + ? FROM clubs "
                  "WHERE id = ? AND length(CAST(record AS BLOB)) > ?",
        {kMoreForLarger, club, kLargestRecord});
    return _database.Number("SELECT max(bytes, length(CAST(record AS BLOB))) FROM larger_clubs "
                            "JOIN clubs ON id = club WHERE club = ?",
        {club});
}

void Store::Write(Club club, const std::string& record)
{
    const std::string& id = club.User->Id.Value();
    _database.Run("UPDATE clubs SET record = ? WHERE id = ?", {record, id});
    if (club.User->MatchStatistics.empty() && club.Results.empty())
        _database.Run("UPDATE newcomers SET seen = ? WHERE club = ?", {Now(), id});
    else
        _database.Run("DELETE FROM newcomers WHERE club = ?", {id});
    directory::Note(_database, club);
    _newest = std::move(club);
}

void Store::Delete(std::string_view club)
{
    _newest.reset();
    _database.Run("DELETE FROM clubs WHERE id = ?", {club});
    _database.Run("DELETE FROM sessions WHERE club = ?", {club});
    LeaveAllFriends(_database, club);
}

std::vector<app::GetUserResponse> Store::AllUsers()
{
    std::vector<app::GetUserResponse> users;
    Database::Rows rows = _database.Find("SELECT id, record FROM clubs ORDER BY rowid");
    while (rows.Next()) {
        if (const std::optional<Club> club = ReadClub(rows))
            users.push_back(*club->User);
    }
    return users;
}

void Store::CountUnknown(std::string_view command, int count)
{
    if (_database.Number("SELECT count(*) FROM unknown_commands WHERE name <> ?", {command})
        >= kMostUnknownNames)
        return;
    _database.Run("INSERT INTO unknown_commands VALUES (?, ?) "
                  "ON CONFLICT DO UPDATE SET count = count + excluded.count",
        {command, count});
}

std::string Store::UnknownCommands()
{
    std::string all;
    Database::Rows rows = _database.Find("SELECT name, count FROM unknown_commands ORDER BY name");
    while (rows.Next())
        all += fmt::format("{}{} {}", all.empty() ? "" : ", ", rows.Text(0), rows.Integer(1));
    return all;
}

}
