#pragma once

#include "feedback/sound/SoundManager.h"
#include "world/EntityModules.h"

namespace park {

// Plays the sounds of its entity.
class SoundModule final : public world::IGameEntityModule {
public:
    explicit SoundModule(core::Service<feedback::ISoundManager> soundManager)
        : _soundManager(soundManager)
    {
    }

    void PlaySound(const std::string& name) { _soundManager->PlaySound(name); }

private:
    core::Service<feedback::ISoundManager> _soundManager;
};

}
