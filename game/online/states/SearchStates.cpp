#include "core/Collections.h"
#include "core/GameConstants.h"
#include "engine/base/Text.h"
#include "match_flow/result/GameRewardManager.h"
#include "match_flow/search/MatchSearch.h"
#include "model/app/GetUserResponse.h"
#include "model/app/StatisticRules.h"
#include "model/club/LeagueRules.h"
#include "model/club/TeamRules.h"
#include "model/core/EpochTime.h"
#include "net/BatchManager.h"
#include "net/Changes.h"
#include "online/RelayDebugLogHelper.h"
#include "online/RelayEventManager.h"
#include "online/RelayGameConst.h"
#include "online/RelayMessages.h"
#include "online/states/ConnectionStates.h"

#include <fmt/format.h>

#include <algorithm>
#include <random>
#include <utility>

// The three states that look for an opponent: for a duel, in a league, and for a rematch.
namespace online {
namespace {

using core::Const;
using Template = engine::Ref<match_flow::VOGameTemplate>;

// All in seconds.
constexpr float kMostJitter = 3; // It keeps two games from searching in step.
constexpr double kShortestSearch = 2; // So long the player has to read the rules or to cancel.
constexpr double kBetweenJoins = 2;
constexpr double kLongestRematchSearch = 30; // The other may have gone, and nobody tells.

int WholeConstant(const char* name) { return engine::ToInt32(Const::Get(name)); }

// Searches in cycles. Each looks for a room in a wider range of ratings, and waits in an own one if there is
// none. After some cycles the computer steps in: the later, the more often it has done so lately.
class ConnectionStateMatchmaking : public ReconnectingState {
public:
    ConnectionStateMatchmaking(ConnectionContext& context, Template searchTemplate)
        : ReconnectingState(context)
        , _template(std::move(searchTemplate))
        , _elo(club::CalcTeamElo(club::GetTeamPlayers(_changes->Club())))
        , _waitCyclesBeforeOffline(
              WholeConstant("matchmaking_quickmatch_offline_cycles") + RecentOfflineGames())
    {
    }
    ~ConnectionStateMatchmaking() override { _searchRoutine.Stop(); }

    ConnectionState Kind() const override { return ConnectionState::Matchmaking; }

    void Enter() override
    {
        LogRelay("Starting Matchmaking with type: ConnectionState" + engine::NameOf(Kind()));
        Context.SearchTemplate = _template;
        Context.CurrentRoomName.clear();
        if (!_client.IsConnected() && !Context.ReconnectRoutine.IsRunning())
            Context.Manager.ConnectService();
        _searchRoutine = Start(MatchmakingSearchCycle());
    }

    void Terminate() override
    {
        _searchRoutine.Stop();
        Context.MasterConnectionFinishedCallback = nullptr;
    }

    void OnConnectionEstablished() override { Context.ConnectionLostTimestamp.reset(); }
    void OnCreatedRoom() override { _client.SetRoomProperties(Context.DesiredRoomProperties); }
    void OnPlayerConnected(const RelayPlayer&) override { _bus.Publish(RelayFoundRoomMessage{this}); }

    void OnJoinedRoom() override
    {
        Context.ConnectionLostTimestamp.reset();
        if (!_client.IsMasterClient())
            _bus.Publish(RelayFoundRoomMessage{this});
    }

    void OnCreateRoomFailed(RoomError error) override { EndIfRefused(error); }

    void OnRandomJoinFailed(RoomError error) override
    {
        if (EndIfRefused(error))
            return;
        if (Context.CurrentRoomName.empty())
            CreateRoom();
        else
            _client.RejoinRoom(std::exchange(Context.CurrentRoomName, {}));
    }

    void OnJoinRoomFailed(RoomError error) override
    {
        if (error == RoomError::ClosedOrFull || error == RoomError::NotAMember
            || error == RoomError::NoSuchRoom)
            CreateRoom();
        else
            EndIfRefused(error);
    }

protected:
    virtual engine::Routine MatchmakingSearchCycle()
    {
        const double earliestEnd = Now() + kShortestSearch;
        co_await engine::NextFrame();
        co_await SaveChanges();
        co_await engine::Until(
            [&] { return _client.IsConnectedAndReady() && (!IsAlone() || Now() >= earliestEnd); });
        Context.DesiredRoomProperties = {.Rating = _elo, .Key = Key()};
        for (int cycle = 0;; ++cycle) {
            ExecuteMatchmakingSearchCycle(cycle);
            const float jitter =
                std::uniform_real_distribution(-kMostJitter, kMostJitter)(core::CosmeticRandom());
            co_await engine::RealSeconds(_cycleWaitTime + jitter);
        }
    }

    virtual std::string Key() const { return _template->Id.Value(); }
    virtual RelayLobby GetLobby() const { return RelayGameConst::GetLobby(_template->LobbyName); }
    virtual RoomFilter GetSqlFilter(int waitedCycles) const
    {
        return RelayGameConst::GetSqlFilterForMatchmaking(_elo, waitedCycles, Key());
    }

    // The server builds the teams from its own records.
    engine::Routine SaveChanges()
    {
        while (!_batches->LazyBatch().IsIdle()) {
            _batches->ExecuteLazyBatchNow();
            co_await engine::NextFrame();
        }
    }

    void JoinRandomRoom(int waitedCycles)
    {
        RoomFilter filter = GetSqlFilter(waitedCycles);
        filter.TemplateId = _template->Id;
        const char* const wanted = filter.ReservedFor ? "custom game" : "a room";
        LogRelay(fmt::format("Trying to join {}, filter: {}", wanted, RelayGameConst::TextOf(filter)));
        _client.JoinRandomRoom(GetLobby(), filter);
    }

    void CreateRoom(RoomOptions options = RelayGameConst::DefaultRoomOptions)
    {
        options.Properties.TemplateId = _template->Id;
        _client.CreateRoom(options, GetLobby());
    }

    // Returns whether the relay has refused the search itself.
    bool EndIfRefused(RoomError error)
    {
        if (error == RoomError::MayNotPlay)
            _rewards->CheckGameResults(); // A result that waits may be the reason.
        if (error != RoomError::MayNotPlay && error != RoomError::OtherRules)
            return false;
        GiveUp(error == RoomError::MayNotPlay ? "popup_may_not_play" : "popup_other_rules");
        return true;
    }

    int RecentOfflineGames() const
    {
        return engine::ToInt32(app::GetStatValue(_changes->Club(), "offline_games_for_mm_daily"));
    }

    core::EnsuredService<net::IChanges> _changes;
    const Template _template;
    int _elo;
    int _waitCyclesBeforeOffline;

private:
    // Returns whether nobody can come, and the computer may step in.
    bool IsAlone() const { return !_client.AreOthersAbout() && _search->MayPlayOffline(); }

    void ExecuteMatchmakingSearchCycle(int cycle)
    {
        LogRelay(fmt::format("Searching match with elo {}. Matchmaking search round: {}", _elo, cycle));
        const auto goOn = [this, cycle] {
            if (IsAlone() || (cycle > _waitCyclesBeforeOffline && _search->MayPlayOffline()))
                StartAsOfflineGame();
            else
                JoinRandomRoom(cycle);
        };
        if (_client.IsOnMaster()) {
            goOn();
        } else if (_client.State() == ClientState::Joined) {
            Context.CurrentRoomName = _client.CurrentRoom()->Name;
            Context.MasterConnectionFinishedCallback = goOn;
            _client.LeaveRoom(LeaveMode::IfAlone); // Somebody may be entering at this moment.
            LogRelay(fmt::format("Starting to leave room for mm at {}", core::EpochTime::NOW().ToLong()));
        }
    }

    void StartAsOfflineGame() { _search->ForceOfflineMatch(_template); }

    const float _cycleWaitTime = Const::Get("matchmaking_cycle_wait_time");
    engine::RoutineHandle _searchRoutine;
    core::EnsuredService<net::IBatchManager> _batches;
    core::EnsuredService<match_flow::IMatchSearch> _search;
    core::EnsuredService<match_flow::IGameRewardManager> _rewards;
};

// All clubs of a league name the same rating. The range widens until it reaches the neighbouring leagues.
class ConnectionStateLeagueMatchmaking final : public ConnectionStateMatchmaking {
public:
    ConnectionStateLeagueMatchmaking(ConnectionContext& context, const Template& league)
        : ConnectionStateMatchmaking(context, league)
        , _waitedCycleCap(engine::ToInt32(
              2 * Const::Get("matchmaking_elo_range") / Const::Get("matchmaking_elo_range_increase") + 1))
    {
        _elo = engine::RefCast<club::VOLeagueTemplate>(league)->League
            * WholeConstant("matchmaking_league_elo_factor");
        _waitCyclesBeforeOffline = _waitedCycleCap
            + WholeConstant("matchmaking_league_offline_additional_cycles") + RecentOfflineGames();
        LogRelay(fmt::format("Cycle Cap for League MM: {}", _waitedCycleCap));
    }

    ConnectionState Kind() const override { return ConnectionState::LeagueMatchmaking; }

private:
    std::string Key() const override { return "league"; }
    RelayLobby GetLobby() const override { return RelayGameConst::GetLobby("league"); }
    RoomFilter GetSqlFilter(int waitedCycles) const override
    {
        return ConnectionStateMatchmaking::GetSqlFilter(std::min(waitedCycles, _waitedCycleCap));
    }

    const int _waitedCycleCap;
};

// Both leave the room of their last match. One creates a room for the other, who tries until he is in it.
class ConnectionStateCustomMatchmaking final : public ConnectionStateMatchmaking {
public:
    ConnectionStateCustomMatchmaking(ConnectionContext& context, const Template& searchTemplate,
        core::MongoId opponentUserId, bool localPlayerIsMaster)
        : ConnectionStateMatchmaking(context, searchTemplate)
        , _opponentUserId(std::move(opponentUserId))
        , _isMaster(localPlayerIsMaster)
    {
    }

    ConnectionState Kind() const override { return ConnectionState::CustomMatchmaking; }

    void OnCreatedRoom() override { }
    void OnRandomJoinFailed(RoomError error) override { EndIfRefused(error); }
    void OnJoinRoomFailed(RoomError error) override { EndIfRefused(error); }

    void OnJoinedRoom() override
    {
        if (!IsInLastRoom())
            return ConnectionStateMatchmaking::OnJoinedRoom();
        Context.ConnectionLostTimestamp.reset();
        _bus.Publish(RejoinedGameMessage{this});
    }

private:
    // It goes by what the client is now, so that it also finds its way after a lost connection.
    engine::Routine MatchmakingSearchCycle() override
    {
        // The agreement must reach the other before the room is left. It may be waiting behind an emote, and
        // either side may have to reconnect first.
        const double latest = Now() + Patience(), latestMeeting = Now() + kLongestRematchSearch;
        co_await engine::Until(
            [&] { return !_events->HasUnacknowledgedEvents() || IsOutOfReach() || Now() >= latest; });
        co_await SaveChanges();
        if (!_isMaster)
            LogRelay("Starting Join Routine for custom game");
        for (;;) {
            co_await engine::Until([&] {
                return _client.IsConnectedAndReady()
                    && (_client.IsOnMaster() || IsInLastRoom() || Now() >= latestMeeting);
            });
            if (Now() >= latestMeeting)
                co_return GiveUp("popup_game_void");
            if (IsInLastRoom())
                _client.LeaveRoom();
            else if (_isMaster)
                CreateRoomWithUser();
            else
                co_await JoinCustomGameRoutine();
            co_await engine::NextFrame();
        }
    }

    void CreateRoomWithUser()
    {
        LogRelay("Creating room for custom game with user " + _opponentUserId.Value());
        RoomOptions options = RelayGameConst::CustomGameRoomOptions;
        options.Properties.ReservedFor = _opponentUserId;
        CreateRoom(options);
    }

    engine::Routine JoinCustomGameRoutine()
    {
        co_await engine::RealSeconds(kBetweenJoins);
        JoinRandomRoom(0);
    }

    RelayLobby GetLobby() const override { return RelayGameConst::GetLobby("custom"); }
    RoomFilter GetSqlFilter(int) const override
    {
        return RelayGameConst::GetSqlFilterForCustomGame(_changes->Club().User->Id);
    }

    bool IsInLastRoom() const { return _client.CurrentRoom() && _client.CurrentRoom()->Name == _lastRoom; }

    // Returns whether one of the two has left the last room for good.
    bool IsOutOfReach() const
    {
        return _client.IsOnMaster()
            || (IsInLastRoom()
                && _client.CurrentRoom()->PlayerCount() < RelayGameConst::MAX_PLAYERS_PER_ROOM);
    }

    const core::MongoId _opponentUserId;
    const bool _isMaster;
    const std::string _lastRoom = Context.MatchRoomName;
    core::EnsuredService<IRelayEventManager> _events;
};

}

NewState MakeConnectionStateMatchmaking(ConnectionContext& context, const Template& searchTemplate)
{
    return std::make_unique<ConnectionStateMatchmaking>(context, searchTemplate);
}

NewState MakeConnectionStateLeagueMatchmaking(ConnectionContext& context, const Template& league)
{
    return std::make_unique<ConnectionStateLeagueMatchmaking>(context, league);
}

NewState MakeConnectionStateCustomMatchmaking(ConnectionContext& context, const Template& searchTemplate,
    const core::MongoId& opponentUserId, bool localPlayerIsMaster)
{
    return std::make_unique<ConnectionStateCustomMatchmaking>(
        context, searchTemplate, opponentUserId, localPlayerIsMaster);
}

}
