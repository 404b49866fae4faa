#include "engine/scene/Object.h"
#include "feedback/effects/EffectsHelper.h"
#include "match/Game.h"
#include "match/pieces/PlayerDataProvider.h"
#include "park_view/entities/MeshRenderModule.h"
#include "world/GameEntity.h"

namespace match {
namespace {

// Shows by the ring that a footballer stands in whether he has the ball, and lets the better ones glitter.
class PlayerVisualsVisibilityComponent final : public engine::Component, public park_view::IEntityView {
public:
    void BindEntity(world::GameEntity& entity) override
    {
        _player = entity.GetModule<BasePlayerDataProvider>();
        const club::PlayerQuality quality = _player->Data().Player->PlayerQuality;
        if (quality != club::PlayerQuality::Bronze) {
            feedback::EffectsHelper::PlayParticles(_player->Game().Bus(),
                quality == club::PlayerQuality::Gold ? "GoldPlayerEffect" : "SilverPlayerEffect",
                glm::vec3(0), &GetObject());
        }
        LateUpdate(0);
    }

    void LateUpdate(float) override
    {
        if (!_player || !_player->Data().Game)
            return;
        const bool isHolder = _player->HoldsBall();
        const bool isChosen = _chosenRing && _player->Selected() && !isHolder;
        _ring->SetActive(!isHolder && !isChosen);
        _holderRing->SetActive(isHolder);
        if (_chosenRing)
            _chosenRing->SetActive(isChosen);
    }

    static const engine::Table kTable;

private:
    engine::Handle<engine::Object> _ring, _holderRing;
    engine::Handle<engine::Object> _chosenRing; // It shows who is being dragged; opponents have none.
    engine::Handle<BasePlayerDataProvider> _player;
};

const engine::Table PlayerVisualsVisibilityComponent::kTable =
    engine::Describe<PlayerVisualsVisibilityComponent, engine::Component>("PlayerVisualsVisibilityComponent",
        {
            {"Ring", &PlayerVisualsVisibilityComponent::_ring},
            {"HolderRing", &PlayerVisualsVisibilityComponent::_holderRing},
            {"ChosenRing", &PlayerVisualsVisibilityComponent::_chosenRing},
        });

}
}
