#pragma once

#include "online/states/RelayConnectionState.h"

#include <memory>

// A new state does nothing until it is entered.
namespace online {

using NewState = std::unique_ptr<IRelayConnectionState>;

NewState MakeConnectionStateIdle(ConnectionContext& context);
NewState MakeConnectionStateOffline(ConnectionContext& context);

NewState MakeConnectionStateMatchmaking(
    ConnectionContext& context, const engine::Ref<match_flow::VOGameTemplate>& searchTemplate);
NewState MakeConnectionStateLeagueMatchmaking(
    ConnectionContext& context, const engine::Ref<match_flow::VOGameTemplate>& league);
NewState MakeConnectionStateCustomMatchmaking(ConnectionContext& context,
    const engine::Ref<match_flow::VOGameTemplate>& searchTemplate, const core::MongoId& opponentUserId,
    bool localPlayerIsMaster);

NewState MakeConnectionStateIngame(ConnectionContext& context);
NewState MakeConnectionStateAfterGame(ConnectionContext& context);

}
