#pragma once

#include "server/Turns.h"
#include "server/relay/Referee.h"
#include "server/relay/Relay.h"

#include <condition_variable>
#include <thread>

namespace engine {
class Clock;
}

namespace server {

class LogFile;
struct Session;

struct RelayOptions {
    // A test's clock, which must outlive the server. With one, no request is held, and every request waits
    // for the verdicts that are due, so that nothing depends on the speed of the machine.
    engine::Clock* Clock = nullptr;
    std::filesystem::path Referee = RefereeProgram();
};

// Does for the relay all that takes time: it holds requests until there are news, and has a thread that asks
// the referee. Both give their turn back while they wait. The caller of each function has a turn, and no
// transaction open.
class RelayDesk {
public:
    struct Answer {
        int Status = 200; // of HTTP
        std::string Body;
    };

    // These two are called without a turn.
    RelayDesk(Store& store, const GameData& data, LogFile& log, Turns& turns, RelayOptions options);
    ~RelayDesk();

    Relay& GetRelay() { return _relay; }

    Answer Serve(Turn& turn, const std::string& sessionKey, std::string_view body);
    // Before a call of the server: looks at the deadlines, and waits for a verdict on the session's club.
    void CatchUp(Turn& turn, const std::string& sessionKey);
    void NoteCall(const core::MongoId& clubBefore, const Session& session); // after one that was carried out
    void HoldNoMore(); // The server is about to stop.

private:
    struct Listener {
        std::condition_variable_any Woken;
        bool IsReplaced = false;
    };

    bool Step(const std::function<void()>& step);
    online::RelayReply Listen(Turn& turn, const core::MongoId& club, int link);
    void AwaitVerdicts(Turn& turn, const std::optional<core::MongoId>& club);
    void Judge();

    Store& _store;
    LogFile& _log;
    Turns& _turns;
    const RelayOptions _options;
    std::map<core::MongoId, Listener*> _listeners; // the held requests, which lie on their threads' stacks
    Relay _relay;
    bool _isBehindStore = true; // The relay has to be rebuilt from the store.
    std::atomic<bool> _isEnding = false;
    std::condition_variable_any _casesChanged;
    std::thread _judging;
};

}
