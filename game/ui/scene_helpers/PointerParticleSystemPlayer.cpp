#include "engine/draw/ParticleSystem.h"

namespace ui {
namespace {

// Plays particles when a control or a clip calls it.
class PointerParticleSystemPlayer final : public engine::Component {
public:
    void PlayParticleSystem() { _particleSystemToPlay->Play(); }

    static const engine::Table kTable;

private:
    engine::Handle<engine::ParticleSystem> _particleSystemToPlay;
};

const engine::Table PointerParticleSystemPlayer::kTable =
    engine::Describe<PointerParticleSystemPlayer, engine::Component>("PointerParticleSystemPlayer",
        {{"ParticleSystemToPlay", &PointerParticleSystemPlayer::_particleSystemToPlay}},
        {{"PlayParticleSystem", &PointerParticleSystemPlayer::PlayParticleSystem}});

}
}
