#pragma once

#include "core/MessageBus.h"
#include "model/guidance/VOTip.h"

#include <memory>
#include <string>
#include <vector>

namespace net {
class IChanges;
}

namespace guidance {

// Asks for the popup of a tip. An unknown tip, or one without pages, shows none.
struct ShowTipMessage : core::MessageBase {
    std::string TipId;
};

// Switches the hand that points at a button of the menus on or off.
struct ShowTutorialMenuHandMessage : core::MessageBase {
    std::string HandId;
    bool Activate = false;
};

// Remembers which of those hands are on, until a new record of the player arrives.
class ITutorialHandActivityProvider {
public:
    virtual ~ITutorialHandActivityProvider() = default;
    virtual bool IsHandActive(const std::string& id) const = 0;
};

// Knows the advisor's tips, and which of them the player has read.
class ITipManager : public core::IService {
public:
    virtual const std::vector<engine::Ref<VOTip>>& GetTips() const = 0;
    virtual engine::Ref<VOTip> GetTip(const core::MongoId& id) const = 0; // empty for an unknown id
    virtual const std::vector<std::string>& KnownTips() const = 0;
    virtual bool UserKnowsTip(const core::MongoId& id) const = 0;
    virtual void TipRead(const VOTip& tip) = 0; // The server hears of it only the first time.
};

std::unique_ptr<ITipManager> MakeTipManager(core::Service<core::IMessageBus>, core::Service<net::IChanges>);

}
