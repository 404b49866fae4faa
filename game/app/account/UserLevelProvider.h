#pragma once

#include "core/MessageBus.h"
#include "core/Services.h"
#include "feedback/popups/NotificationData.h"
#include "model/app/LevelChanges.h"

#include <glm/vec3.hpp>

#include <memory>

namespace net {
class IChanges;
}

namespace app {

// The data of LevelUpNotification. Its title is the number of the level.
struct LevelUpNotificationData : feedback::BaseNotificationData {
    std::string Username; // as the player wrote it
    engine::Ref<VOLevelTemplate> NewLevel;
};

// Takes the club to its next level as soon as it has the experience, and celebrates each level.
class IUserLevelProvider : public core::IService {
public:
    virtual UserLevel Level() const = 0;
};

std::unique_ptr<IUserLevelProvider> MakeUserLevelProvider(
    core::Service<net::IChanges>, core::Service<core::IMessageBus>);

// Lets experience fly from a place in world space to the level bar. It grants nothing; changes do that.
void PlayXpEffect(core::IMessageBus& bus, int amount, const glm::vec3& from);

}
