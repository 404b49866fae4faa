#pragma once

#include "core/MessageBus.h"
#include "core/Services.h"
#include "model/triggers/TriggerRules.h"

#include <memory>
#include <vector>

namespace net {
class IChanges;
}

namespace triggers {

// Follows the conditions of all triggers that are waiting, and fires each when the last one is fulfilled.
class ITriggerManager : public core::IService {
public:
    // Returns the triggers that are being followed, in the order of the templates.
    virtual std::vector<engine::Ref<VOTrigger>> ActiveTriggers() const = 0;
    // Returns an empty Ref unless the trigger is being followed.
    virtual engine::Ref<VOTrigger> GetTriggerById(const core::MongoId& id) const = 0;
    virtual void RemoveTrigger(const VOTrigger& trigger) = 0; // Only a development run may.
    // Returns the triggers that were used up in this run, in the order in which they fired.
    virtual const std::vector<engine::Ref<VOTrigger>>& SessionTriggers() const = 0;
};

std::unique_ptr<ITriggerManager> MakeTriggerManager(
    core::Service<core::IMessageBus>, core::Service<net::IChanges>);

}
