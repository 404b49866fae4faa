#pragma once

#include "core/MessageBus.h"
#include "core/Services.h"
#include "model/app/StatisticRules.h"

#include <map>
#include <memory>
#include <string>

namespace app {

// The counters of a new record are in place.
struct StatisticsReceivedMessage : core::MessageBase { };

// Reads the counters of what the player has done. Changes do the counting.
class IStatistics : public core::IService {
public:
    virtual float GetStatValue(const std::string& name) const = 0; // 0 when there is none
    virtual const std::map<std::string, float>& Stats() const = 0;
};

std::unique_ptr<IStatistics> MakeStatistics(core::Service<core::IMessageBus>);

}
