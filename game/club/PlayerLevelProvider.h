#pragma once

#include "core/MessageBus.h"
#include "core/Services.h"
#include "model/club/VOPlayerLevelTemplate.h"

#include <cstdint>
#include <memory>

namespace net {
class IChanges;
}

namespace club {

// Knows the levels of footballers. It raises one whose experience has grown, and lets the player celebrate
// it.
class IPlayerLevelProvider : public core::IService {
public:
    // Both are empty when there is none.
    virtual engine::Ref<VOPlayerLevelTemplate> GetPlayerLevelTemplateByXp(int64_t xp) const = 0;
    virtual engine::Ref<VOPlayerLevelTemplate> GetPlayerLevelTemplateByLevel(int level) const = 0;
};

std::unique_ptr<IPlayerLevelProvider> MakePlayerLevelProvider(
    core::Service<core::IMessageBus>, core::Service<net::IChanges>);

}
