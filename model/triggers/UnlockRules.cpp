#include "model/triggers/UnlockRules.h"

#include "model/Club.h"

#include <algorithm>

namespace triggers {

bool IsFeatureUnlocked(const model::Club& club, UnlockableFeature feature)
{
    return std::ranges::count(club.User->UnlockedObjects, feature) > 0;
}

void UnlockFeature(model::Club& club, UnlockableFeature feature)
{
    if (IsFeatureUnlocked(club, feature))
        return;
    club.User->UnlockedObjects.push_back(feature);
    club.Tell(UnlockedObjectMessage{&club, feature});
}

void LockFeature(model::Club& club, UnlockableFeature feature)
{
    std::erase(club.User->UnlockedObjects, feature);
    club.Tell(LockedFeatureMessage{&club, feature});
}

}
