#pragma once

#include "core/MessageBus.h"
#include "core/Services.h"
#include "model/boosters/VOBooster.h"
#include "ui/BaseWindow.h"

#include <memory>

namespace feedback {
class IMusicManager;
}
namespace net {
class IChanges;
}

namespace boosters {

// The server has rolled the same cards, so they may be turned.
struct OpenBoosterValidatedMessage : core::MessageBase {
    engine::Ref<VOBooster> Booster;
};

struct BoosterGameWindowAction final : ui::BaseWindowAction {
    engine::Ref<VOBooster> Booster;
};

// Leads the player through the opening of his packs. Their rules are in model/boosters/BoosterChanges.h.
class IBoosterManager : public core::IService {
public:
    // Opens the first pack of that kind and shows it. Returns false when the club has none, when another one
    // is still open, and when the data is faulty.
    virtual bool OpenBooster(const core::MongoId& templateId) = 0;
    // Shows the pack whose cards are not taken yet, and returns whether there is one.
    virtual bool ShowOpenBooster() = 0;
    virtual bool IsWaitingForValidation(const VOBooster& booster) const = 0;

    // This device remembers the turned cards, so that none is face down again after a lost connection.
    virtual void RevealItem(const VOBooster& booster, const VOBoosterItem& item) = 0;
    virtual void RedeemItems(const VOBooster& booster) = 0;
    virtual int GetKeyAmount() const = 0;
};

std::unique_ptr<IBoosterManager> MakeBoosterManager(
    core::Service<core::IMessageBus>, core::Service<net::IChanges>, core::Service<feedback::IMusicManager>);

}
