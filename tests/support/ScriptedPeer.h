#pragma once

#include "model/match_flow/VOGame.h"
#include "model/match_flow/VOGameReward.h"
#include "model/online/RelayProtocol.h"
#include "model/online/RulesVersion.h"
#include "model/online/TurnPlans.h"
#include "server/Addresses.h"

#include <array>
#include <deque>
#include <functional>
#include <map>
#include <string>
#include <vector>

namespace server {
class Responder;
}

namespace test {

// A club on a server that says to the relay whatever the test likes, without a game.
class ScriptedPeer {
public:
    struct Response {
        int Status = 0; // of HTTP; 0 when the server was not reached
        std::string Body;
    };
    // Posts a body to "/" or "/relay" with the session's cookie.
    using Road =
        std::function<Response(const std::string& path, const std::string& cookie, const std::string& body)>;
    static Road RoadTo(const std::function<server::Responder&()>& responder,
        std::string_view address = server::kOwnAddress); // from which the server believes to be asked
    static Road RoadTo(const std::string& endpoint);

    ScriptedPeer(Road road, int number); // Logs into the club of this number, which it may have to found.

    void LogIn();
    std::string Call(
        const std::string& service, const std::string& method, const std::string& parameters = "");
    std::vector<match_flow::VOGameReward> Results(); // those that wait; none when the server is not reached
    engine::Ref<match_flow::VOGame> Record(); // of the room's match

    Response Post(const std::string& body) { return _road("/relay", _cookie, body); }
    online::RelayStatus Send(online::RelayRequest request); // None when the request failed
    online::RelayStatus Connect(online::RelayOperation how = online::RelayOperation::Connect);
    online::RelayStatus Rejoin() { return Connect(online::RelayOperation::ConnectAndRejoin); }
    online::RelayStatus Listen() { return Send({.Operation = online::RelayOperation::Listen}); }
    // These two search as a game does, with the template as lobby and key, and the rating 100.
    void Create(const std::string& gameTemplate = "duell_100");
    void JoinRandom(const std::string& gameTemplate = "duell_100");
    void Leave(online::LeaveMode mode = online::LeaveMode::ForGood);
    void Raise(online::EventCode code, int id, const std::string& json = "");
    void Report(match_flow::GameResult result = {}); // on the room's match

    // Listens, and returns the news since the last call: "JoinedRoom ResultCode='150' GameStart#1".
    std::string Heard();

    // Fills the script with the events of an honest game that plays these turns.
    void Plan(const std::vector<online::TurnPlans>& turns, bool isHome);
    // Sends the script's next event if it is due, listens, and acknowledges. Returns whether the link holds.
    bool Step();
    bool Acknowledge(); // what has come since the last time; returns the same

    core::MongoId Club;
    std::string Rules{online::kRulesVersion};
    online::RelayRoom Room; // as it was last told
    core::MongoId GameId; // of the record that was fetched last
    bool AreOthersAbout = false;
    bool Acknowledges = true;
    std::deque<online::RelayEventStruct> Script; // An event leaves it when it is acknowledged.
    std::vector<online::RelayEventStruct> Received; // the other side's events, each once

private:
    void Take(const online::RelayNews& news);
    bool IsDue(const online::RelayEventStruct& event) const;

    Road _road;
    int _number;
    std::string _cookie;
    int _requests = 0, _link = 0;
    int _sentId = 0; // on this link
    std::vector<int> _unacknowledged;
    std::vector<std::string> _heard;
};

// What two scripted sides make of a match.
struct ScriptedMatch {
    std::vector<online::TurnPlans> Turns;
    std::array<int, 2> Goals;
};

// Plays the record to its whistle, or for so many turns. No game may be running meanwhile.
ScriptedMatch PlayScripted(const match_flow::VOGame& record, size_t mostTurns = 1000);

}
