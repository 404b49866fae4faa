#pragma once

#include "core/MessageBus.h"
#include "core/Services.h"
#include "model/club/ClubMessages.h"
#include "model/club/VOPlayer.h"

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace net {
class IChanges;
}

namespace club {

// The squad. Its rules are in model/club/PlayerRules.h and its changes in model/club/SquadChanges.h.
class IPlayerManager : public core::IService {
public:
    virtual std::vector<engine::Ref<VOPlayer>> GetUserPlayers() const = 0;
    virtual engine::Ref<VOPlayer> GetUserPlayer(const core::MongoId& playerId) const = 0; // empty for none

    // Returns his stamina of this moment. Screens show this, because the record is not written as time
    // passes.
    virtual int GetStamina(const VOPlayer& player) const = 0;
    virtual int64_t GetSecondsToNextStamina(const VOPlayer& player) const = 0; // 0 when he is rested
    virtual float GetStaminaRegenTime() const = 0; // minutes a point
    // Sets the reminder to the moment at which the line-up has rested. Each change of the club does this too.
    virtual void ScheduleStaminaNotification() = 0;

    virtual int GetSellPrice(const VOPlayer& player) const = 0;
    virtual bool MaySellPlayer(const VOPlayer& player) const = 0;
    virtual void SellPlayer(const VOPlayer& player) = 0;

    virtual bool PlayerLimitReached() const = 0;
    // Tells the player when it is, and leads him from that window to his squad.
    virtual void HandleTeamLimit(const std::string& windowType) = 0;

    // Returns the footballers who have joined since the marks were reset. This device keeps the marks.
    virtual std::vector<engine::Ref<VOPlayer>> GetNewUserPlayers() const = 0;
    virtual void ResetNewPlayers() = 0;
};

std::unique_ptr<IPlayerManager> MakePlayerManager(
    core::Service<core::IMessageBus>, core::Service<net::IChanges>);

}
