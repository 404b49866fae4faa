#pragma once

#include "core/MessageBus.h"
#include "core/Services.h"
#include "model/club/VOPlayerLevelTemplate.h"

#include <memory>

namespace net {
class IChanges;
}

namespace club {

// Knows the levels of footballers. It raises one whose experience has grown, and lets the player celebrate
// it.
class IPlayerLevelProvider : public core::IService {
public:
    virtual engine::Ref<VOPlayerLevelTemplate> GetPlayerLevelTemplateByLevel(int level) const = 0; // or empty
};

std::unique_ptr<IPlayerLevelProvider> MakePlayerLevelProvider(
    core::Service<core::IMessageBus>, core::Service<net::IChanges>);

}
