#include "server/relay/RelayDesk.h"

#include "engine/base/Clock.h"
#include "engine/base/Json.h"
#include "model/net/RequestLimits.h"
#include "server/LogFile.h"
#include "server/Signals.h"
#include "server/Store.h"

#include <fmt/format.h>

#include <utility>

namespace server {
namespace {

using namespace std::chrono_literals;

constexpr auto kHoldTime = 2s;
constexpr auto kWaitForVerdict = 12s;
constexpr engine::JsonLimits kLimits{.Bytes = net::kLargestRequest, .Depth = 10};

std::optional<online::RelayRequest> ReadRequest(std::string_view body)
{
    try {
        online::RelayRequest request;
        engine::ReadJson(engine::JsonDocument(body, kLimits).Root(), request);
        return IsWellFormed(request) ? std::optional(std::move(request)) : std::nullopt;
    } catch (const engine::JsonError&) {
        return {};
    }
}

}

RelayDesk::RelayDesk(Store& store, const GameData& data, LogFile& log, Turns& turns, RelayOptions options)
    : _store(store)
    , _log(log)
    , _turns(turns)
    , _options(std::move(options))
    , _relay(store, data, [this](const core::MongoId& club) {
        if (const auto found = _listeners.find(club); found != _listeners.end())
            found->second->Woken.notify_one();
    })
{
    const engine::ClockScope scope(_options.Clock ? *_options.Clock : engine::Clock::Current());
    const Turn turn(_turns);
    Step([this] {
        for (const std::string& club : _store.ClubsSeenLately()) // An idle game calls only once a minute.
            _relay.NoteRequest(club);
    });
}

RelayDesk::~RelayDesk()
{
    {
        const Turn turn(_turns);
        HoldNoMore();
    }
    if (_judging.joinable())
        _judging.join();
}

// Brings the relay up to the present and lets it do something, all in one transaction. When that fails, what
// the relay remembers is no longer what is stored. It then begins anew as after a restart, and the games
// rejoin.
bool RelayDesk::Step(const std::function<void()>& step)
{
    try {
        const double now = engine::Clock::Current().Seconds();
        Store::Transaction transaction(_store);
        if (std::exchange(_isBehindStore, false))
            _relay.Restore(now);
        _relay.Advance(now);
        step();
        _relay.Advance(now);
        transaction.Commit();
    } catch (const std::exception& error) {
        _log.Write(fmt::format("the relay failed: {}", error.what()));
        _isBehindStore = true;
    }
    const bool isJudged = _relay.IsBeingJudged();
    if (isJudged && !_judging.joinable())
        _judging = std::thread([this] { Judge(); });
    if (isJudged || _isBehindStore)
        _casesChanged.notify_all();
    return !_isBehindStore;
}

RelayDesk::Answer RelayDesk::Serve(Turn& turn, const std::string& sessionKey, std::string_view body)
{
    core::MongoId club;
    std::optional<online::RelayRequest> request;
    online::RelayReply reply;
    const bool isStored = Step([&] {
        const Session session = _store.FindSession(sessionKey);
        if (session.Club.empty() || session.Replaced)
            return;
        club = session.Club;
        if ((request = ReadRequest(body)))
            reply = _relay.Serve(club, *request, turn.Address());
    });
    if (!isStored)
        return {.Status = 503};
    if (!club)
        return {.Status = 403};
    if (!request)
        return {.Status = 400};
    if (_options.Clock)
        AwaitVerdicts(turn, std::nullopt);
    if (request->Operation == online::RelayOperation::Listen && reply.Status == online::RelayStatus::Ok)
        reply = Listen(turn, club, request->Link);
    return {.Body = engine::ToJson(reply)};
}

online::RelayReply RelayDesk::Listen(Turn& turn, const core::MongoId& club, int link)
{
    Listener listener;
    if (Listener* const older = std::exchange(_listeners[club], &listener)) {
        older->IsReplaced = true;
        older->Woken.notify_one();
    }
    listener.Woken.wait_for(turn, kHoldTime,
        [&] { return _options.Clock || _isEnding || listener.IsReplaced || _relay.HasNews(club, link); });
    if (listener.IsReplaced)
        return {.Status = online::RelayStatus::Ok};
    _listeners.erase(club);
    // News of a step that failed tell of what was never stored.
    return _isBehindStore ? online::RelayReply{.Status = online::RelayStatus::UnknownPeer}
                          : _relay.TakeNews(club, link);
}

void RelayDesk::CatchUp(Turn& turn, const std::string& sessionKey)
{
    core::MongoId club;
    Step([&] {
        if (_relay.IsBeingJudged())
            club = _store.FindSession(sessionKey).Club;
    });
    AwaitVerdicts(turn, _options.Clock ? std::nullopt : std::optional(club));
}

void RelayDesk::AwaitVerdicts(Turn& turn, const std::optional<core::MongoId>& club)
{
    const auto isDone = [&] { return _isEnding || _isBehindStore || !_relay.IsBeingJudged(club); };
    if (_options.Clock)
        _casesChanged.wait(turn, isDone);
    else
        _casesChanged.wait_for(turn, kWaitForVerdict, isDone);
}

void RelayDesk::NoteCall(const core::MongoId& clubBefore, const Session& session)
{
    if (session.HasJustLoggedIn) {
        Step([&] {
            _relay.Forget(clubBefore);
            _relay.Forget(session.Club);
        });
    }
    if (!session.Club.empty() && !session.Replaced)
        _relay.NoteRequest(session.Club);
}

void RelayDesk::HoldNoMore()
{
    _isEnding = true;
    for (const auto& [club, listener] : _listeners)
        listener->Woken.notify_one();
    _casesChanged.notify_all();
}

// The thread that asks the referee, from the first case on. A case that is left when the server ends is taken
// up again at its next start.
void RelayDesk::Judge()
{
    BlockBrokenPipes();
    const engine::ClockScope scope(_options.Clock ? *_options.Clock : engine::Clock::Current());
    Turn turn(_turns);
    for (;;) {
        std::optional<Relay::Case> next;
        _casesChanged.wait(turn, [&] { return _isEnding || (next = _relay.TakeCase()); });
        if (!next)
            return;
        turn.unlock();
        std::optional<online::RefereeAnswer> answer;
        std::string failure;
        try {
            answer = AskReferee(_options.Referee, next->Text, _isEnding);
        } catch (const engine::Error& error) {
            failure = error.what();
        }
        turn.lock();
        if (_isEnding)
            return;
        if (!answer)
            _log.Write(fmt::format(
                "the match in room {} is void, because the referee failed: {}", next->Room, failure));
        Step([&] { _relay.TakeAnswer(next->Room, answer); });
        _casesChanged.notify_all();
    }
}

}
