#pragma once

#include "core/MessageBus.h"
#include "core/Services.h"
#include "model/club/VOGameTeam.h"

#include <functional>
#include <memory>
#include <vector>

namespace economy {
class IPaymentManager;
}
namespace net {
class IBatchManager;
class IChanges;
}
namespace products {
class IConsumablesManager;
}

namespace club {

class IPlayerManager;

// A footballer was dropped on a place of the lineup. The team manager puts him there.
struct TeamPlayerUpdatedMessage : core::MessageBase {
    engine::Ref<VOPlayer> Player;
    int SlotNumber;
};

// The place on which he was dropped says this afterwards.
struct FieldPlayerSlotChangedMessage : core::MessageBase {
    engine::Ref<VOPlayer> NewPlayer;
    engine::Ref<VOPlayer> OldPlayer; // empty when nobody was there
};

// The lineup: six places, the goalkeeper's first.
class ITeamManager : public core::IService {
public:
    virtual engine::Ref<VOTeam> GetTeam() const = 0; // empty before the login
    virtual std::vector<engine::Ref<VOPlayer>> GetTeamPlayers() const = 0; // of the filled places, in order
    // Both are empty when there is none.
    virtual engine::Ref<VOTeamSlot> GetTeamSlot(const VOPlayer& player) const = 0;
    virtual engine::Ref<VOTeamSlot> GetTeamSlot(int position) const = 0;
    virtual bool IsPlayerInTeam(const VOPlayer& player) const = 0;
    virtual bool HasTwinInLineup(const VOPlayer& player) const = 0; // Another copy of this star plays.
    virtual engine::Ref<VOGameTeam> GetGameTeam() const = 0; // the club as one side of a match

    virtual bool ValidateActiveTeam() const = 0; // somebody plays in every place

    // Returns true when something BLOCKS a match. The popup says what it is and offers the remedies.
    // `onFixed` runs when they have made the lineup ready, and never when the player leaves it blocked.
    enum class Popup { Show, None };
    virtual bool ValidateTeamForMatch(Popup popup, std::function<void()> onFixed = {}) = 0;
};

std::unique_ptr<ITeamManager> MakeTeamManager(core::Service<core::IMessageBus>, core::Service<net::IChanges>,
    core::Service<IPlayerManager>, core::Service<net::IBatchManager>, core::Service<economy::IPaymentManager>,
    core::Service<products::IConsumablesManager>);

}
