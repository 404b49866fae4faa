/*
 * Carries the moves of an online match between the two sides over a connection that can lose or
 * repeat them. What this side does is numbered and queued; the head is sent until its
 * acknowledgement arrives, and then the next follows. What comes in is sorted by OnRelayEvent into
 * notices, acknowledgements and the opponent's events. The last are acknowledged, held back if
 * their turn has not begun here, and passed by Process to the match or the message bus. A new room
 * must reset both number sequences, or its first events would pass for duplicates.
 */
#include "online/RelayEventManager.h"

#include "core/CoroutineStarter.h"
#include "core/InitializableService.h"
#include "engine/base/Clock.h"
#include "match/Game.h"
#include "match_flow/Emotes.h"
#include "match_flow/GameManager.h"
#include "match_flow/result/GameRewardManager.h"
#include "model/net/WebMessagePostData.h"
#include "online/RelayConnectionManager.h"
#include "online/RelayDebugLogHelper.h"
#include "online/RelayGameConst.h"
#include "online/RelayMessages.h"

#include <fmt/format.h>

#include <charconv>
#include <deque>
#include <optional>
#include <string_view>
#include <utility>

namespace online {
namespace {

using enum EventCode;

// An event is repeated about 5 to 7.5 seconds after it was sent: sent 0.1 seconds after a check,
// it is 2.4, 4.9 and 7.4 seconds old at the next three, and the third repeats it.
constexpr double kBetweenResendChecks = 2.5; // seconds
constexpr double kResendAfter = 5; // seconds
constexpr int kQueueTimeout = 2; // the code of a notice

double Now() { return engine::Clock::Current().Seconds(); }

std::string Describe(const RelayEventStruct& event, int actor)
{
    return fmt::format("{} ({}.{})", engine::NameOf(event.EventCode), actor, event.Id);
}

// Returns the number in the text of a notice, or 0.
int ParseErrorResultCode(std::string_view text)
{
    // The first marker with a number behind it wins. Reading stops at the closing quote, so
    // ResultCode='12' gives 12; a number too large for an int counts as none.
    for (const std::string_view before : {"ResultCode='", "HttpQueueResult="}) {
        const size_t at = text.find(before);
        int code = 0;
        if (at != text.npos
            && std::from_chars(text.data() + at + before.size(), text.data() + text.size(), code).ec
                == std::errc())
            return code;
    }
    return 0;
}

class RelayEventManager final : public IRelayEventManager,
                                public core::InitializableService,
                                private IRelayListener {
public:
    RelayEventManager(core::Service<core::IMessageBus> bus, core::Service<IRelayClient> client,
        core::Service<IRelayConnectionManager> connection)
        : _bus(bus)
        , _client(client)
        , _connectionManager(connection)
    {
    }
    ~RelayEventManager() override { _resendRoutine.Stop(); }

    void SendGameStart() override
    {
        StartResendCheck();
        RaiseEvent(GameStart);
    }
    void SendTurnFinished(int turn) override { RaiseEvent(TurnFinished, net::JsonOf(turn)); }
    void SendTurnExecute(const std::string& actions) override
    {
        RaiseEvent(TurnExecute, net::JsonOf(actions));
    }
    void SendStartNextTurn(int turn) override { RaiseEvent(TurnStartNext, net::JsonOf(turn)); }
    void SendGameConcede() override { RaiseEvent(GameConceded); }
    void SendGameEnd(const match_flow::GameResult& result) override
    {
        // The result goes two ways: through the queue to the opponent, and past it to the relay.
        // The copy serves a rejoin, which reports it again, and keeps a late GameStart from
        // retrieving a match.
        RaiseEvent(GameEnd, net::JsonOf(engine::ToJson(result)));
        _report = result;
        _client->Report(result);
    }

    bool HasUnacknowledgedEvents() const override { return !_eventBuffer.empty(); }

private:
    void InitializeSelf() override
    {
        AddSubscribtionForCleanup(_client->AddListener(*this));
        AddSubscribtionForCleanup(_client->OnEvent.Subscribe([this](auto& event) { OnRelayEvent(event); }));
        // Process publishes the opponent's emotes and rematch wishes on this same bus; without the
        // filter they would be sent back to him.
        const auto isOwn = [](const auto& message) { return message.LocalPlayer; };
        On<match::GoalScoredMessage>([this](auto& message) {
            RaiseEvent(GoalScored, net::JsonOf(message.ScoringTeam->UserId().Value()));
        });
        On<match_flow::ShowEmoteMessage>(
            [this](auto& message) { RaiseEvent(Emote, net::JsonOf(message.Id)); }, isOwn);
        On<GameRematchWantedMessage>([this](auto&) { RaiseEvent(RematchWanted); }, isOwn);
        On<GameRematchAcceptedMessage>([this](auto&) { RaiseEvent(RematchAccepted); }, isOwn);
        On<RejoinedGameMessage>([this](auto&) {
            // The check may have ended while the room was not full. The head is sent at once too,
            // as it or its acknowledgement may have been lost.
            StartResendCheck();
            SendNextFromEventBuffer();
            if (_report)
                _client->Report(*_report);
        });
        On<PlayerActivityChangedMessage>([this](auto& message) {
            if (!message.Player.IsInactive)
                SendNextFromEventBuffer();
        });
        On<RelayPlayerDisconnectedMessage>([this](auto& message) {
            if (message.Player.IsLocal)
                return;
            LogRelay("Clearing unneeded Events from Buffer, caused by Disconnect");
            // Nobody is left to play on, but the result stays queued. If an acknowledgement still
            // comes for the removed head, its id is lower than that of the new one, and it removes
            // nothing.
            std::erase_if(
                _eventBuffer, [](const RelayEventStruct& event) { return event.EventCode != GameEnd; });
        });
        On<match_flow::OpponentFoundMessage>([this](auto&) {
            // The match is known now, so the start is gone through again. Its id counts as a
            // duplicate by then: 1 has arrived, so 2 is expected. That is why a duplicate
            // GameStart is let through in OnRelayEvent.
            if (const auto start = std::exchange(_earlyStart, std::nullopt))
                OnRelayEvent(*start);
        });
        On<match::TurnStartedEndedMessage>([this](auto& message) {
            if (!message.Started)
                return;
            for (const RelayEventStruct& event : std::exchange(_held, {}))
                Process(event);
        });
        IsInitializedSelf = true;
    }

    // Each room counts from 1, and a rematch inherits nothing.
    void OnJoinedRoom() override
    {
        // The same name means a return to the same match, whose queue and numbers must go on where
        // they stopped.
        if (!_client->CurrentRoom() || _room == _client->CurrentRoom()->Name)
            return;
        _room = _client->CurrentRoom()->Name;
        _eventBuffer.clear();
        _held.clear();
        _earlyStart.reset();
        _report.reset();
        _runningNumber = 0;
        _nextExpectedMessageID = 1;
        _hasDumped = false;
    }

    int NextMessageId() { return ++_runningNumber; }

    void RaiseEvent(EventCode code, engine::JsonText content = {})
    {
        if (_connectionManager->IsOfflineMode())
            return;
        const bool isFirst = _eventBuffer.empty();
        const RelayEventStruct& event =
            _eventBuffer.emplace_back(RelayEventStruct{code, NextMessageId(), std::move(content)});
        if (isFirst)
            LogRelay(fmt::format("Initial Send of Event with Code {} Content: {}",
                Describe(event, _client->LocalPlayer().ActorNumber), event.Content.Text));
        else
            LogRelay("Next Event issueing resend");
        // With others waiting, this repeats the head and does not send the new event: if 4 is
        // unacknowledged, adding 5 sends 4 again.
        SendNextFromEventBuffer();
    }

    void SendNextFromEventBuffer()
    {
        if (_eventBuffer.empty())
            return;
        // The event stays in the queue until it is acknowledged. Whatever caused the sending, the
        // wait for a repetition begins anew.
        _client->RaiseEvent(_eventBuffer.front());
        _lastSendTimeStamp = Now();
    }

    void ClearEventFromBuffer(int id)
    {
        if (_eventBuffer.empty())
            return;
        // With 5 and 6 queued, an acknowledgement of 5 removes it and sends 6. One of 4 is a late
        // answer to a repetition, so 5 stays and is sent once more. One of 6 is ahead of the head
        // and removes nothing.
        const int head = _eventBuffer.front().Id;
        if (head < id)
            return Complain(
                fmt::format("Tried to clear event that is not next in queue. Id: {}, Queue: {}", id, head));
        if (head == id)
            _eventBuffer.pop_front();
        SendNextFromEventBuffer();
    }

    void StartResendCheck()
    {
        _resendRoutine.Stop();
        _resendRoutine = _routines->StartCoroutine(CheckEventBufferForResends());
    }

    bool IsRoomFull() const
    {
        return _client->CurrentRoom()
            && _client->CurrentRoom()->PlayerCount() == RelayGameConst::MAX_PLAYERS_PER_ROOM;
    }

    engine::Routine CheckEventBufferForResends()
    {
        // Once the room is no longer full the routine ends for good; SendGameStart or a
        // RejoinedGameMessage starts another.
        while (IsRoomFull()) {
            co_await engine::RealSeconds(kBetweenResendChecks);
            if (Now() - _lastSendTimeStamp >= kResendAfter)
                SendNextFromEventBuffer();
        }
    }

    void OnRelayEvent(const RelayEventStruct& event)
    {
        if (event.EventCode == Notice)
            return HandleSpecialEventCodes(event.Text().value_or(""));
        if (event.SenderId == _client->LocalPlayer().ActorNumber)
            return;
        // The id is that of this side's event, so it must not reach the count of the opponent's
        // ids below.
        if (event.EventCode == EventAck)
            return ClearEventFromBuffer(event.Id);

        // Gaps are accepted, since the sender drops events when a player disconnects: after 3, a 6
        // is new and 7 is expected next, while a 5 would then be a duplicate. The sum needs 64
        // bits, or the highest int would overflow.
        const bool isDuplicate = event.Id < _nextExpectedMessageID;
        if (!isDuplicate)
            _nextExpectedMessageID = int64_t{event.Id} + 1;
        LogRelay(fmt::format("Received{} Event, Code:{} Content: {}", isDuplicate ? " duplicate" : "",
            Describe(event, event.SenderId), event.Content.Text));
        // Without a match the start is kept and not acknowledged, so the sender goes on repeating
        // it.
        if (event.EventCode == GameStart && !_gameManager->GetCurrentGame() && !_report) {
            _earlyStart = event; // It may come again, but nobody can rely on that.
            return _gameManager->RetrieveGame();
        }

        // This comes first, because the event may lead out of the room.
        _client->RaiseEvent({.EventCode = EventAck, .Id = event.Id});
        // Even a duplicate has been acknowledged above: the first acknowledgement may be lost, and
        // the sender would then never get past this event.
        if (isDuplicate && event.EventCode != GameStart)
            LogRelay("skipping duplicate Code: " + Describe(event, event.SenderId));
        else if (IsEarly(event))
            _held.push_back(event);
        else
            Process(event);
    }

    // Each side opens its turns by itself, so the faster one may finish a turn that has not begun here.
    bool IsEarly(const RelayEventStruct& event) const
    {
        const engine::Ref<match::Game> game = _gameManager->GetCurrentGame();
        if (!game || event.EventCode < TurnStartNext || event.EventCode > TurnExecute)
            return false;
        // Once one is held, the turn events after it are held too, so their order is kept. In turn
        // 4 a TurnFinished of 5 is held, and a TurnExecute behind it as well; a 6 with nothing
        // held goes on to ProcessTurn, which complains.
        return !_held.empty()
            || (event.EventCode == TurnFinished && event.Number() == game->CurrentTurn() + 1);
    }

    // A case that returns is done with its event, even if there is no match to apply it to. A
    // break means that the content or the code cannot be used, and ends in the complaint.
    void Process(const RelayEventStruct& event)
    {
        const engine::Ref<match::Game> game = _gameManager->GetCurrentGame();
        const std::optional<int> number = event.Number();
        const std::optional<std::string> text = event.Text();
        switch (event.EventCode) {
        case GameStart:
            if (game)
                game->SetOpponentReadyForStart();
            return;
        case TurnStartNext:
        case TurnFinished:
            if (!number)
                break;
            if (game)
                ProcessTurn(*game, event.EventCode, *number);
            return;
        case TurnExecute:
            if (!text)
                break;
            return _bus->Publish(OpponentTurnReceivedMessage{this, *text});
        case GameConceded:
            // Until both sides have started, the relay calls the match off instead.
            if (game && game->IsInitialized() && game->IsOpponentReadyToStart())
                game->ConcedeGame(match::Side::Opponent);
            return;
        case Emote:
            if (!text)
                break;
            return _bus->Publish(match_flow::ShowEmoteMessage{this, *text});
        case RematchWanted:
            return _bus->Publish(GameRematchWantedMessage{this});
        case RematchAccepted:
            return _bus->Publish(GameRematchAcceptedMessage{this});
        // These need nothing but the acknowledgement, which has already been sent.
        case GameEnd:
        case GoalScored:
            return;
        default:
            break;
        }
        Complain(fmt::format(
            "[Relay] An event with the code {} cannot be read", static_cast<int>(event.EventCode)));
    }

    void ProcessTurn(match::Game& game, EventCode code, int turn)
    {
        // In turn 3, a TurnFinished of 3 or less ends the opponent's turn, and a 4 is a fault. A
        // TurnStartNext of up to 4 marks him ready; a 5 does so only while the turn here is still
        // active.
        const int own = game.CurrentTurn();
        if (code == TurnFinished && turn > own)
            Complain(fmt::format(
                "Async Game! Clients use different turn numbers. This player: {} Opponent: {}", own, turn));
        else if (code == TurnFinished)
            game.EndOpponentTurn();
        else if (turn > own + 1 && !game.TurnActive())
            Complain(fmt::format(
                "Async Game! Opponent wants to activate turn {}, but next turn would be {}", turn, own + 1));
        else
            game.SetReadyForNextTurn(match::Side::Opponent);
    }

    void HandleSpecialEventCodes(const std::string& text)
    {
        const int code = ParseErrorResultCode(text);
        LogRelay("Error Event: " + text);
        LogRelay(fmt::format("Special Result Code: {}", code));
        if (code == static_cast<int>(GameCreationFinished)) {
            _bus->Publish(RelayFoundRoomMessage{this});
            _gameManager->RetrieveGame();
        } else if (code == static_cast<int>(GameRewardsAvailable)) {
            _gameRewardManager->CheckGameResults();
        } else if (code == static_cast<int>(GameVoid)) {
            _bus->Publish(GameVoidMessage{this});
        } else {
            Complain(code == kQueueTimeout ? "[Relay] Webhook HttpRequestQueue QueueTimeout"
                                           : "[Relay] Unhandled server side exception: " + text);
        }
    }

    // What comes from outside is never an error here: that would end the connection and lose the match.
    void Complain(const std::string& fault)
    {
        engine::Log(engine::LogKind::Warning, fault);
        // The flag is set before the dump and reset with the next room, so a match that goes wrong
        // again and again sends one dump.
        if (!std::exchange(_hasDumped, true))
            RelayDebugLogHelper::DumpLogToServer();
    }

    core::Service<core::IMessageBus> _bus;
    core::Service<IRelayClient> _client;
    core::Service<IRelayConnectionManager> _connectionManager;
    core::EnsuredService<match_flow::IGameManager> _gameManager;
    core::EnsuredService<match_flow::IGameRewardManager> _gameRewardManager;
    core::EnsuredService<core::ICoroutineStarter> _routines;
    engine::RoutineHandle _resendRoutine;
    double _lastSendTimeStamp = 0;

    std::string _room; // All that follows belongs to the room of this name.
    std::deque<RelayEventStruct> _eventBuffer; // Its head is under way.
    std::deque<RelayEventStruct> _held; // They are acknowledged, and wait for their turn to begin.
    std::optional<RelayEventStruct> _earlyStart; // the opponent's, until the match has been retrieved
    std::optional<match_flow::GameResult> _report; // from the whistle on
    int _runningNumber = 0;
    // one more than the highest id received
    int64_t _nextExpectedMessageID = 1;
    bool _hasDumped = false;
};

}

std::unique_ptr<IRelayEventManager> MakeRelayEventManager(core::Service<core::IMessageBus> bus,
    core::Service<IRelayClient> client, core::Service<IRelayConnectionManager> connection)
{
    return std::make_unique<RelayEventManager>(bus, client, connection);
}

}
