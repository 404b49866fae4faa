#include "core/Localization.h"
#include "net/ServerAddress.h"
#include "online/RelayMessages.h"
#include "online/states/ConnectionStates.h"
#include "ui/text/FadingText.h"

// The two states in the room of a match: before its whistle, and after it.
namespace online {
namespace {

constexpr const char* LOCAL_PLAYER_ACTIVTY_TEXT_ID = "connection_local_player_activity";
constexpr const char* OTHER_PLAYER_ACTIVTY_TEXT_ID = "connection_other_player_activity";

class ConnectionStateIngame : public ReconnectingState {
public:
    using ReconnectingState::ReconnectingState;

    ConnectionState Kind() const override { return ConnectionState::Ingame; }

    void Enter() override
    {
        Context.MatchRoomName = _client.CurrentRoom() ? _client.CurrentRoom()->Name : _roomBefore;
        Context.Manager.LockCurrentRoom();
    }

    void Terminate() override
    {
        StopReconnecting();
        Context.MatchRoomName.clear();
        HideTexts();
    }

    void GiveUp(const std::string& reason) override
    {
        ShowPopup(reason);
        LoseConnection();
    }

    // The client is outside the room, so the relay has removed it. The answer says whether that is final.
    // Then the server has been reached, so the player is not told that it is away.
    void OnConnectionEstablished() override { _client.JoinRoom(Context.MatchRoomName); }

    void OnJoinRoomFailed(RoomError error) override
    {
        if (error == RoomError::NoSuchRoom || error == RoomError::NotAMember
            || error == RoomError::ClosedOrFull)
            GiveUp("popup_relay_connection_broke");
    }

    void OnJoinedRoom() override
    {
        Context.ConnectionLostTimestamp.reset();
        Hide(LOCAL_PLAYER_ACTIVTY_TEXT_ID);
        _bus.Publish(RejoinedGameMessage{this});
    }

    void OnDisconnectedFromRelay() override
    {
        if (Context.ConnectionLostTimestamp)
            Show(LOCAL_PLAYER_ACTIVTY_TEXT_ID,
                net::ServerAddress::IsAnothers() ? "connection_text_server_inactive"
                                                 : "connection_text_local_player_inactive");
    }

    // The match tells the player of it, unless its last turn is running.
    void OnPlayerDisconnected(const RelayPlayer& player) override
    {
        Hide(OTHER_PLAYER_ACTIVTY_TEXT_ID);
        _bus.Publish(RelayPlayerDisconnectedMessage{this, player});
    }

    void OnPlayerActivityChanged(const RelayPlayer& player) override
    {
        _bus.Publish(PlayerActivityChangedMessage{this, player});
        if (player.IsInactive)
            Show(OTHER_PLAYER_ACTIVTY_TEXT_ID, "connection_text_opponent_inactive");
        else
            Hide(OTHER_PLAYER_ACTIVTY_TEXT_ID);
    }

protected:
    void LoseConnection()
    {
        StopReconnecting();
        HideTexts();
        const RelayPlayer own = _client.LocalPlayer();
        _client.Disconnect();
        _bus.Publish(RelayPlayerDisconnectedMessage{this, own});
    }

    void HideTexts()
    {
        Hide(LOCAL_PLAYER_ACTIVTY_TEXT_ID);
        Hide(OTHER_PLAYER_ACTIVTY_TEXT_ID);
    }

private:
    void Show(const char* id, const char* key)
    {
        _bus.Publish(ui::ShowNonFadingTextMessage{this, id, core::Loca::Get(key)});
    }
    void Hide(const char* id) { _bus.Publish(ui::HideNonFadingTextMessage{this, id}); }

    const std::string _roomBefore =
        Context.MatchRoomName; // The whistle may come while the connection is lost.
};

// The two can still talk and agree on a rematch. A lost connection is tried once more, and costs nothing.
class ConnectionStateAfterGame final : public ConnectionStateIngame {
public:
    using ConnectionStateIngame::ConnectionStateIngame;

    ConnectionState Kind() const override { return ConnectionState::AfterGame; }

    void Enter() override
    {
        ConnectionStateIngame::Enter();
        if (_client.State() == ClientState::Disconnected && _client.KnowsLastServer())
            Reconnect();
    }

    // A rematch takes over an attempt to reconnect.
    void Terminate() override
    {
        Context.MatchRoomName.clear();
        HideTexts();
    }

    void GiveUp(const std::string&) override { LoseConnection(); }

private:
    double Patience() const override { return 0; }
};

}

NewState MakeConnectionStateIngame(ConnectionContext& context)
{
    return std::make_unique<ConnectionStateIngame>(context);
}

NewState MakeConnectionStateAfterGame(ConnectionContext& context)
{
    return std::make_unique<ConnectionStateAfterGame>(context);
}

}
