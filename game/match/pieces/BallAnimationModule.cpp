#include "match/pieces/BallAnimationModule.h"

#include "match/pieces/FixedPointPositionModule.h"
#include "park_view/entities/MeshRenderModule.h"
#include "world/GameEntity.h"

namespace match {

void BallAnimationModule::AnimateTo(const glm::vec3& target)
{
    constexpr float kSeconds = 2;
    engine::Object& model = *park_view::ModelOf(*Owner());
    const FixedPointPositionModule& body = *Owner()->GetModule<FixedPointPositionModule>();
    const glm::vec3 start = ShownPlace().value_or(body.PicturePosition(1));
    _shownPlace = start;
    _ballPlace = body.Position();
    _rolling.Cancel();
    _rolling = engine::Tween::Value(model, start, target + glm::vec3(0, body.Height, 0), kSeconds,
        [self = engine::Handle(this)](const glm::vec3& place) {
            if (self)
                self->_shownPlace = place;
        }).With(engine::Ease::SineOut);
}

std::optional<glm::vec3> BallAnimationModule::ShownPlace()
{
    if (_shownPlace && Owner()->GetModule<FixedPointPositionModule>()->Position() != _ballPlace) {
        _rolling.Cancel();
        _shownPlace.reset();
    }
    return _shownPlace;
}

}
