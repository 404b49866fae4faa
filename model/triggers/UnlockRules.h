#pragma once

#include "model/core/Message.h"
#include "model/triggers/UnlockableFeature.h"

namespace model {
struct Club;
}

namespace triggers {

// A feature that was closed has opened.
struct UnlockedObjectMessage : core::MessageBase {
    UnlockableFeature UnlockedObjectId;
};

// A feature was closed, whether it was open or not.
struct LockedFeatureMessage : core::MessageBase {
    UnlockableFeature LockedFeatureId;
};

bool IsFeatureUnlocked(const model::Club& club, UnlockableFeature feature);
void UnlockFeature(model::Club& club, UnlockableFeature feature);
void LockFeature(model::Club& club, UnlockableFeature feature);

}
