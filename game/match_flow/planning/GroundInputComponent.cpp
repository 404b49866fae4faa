#include "engine/scene/Component.h"
#include "match/Game.h"
#include "match/pieces/BallBehaviourModule.h"
#include "match/pieces/PlayerBehaviourModule.h"
#include "match_flow/GameManager.h"
#include "world/GameEntity.h"
#include "world/GameEntityComponent.h"
#include "world/InputManager.h"

#include <glm/geometric.hpp>

#include <algorithm>

namespace match_flow {
namespace {

// Stands on the grass and gives a touch that missed a footballer to the one who was meant.
class GroundInputComponent final : public engine::Component, public world::IClickableSceneObject {
public:
    // A cell is too coarse to tell two rings apart.
    void OnClicked(world::Cell) override
    {
        Interact(
            {_inputManager->HandledTouchX, 0, _inputManager->HandledTouchY}, world::InteractionType::Click);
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

    // In a ring, the footballer or ghost who stands in it is meant. Near the ball it is the own footballer
    // who holds it, and elsewhere the nearest one.
    engine::Handle<match::BasePlayerDataProvider> Find(const match::Game& game, const glm::vec3& point) const
    {
        const auto squaredDistance = [&](engine::FixedVector2 place) {
            const glm::vec3 way = match::ToWorld(place) - point;
            return glm::dot(way, way);
        };
        match::Footballers pieces;
        for (const auto& footballer : game.GetEntitesForTeam(game.UserTeam())) {
            pieces.push_back(footballer);
            if (const auto ghost = footballer->GetGhost())
                pieces.push_back(ghost);
        }
        std::ranges::stable_sort(pieces, {}, [&](auto& piece) { return squaredDistance(piece->Position()); });

        for (const auto& piece : pieces) {
            const auto ring = static_cast<float>(piece->PhysicsModule().BallReach());
            if (squaredDistance(piece->Position()) <= ring * ring)
                return piece;
        }
        const engine::Handle<match::BasePlayerDataProvider> holder = game.GetPlayerWithBallPossession();
        if (holder && holder->IsOwn() && squaredDistance(game.GetBall()->Position()) < _maxFinderRange)
            return holder;
        return squaredDistance(pieces.front()->Position()) < _maxFinderRange ? pieces.front() : nullptr;
    }

    float _maxFinderRange = 15; // It is compared with squared distances.
    core::EnsuredService<IGameManager> _gameManager;
    core::EnsuredService<world::IInputManager> _inputManager;
};

const engine::Table GroundInputComponent::kTable = engine::Describe<GroundInputComponent, engine::Component>(
    "GroundInputComponent", {{"MaxFinderRange", &GroundInputComponent::_maxFinderRange}});

}
}
