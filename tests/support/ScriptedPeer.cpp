/*
 * Plays the other side of an online match without a whole game: it logs in, calls the services,
 * enters relay rooms and sends a prepared script of events. Requests leave through a Road, which
 * either calls a responder directly or posts to an endpoint. Relay replies pass through Send to
 * Take, which records the news, notes what must be acknowledged and drops script entries that the
 * other side has acknowledged. A test usually connects, enters a room, calls Plan and then repeats
 * Step. PlayScripted works out the turns for such a plan in an offline match.
 */
#include "support/ScriptedPeer.h"

#include "devtools/matches/SampleMatch.h"
#include "engine/base/Bytes.h"
#include "engine/base/Text.h"
#include "match/EmptyStadium.h"
#include "match/Game.h"
#include "model/net/WebMessagePostData.h"
#include "server/Responder.h"
#include "server/Signals.h"

#include <fmt/format.h>
#include <httplib.h>

#include <algorithm>
#include <utility>

namespace test {

using namespace online;

ScriptedPeer::Road ScriptedPeer::RoadTo(
    const std::function<server::Responder&()>& responder, std::string_view address)
{
    // The responder is asked for anew at each request, so a test can put another in its place. The
    // address is copied, because the view may not live as long as the road.
    return [responder, address = std::string(address)](
               const std::string& path, const std::string& cookie, const std::string& body) -> Response {
        if (path == "/")
            return {200, responder().Answer(cookie, body, address).Body};
        const server::RelayDesk::Answer answer = responder().AnswerRelay(cookie, body, address);
        return {answer.Status, answer.Body};
    };
}

ScriptedPeer::Road ScriptedPeer::RoadTo(const std::string& endpoint)
{
    return [endpoint](
               const std::string& path, const std::string& cookie, const std::string& body) -> Response {
        server::BlockBrokenPipes();
        // The endpoint must end with a slash, which is cut off here because each path brings its
        // own.
        httplib::Client client(endpoint.substr(0, endpoint.size() - 1));
        client.set_tcp_nodelay(true);
        client.set_read_timeout(60);
        const auto reply = client.Post(path, {{"Cookie", "PHPSESSID=" + cookie}}, body, "application/json");
        return reply ? Response{reply->status, reply->body} : Response();
    };
}

ScriptedPeer::ScriptedPeer(Road road, int number)
    : _road(std::move(road))
    , _number(number)
{
    // The session has to exist before the service can say whose club it is.
    LogIn();
    Club = engine::JsonDocument(Call("user", "getUser")).Root()["_id"].AsText();
}

void ScriptedPeer::LogIn()
{
    // A new cookie starts a new session, while the padded number below keeps naming the same
    // player: 7 becomes 63 zeros and a 7.
    _cookie = engine::ToHex(engine::RandomBytes(32));
    Call("user", "loginAction", fmt::format(R"("{:064}",{{"language":"EN"}})", _number));
}

std::string ScriptedPeer::Call(
    const std::string& service, const std::string& method, const std::string& parameters)
{
    // The parameters are inserted as they are, so callers pass finished JSON with quoted strings.
    const Response response = _road("/", _cookie,
        fmt::format(R"({{"source":"{}","method":"{}","params":[{}],"id":{}}})", service, method, parameters,
            ++_requests));
    // A failed request reads like an empty result, whereas an error reported by the service
    // throws.
    if (response.Status != 200)
        return "null";
    const auto reply = engine::FromJson<net::JsonRpcResponse>(response.Body);
    if (reply.error)
        throw engine::Error(reply.error->message);
    return reply.result.Text.empty() ? "null" : reply.result.Text;
}

std::vector<match_flow::VOGameReward> ScriptedPeer::Results()
{
    const std::string results = Call("game", "getPendingGameResults");
    return engine::FromJson<std::vector<match_flow::VOGameReward>>(results == "null" ? "[]" : results);
}

engine::Ref<match_flow::VOGame> ScriptedPeer::Record()
{
    const auto record = engine::FromJson<engine::Ref<match_flow::VOGame>>(
        Call("game", "getGameForUser", fmt::format(R"("{}","LOCAL")", Room.Name)));
    // Report sends this id, so Record must have found the match before.
    if (record)
        GameId = record->Id;
    return record;
}

RelayStatus ScriptedPeer::Send(RelayRequest request)
{
    request.Link = _link;
    const Response response = Post(engine::ToJson(request));
    // The news and AreOthersAbout stay as they were when the request fails.
    if (response.Status != 200)
        return RelayStatus::None;
    const auto reply = engine::FromJson<RelayReply>(response.Body);
    AreOthersAbout = reply.AreOthersAbout;
    for (const RelayNews& news : reply.News)
        Take(news);
    return reply.Status;
}

void ScriptedPeer::Take(const RelayNews& news)
{
    if (news.Room)
        Room = *news.Room;
    if (!news.Event) {
        _heard.push_back(engine::NameOf(news.Kind)
            + (news.Error == RoomError::None ? "" : ":" + engine::NameOf(news.Error)));
        return;
    }
    const RelayEventStruct& event = *news.Event;
    if (event.EventCode == EventCode::Notice) {
        _heard.push_back(*event.Text());
        return;
    }
    _heard.push_back(fmt::format("{}#{}", engine::NameOf(event.EventCode), event.Id));
    if (event.EventCode != EventCode::EventAck) {
        // A repeated event is acknowledged again, but kept only once: when the last one received
        // is 4, another 4 is answered and not added.
        _unacknowledged.push_back(event.Id);
        if (Received.empty() || Received.back().Id < event.Id)
            Received.push_back(event);
    } else if (!Script.empty() && Script.front().Id == event.Id) {
        // An entry leaves the script on its acknowledgement, not on sending, so it can be sent
        // again after a new connection.
        Script.pop_front();
    }
}

RelayStatus ScriptedPeer::Connect(RelayOperation how)
{
    ++_link;
    // Makes the first unacknowledged entry of the script due again on the new link.
    _sentId = 0;
    return Send({.Operation = how, .Rules = Rules, .Room = Room.Name});
}

void ScriptedPeer::Create(const std::string& gameTemplate)
{
    // All league templates share one lobby, so "league_3" waits under "league" but keeps its own
    // name in the properties. JoinRandom must form the key in the same way to find the room.
    const std::string key = gameTemplate.starts_with("league") ? "league" : gameTemplate;
    Send({.Operation = RelayOperation::CreateRoom,
        .Lobby = RelayLobby{key, LobbyType::Filtered},
        .Properties = RoomProperties{gameTemplate, 100, key}});
}

void ScriptedPeer::JoinRandom(const std::string& gameTemplate)
{
    const std::string key = gameTemplate.starts_with("league") ? "league" : gameTemplate;
    Send({.Operation = RelayOperation::JoinRandomRoom,
        .Lobby = RelayLobby{key, LobbyType::Filtered},
        .Filter = RoomFilter{gameTemplate, 100, 100, key}});
}

void ScriptedPeer::Leave(LeaveMode mode) { Send({.Operation = RelayOperation::LeaveRoom, .Leaving = mode}); }

void ScriptedPeer::Raise(EventCode code, int id, const std::string& json)
{
    Send({.Operation = RelayOperation::RaiseEvent, .Event = RelayEventStruct{code, id, {json}}});
}

void ScriptedPeer::Report(match_flow::GameResult result)
{
    result.GameId = GameId;
    Send({.Operation = RelayOperation::Report, .Report = result});
}

std::string ScriptedPeer::Heard()
{
    // Fetches what is waiting first; the list is then emptied, so a piece of news is told once.
    Listen();
    return engine::Join(std::exchange(_heard, {}), " ");
}

void ScriptedPeer::Plan(const std::vector<TurnPlans>& turns, bool isHome)
{
    Received.clear();
    _sentId = 0;
    Script = {{EventCode::GameStart, 1}};
    // GameStart has the id 1, and turn n takes 2n and 2n + 1: turn 1 has 2 and 3, turn 2 has 4 and
    // 5. IsDue relies on this row without gaps.
    for (int turn = 1; const TurnPlans& plans : turns) {
        Script.push_back({EventCode::TurnFinished, 2 * turn, net::JsonOf(turn)});
        Script.push_back(
            {EventCode::TurnExecute, 2 * turn + 1, net::JsonOf(isHome ? plans.Home : plans.Away)});
        ++turn;
    }
}

// Both scripts have the same order, and each event answers the other side's one before it.
bool ScriptedPeer::IsDue(const RelayEventStruct& event) const
{
    // Event 3 waits until two events have come from the other side. The first half keeps an event
    // from being sent again while its acknowledgement is outstanding.
    return event.Id > _sentId && std::ssize(Received) >= event.Id - 1;
}

bool ScriptedPeer::Step()
{
    if (!Script.empty() && IsDue(Script.front())) {
        _sentId = Script.front().Id;
        if (Send({.Operation = RelayOperation::RaiseEvent, .Event = Script.front()}) != RelayStatus::Ok)
            return false;
    }
    // Sending may already have brought events; listening is needed only when there are none to
    // acknowledge.
    if (_unacknowledged.empty() && Listen() != RelayStatus::Ok)
        return false;
    return Acknowledge();
}

bool ScriptedPeer::Acknowledge()
{
    // The list is swapped out first, because the replies to these sends can add new ids to it
    // while this loop runs.
    return std::ranges::all_of(std::exchange(_unacknowledged, {}), [this](int id) {
        return !Acknowledges
            || Send({.Operation = RelayOperation::RaiseEvent,
                   .Event = RelayEventStruct{EventCode::EventAck, id}})
            == RelayStatus::Ok;
    });
}

ScriptedMatch PlayScripted(const match_flow::VOGame& record, size_t mostTurns)
{
    // Works on a copy, so the caller's record does not become an offline one.
    const auto offline = engine::MakeRef<match_flow::VOGame>(record);
    offline->IsOffline = true;
    match::EmptyStadium stadium;
    const engine::Ref<match::Game> game = stadium.NewGame(offline, record.Teams.at(0)->UserId);
    game->SetPlanner(match::Side::User, devtools::MakeScriptedSide(1));
    game->SetPlanner(match::Side::Opponent, devtools::MakeScriptedSide(2));
    ScriptedMatch played;
    // The match is brought to its first planning before the loop. Each pass ends the turn and
    // plays on to the next planning, so the last entry of the history is the turn just finished.
    // With mostTurns at 3, the goals are those after three turns, unless the match ended sooner.
    for (match::PlayUntilPlanning(*game); !game->IsEnded() && played.Turns.size() < mostTurns;) {
        game->EndOwnTurn();
        match::PlayUntilPlanning(*game);
        played.Turns.push_back({game->History().back().HomeActions, game->History().back().AwayActions});
    }
    played.Goals = {game->GetTeams()[0]->Goals, game->GetTeams()[1]->Goals};
    return played;
}

}
