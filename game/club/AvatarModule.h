#pragma once

#include "model/club/VOAvatar.h"
#include "world/EntityModules.h"

namespace club {

// What the figure of an entity wears.
class AvatarModule final : public world::Module {
public:
    AvatarModule(engine::Ref<VOAvatar> playerAvatar, engine::Ref<VOAvatar> teamAvatar)
        : PlayerAvatar(std::move(playerAvatar))
        , TeamAvatar(std::move(teamAvatar))
    {
    }

    const engine::Ref<VOAvatar> PlayerAvatar; // hair, head, skin and shoes
    const engine::Ref<VOAvatar> TeamAvatar; // shirt, trousers and socks
};

}
