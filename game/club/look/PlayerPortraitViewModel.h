#pragma once

#include "core/Services.h"
#include "engine/canvas/Image.h"

namespace net {
class IChanges;
}

namespace club {

class IAvatarManager;
struct VOAvatar;

// Draws a footballer's head and shoulders on the layers of styles/Portrait.
class PlayerPortraitViewModel final : public engine::Component {
public:
    // The shirt is that of `kit`, or without one that of the player's club. Without an avatar the placeholder
    // is shown.
    void SetAvatar(const engine::Ref<VOAvatar>& avatar, const engine::Ref<VOAvatar>& kit = {});
    const engine::Ref<VOAvatar>& Avatar() const { return _avatar; }

    static const engine::Table kTable;

private:
    engine::Ref<VOAvatar> _avatar;
    engine::Handle<engine::Object> _portrait, _placeholder;
    engine::Handle<engine::Image> _torso, _head, _eyes, _hair, _beard;
    float _torsoColorScale = 1, _headColorScale = 1, _hairColorScale = 1, _beardColorScale = 1; // brightness
    core::EnsuredService<IAvatarManager> _avatarManager;
    core::EnsuredService<net::IChanges> _changes;
};

}
