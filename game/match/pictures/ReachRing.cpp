#include "engine/scene/Object.h"
#include "match/pieces/PlayerBehaviourModule.h"
#include "park_view/marks/GroundShapes.h"
#include "world/GameEntity.h"
#include "world/GameEntityComponent.h"

namespace match {
namespace {

// The ring that a footballer or his ghost stands in. He touches a ball that comes into the ring. The filled
// middle is his body: a tackle begins when two of them touch.
class ReachRing final : public park_view::GroundMark {
public:
    void Shape(const engine::Camera&, engine::Mesh& mesh) const override
    {
        const auto* const bound = GetObject().GetAbove<world::GameEntityComponent>();
        if (!bound || !bound->GameEntity())
            return;
        const Fixed reach = bound->GameEntity()->GetModule<BasePlayerBehaviourModule>()->BallReach();
        const glm::vec2 middle = park_view::OnGround(Transform().Position());
        park_view::AddRing(mesh, middle, {static_cast<float>(PlayerCatchRadius), 0, _fill, _fill});
        park_view::AddRing(mesh, middle, {static_cast<float>(reach), _line, _colour});
    }

    static const engine::Table kTable;

private:
    float _line = 0.13f;
    engine::Colour _colour, _fill;
};

const engine::Table ReachRing::kTable = engine::Describe<ReachRing, park_view::GroundMark>(
    "ReachRing", {{"Line", &ReachRing::_line}, {"Colour", &ReachRing::_colour}, {"Fill", &ReachRing::_fill}});

}
}
