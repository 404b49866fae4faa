#pragma once

#include "server/Club.h"
#include "server/Database.h"

#include <chrono>
#include <optional>
#include <string>
#include <thread>
#include <vector>

namespace server {

// One run of somebody's game.
struct Session {
    std::string Key; // made from the cookie
    std::string Club; // empty before the login
    std::string Language = "en";
    bool Replaced = false; // the same player has logged in elsewhere
    bool HasJustLoggedIn = false; // with the present request
};

// The tables of one module, as the SQL statements that made them what they are, oldest first. The store
// counts how many it has run and runs the rest when it opens, so a new column is a new statement at the end,
// and no statement is ever changed. It registers itself:
//     const Schema kFriends("friends", {"CREATE TABLE friends (club TEXT, friend TEXT)"});
class Schema {
public:
    Schema(const char* module, std::vector<const char*> steps);
    ~Schema();
    Schema(const Schema&) = delete;

    const char* const Module;
    const std::vector<const char*> Steps;
};

// All that must outlive the server: clubs, sessions, and the answers that a game may ask for again.
class Store {
public:
    // A power cut takes at most what was committed within `syncTime`.
    explicit Store(
        const std::filesystem::path& file, std::chrono::milliseconds syncTime = std::chrono::minutes(1));

    // One for each request: what it changed is kept whole, or not at all.
    class Transaction {
    public:
        explicit Transaction(Store& store)
            : _store(store)
            , _changes(store._database)
        {
        }
        ~Transaction();
        void Commit();

    private:
        Store& _store;
        Database::Transaction _changes;
        bool _isCommitted = false;
    };

    // Undoes what the request has stored since it last set the mark.
    void Mark();
    void ReturnToMark();

    Database& Tables() { return _database; } // for modules with a Schema of their own

    // Removes the rows that have expired. It does its work once an hour, however often it is called.
    void Tidy();

    Session FindSession(const std::string& key); // A session that is found has 30 more days to live.
    // From now on this is the only session of its club that plays. The newest ten are kept.
    void LogIn(const Session& session);
    std::vector<std::string> ClubsSeenLately(); // in the last half hour, give or take a minute

    // The answer to a request that was carried out already. Its content counts too, not its number alone.
    std::optional<std::string> FindReply(const Session& session, int64_t request, std::string_view content);
    // Keeps nothing without a login. Of each session the newest 100 are kept that have 1 MB together, and the
    // last one in any case. Replies go with their session.
    void KeepReply(const Session& session, int64_t request, std::string_view content, std::string_view reply);
    // To be called outside a transaction when one has found the file damaged, because a damaged reply stops
    // all that its club does. Returns whether there were any; the others are kept.
    bool DropDamagedReplies();

    // A club belongs to whoever knows the secret of the installation that founded it.
    std::string FindClub(std::string_view identity); // its id; empty when there is none
    // Returns whether there is room for another club, and this address has not founded too many within a day.
    // The club that the new one replaces, if any, makes room itself. In a full store, the one does that has
    // been away longest, if it has been for three days and has never finished a match. That of the host
    // stays.
    bool MakeRoom(std::string_view address, std::string_view replaced);
    void Found(std::string_view identity, const Club& club, std::string_view address);
    void NoteHost(std::string_view club); // Whoever logs in on this machine is the host.
    bool Has(std::string_view club);
    std::optional<Club> Load(std::string_view club); // Returns nothing for one whose record is damaged, too.
    void Save(Club club); // Nobody may change its record afterwards.
    // A record of more than 512 KB is too large. One that was larger already may still grow a little, so that
    // its club can be played.
    bool SaveUnlessTooLarge(Club club);
    void Delete(std::string_view club);
    std::vector<app::GetUserResponse> AllUsers();

    // Commands that nobody handles, with how often they came. Only the first hundred names are counted.
    void CountUnknown(std::string_view command, int count);
    std::string UnknownCommands(); // "buyProduct 3, sellProduct 1"

private:
    void Upgrade(const Schema& schema);
    void Write(Club club, const std::string& record);
    int64_t LargestRecordOf(std::string_view club);
    void KeepSyncing(const std::stop_token& end, std::chrono::milliseconds syncTime);

    Database _database;
    std::optional<Club> _newest; // the one saved last, which is mostly the next one wanted
    int64_t _tidied = 0; // when, in unix seconds
    std::jthread _syncing;
};

}
