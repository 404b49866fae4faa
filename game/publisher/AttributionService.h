#pragma once

#include "core/Services.h"

#include <memory>
#include <optional>
#include <string>

namespace publisher {

// The library of a service that tells the publisher which advertisement has brought a player. Any function
// may throw.
class IAttributionService : public core::IService {
public:
    virtual void Init(const std::string& advertiserId, const std::string& conversionKey) = 0;
    virtual void SetExistingUser() = 0; // He has played before this installation.
    virtual void SetDebugMode(bool isOn) = 0;
    virtual void SetUserId(const std::string& userId) = 0;
    virtual void MeasureSession() = 0;
    virtual void MeasureEvent(const std::string& name, std::optional<int> level) = 0;
    virtual std::string InstallationId() const = 0; // the service's own; it throws before Init
};

// Returns the stand-in that the game comes with. It writes to the developers' log and sends nothing.
std::unique_ptr<IAttributionService> MakeLoggingAttributionService();

}
