#pragma once

#include "engine/base/Json.h"
#include "server/Store.h"

#include <map>
#include <string>

namespace server {

class GameData;
class LogFile;
class Relay;

// A request that cannot be answered. It ends the game of whoever sent it, so it is for broken requests and
// lost logins alone.
struct CallError : engine::Error {
    static constexpr int kDuplicateLogin = -1;
    static constexpr int kNoLongerLoggedIn = -2;

    CallError(const std::string& what, int code = 0)
        : Error(what)
        , Code(code)
    {
    }
    int Code;
};

// The record of the caller's club cannot be read. Only a copy of it helps.
struct DamagedClub : CallError {
    using CallError::CallError;
};

// What a method works with: one request of one player.
struct Call {
    server::Store& Store;
    const GameData& Data;
    LogFile& Log;
    bool IsDevelopment;
    server::Session& Session;
    engine::JsonValue Parameters; // a list
    std::string_view Address; // of the caller, as CallerOf gives it
    LogFile& Reports; // what games report, which must not push the server's own lines out of its log
    // Only ask it things: a failed call does not undo what the relay remembers.
    server::Relay& Relay;

    Club LoadClub() const; // that of the session; without one the call ends with an error
};

// One method that games can call, by the name of its service and its own. It registers itself:
//     const Method kGetUser("user.getUser", Repeated::Anew, [](Call& call) { ... });
class Method {
public:
    // A game that did not hear the answer asks again. Once: what was done then is not done twice.
    enum class Repeated { Anew, Once };
    using Answer = engine::JsonText (*)(Call& call);

    Method(const char* name, Repeated repeated, Answer answer);
    Method(const Method&) = delete;

    static const Method* Find(const std::string& name); // null when there is none

    const Repeated WhenRepeated;
    const Answer Run;
};

}
