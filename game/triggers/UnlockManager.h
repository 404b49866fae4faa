#pragma once

#include "core/MessageBus.h"
#include "core/Services.h"
#include "model/triggers/UnlockRules.h"

#include <memory>
#include <string>

namespace net {
class IChanges;
}

namespace triggers {

// A new record has brought the open features.
struct UnlockedObjectsReceivedMessage : core::MessageBase { };

// Knows which features are open to the player. Actions open and close them.
class IUnlockManager : public core::IService {
public:
    virtual bool IsFeatureUnlocked(UnlockableFeature feature) const = 0; // None is before the login.
    // Returns whether the feature is open, and tells the player in a popup when it is not.
    virtual bool Require(UnlockableFeature feature) = 0;
};

std::unique_ptr<IUnlockManager> MakeUnlockManager(
    core::Service<core::IMessageBus>, core::Service<net::IChanges>);

// What the player is told about a feature that is still locked.
std::string FeatureLockedTitle();
std::string FeatureLockedText(UnlockableFeature feature);

}
