#include "engine/scene/Component.h"
#include "match/Game.h"
#include "match/pieces/BallBehaviourModule.h"
#include "match/pieces/PlayerDataProvider.h"
#include "match_flow/GameManager.h"
#include "world/GameEntity.h"
#include "world/GameEntityComponent.h"

#include <glm/geometric.hpp>

namespace match_flow {
namespace {

// Stands on the grass and gives a touch that missed a footballer to the one who was meant.
class GroundInputComponent final : public engine::Component, public world::IClickableSceneObject {
public:
    void OnClicked(world::Cell cell) override
    {
        Interact({static_cast<float>(cell.X()) + 0.5f, 0, static_cast<float>(cell.Y()) + 0.5f},
            world::InteractionType::Click);
    }
    bool OnDrag(glm::vec3 worldPos) override { return Interact(worldPos, world::InteractionType::HeldDown); }
    void OnPointerEnter() override { }
    void OnPointerExit() override { }

    static const engine::Table kTable;

private:
    // Returns whether somebody was near enough.
    bool Interact(const glm::vec3& point, world::InteractionType type) const
    {
        const engine::Ref<match::Game> game = _gameManager->GetCurrentGame();
        const engine::Handle<match::BasePlayerDataProvider> player =
            game && game->GetBall() ? Find(*game, point) : nullptr;
        const auto interaction = player ? player->Owner()->GetModule<world::IEntityInteraction>() : nullptr;
        if (interaction)
            interaction->Interact(type);
        return static_cast<bool>(interaction);
    }

    // Near the ball, the own footballer who holds it is meant. Elsewhere it is the nearest one, or his ghost.
    engine::Handle<match::BasePlayerDataProvider> Find(const match::Game& game, const glm::vec3& point) const
    {
        const auto squaredDistance = [&](engine::FixedVector2 place) {
            const glm::vec3 way = match::ToWorld(place) - point;
            return glm::dot(way, way);
        };
        const engine::Handle<match::BasePlayerDataProvider> holder = game.GetPlayerWithBallPossession();
        if (holder && holder->IsOwn()
            && squaredDistance(game.GetBall()->RootPosition().Position()) < _maxFinderRange)
            return holder;

        engine::Handle<match::BasePlayerDataProvider> nearest;
        float best = _maxFinderRange;
        for (const auto& footballer : game.GetEntitesForTeam(game.UserTeam())) {
            for (const auto& piece : {footballer, footballer->GetGhost()}) {
                if (piece && squaredDistance(piece->Position()) < best) {
                    best = squaredDistance(piece->Position());
                    nearest = piece;
                }
            }
        }
        return nearest;
    }

    float _maxFinderRange = 15; // It is compared with squared distances.
    core::EnsuredService<IGameManager> _gameManager;
};

const engine::Table GroundInputComponent::kTable = engine::Describe<GroundInputComponent, engine::Component>(
    "GroundInputComponent", {{"MaxFinderRange", &GroundInputComponent::_maxFinderRange}});

}
}
