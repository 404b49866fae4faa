#pragma once

#include "model/core/MongoId.h"

#include <map>
#include <string>

namespace server {

// Remembers through whose fault matches were called off before they began, and says which clubs are kept
// apart for that. Nobody is refused: those with too many faults find each other. The address of this machine
// counts as none, because a reverse proxy calls from there for all its guests.
class Faults {
public:
    struct Caller {
        core::MongoId Club;
        std::string Address; // as CallerOf gives it; empty when it is not known
    };

    void Note(const Caller& culprit, const core::MongoId& leftBehind, double now);
    // Within an hour, the next search of a club that was left behind passes by the culprit's address. Only a
    // club that has left it behind once, which may have been a friend's mishap, still finds its room.
    void BeginSearch(const core::MongoId& club);
    void EndSearch(const core::MongoId& club); // if one has begun
    bool KeepApart(const Caller& host, const Caller& guest, double now) const;
    // Returns whether one has left the other behind so often that it no longer matters that they have played.
    bool AreAtOdds(const core::MongoId& one, const core::MongoId& other, double now) const;

private:
    struct Count {
        double Since = 0; // the first of them; an hour later all are forgotten
        int Faults = 0;
    };
    struct Avoidance {
        std::string Address;
        double Since = 0; // An hour later it ends, if no search has ended it before.
        bool IsSearching = false;
    };

    int CountOf(const std::string& whose, double now) const;
    bool HasTooMany(const Caller& caller, double now) const;
    bool Avoids(const core::MongoId& club, const std::string& address, double now) const;

    std::map<std::string, Count> _counts; // of clubs, of addresses, and of clubs towards one other
    std::map<core::MongoId, Avoidance> _avoidances;
};

}
