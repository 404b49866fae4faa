#include "engine/scene/Object.h"
#include "engine/scene/Runtime.h"
#include "match/pieces/BallAnimationModule.h"
#include "match/pieces/BallBehaviourModule.h"
#include "match/pieces/PlayerBehaviourModule.h"
#include "park_view/entities/MeshRenderModule.h"
#include "world/GameEntity.h"

#include <glm/gtc/quaternion.hpp>

#include <cmath>

namespace match {
namespace {

constexpr glm::vec3 kUp{0, 1, 0};
constexpr float kAgility = 16; // How fast a picture catches up with a turn or a short jump, in a second.
constexpr float kLongestGlide = 3; // A piece that is put farther away is there at once.

// Stands on the top object of a piece's model and keeps it where the piece is, between its last two steps.
class BodyPicture : public engine::Component, public park_view::IEntityView {
public:
    void BindEntity(world::GameEntity& entity) override
    {
        _body = entity.GetModule<FixedPointPositionModule>();
        if (const auto footballer = entity.GetModule<BasePlayerBehaviourModule>()) {
            footballer->BallJoint = _ballJoint;
            footballer->TacklingAttachmentJoint = _tackleJoint;
        }
        _shown = _body->PicturePosition(1);
        Show(1);
    }

    void Update(float seconds) override
    {
        // Ghosts, which have no body, follow the pointer at once.
        if (_body)
            Show(_body->Body() < 0 ? 1 : 1 - std::exp(-kAgility * seconds));
    }

    static const engine::Table kTable;

protected:
    virtual void Turn(glm::vec3 /* moved */, float catchUp)
    {
        const Fixed degrees = _body->ShownStance ? _body->ShownStance->Rotation : _body->Rotation();
        const glm::quat rotation = glm::angleAxis(glm::radians(static_cast<float>(degrees)), kUp);
        Transform().SetRotation(glm::slerp(Transform().Rotation(), rotation, catchUp));
    }
    // Returns the place to which something other than the physics takes the picture.
    virtual std::optional<glm::vec3> Detour() const
    {
        return _body->ShownStance ? std::optional(_body->PicturePosition(1)) : std::nullopt;
    }
    virtual void Place(glm::vec3 position) { Transform().SetPosition(position); }

    engine::Handle<FixedPointPositionModule> _body;

private:
    void Show(float catchUp)
    {
        const std::optional<glm::vec3> detour = Detour();
        const glm::vec3 place =
            detour.value_or(_body->PicturePosition(engine::Runtime::Current().Time().StepShare));
        const bool hasJumped = std::exchange(_jumps, _body->Jumps()) != _body->Jumps();
        if (std::exchange(_isOnDetour, detour.has_value()) != detour.has_value() || hasJumped)
            _lag = glm::distance(_shown, place) < kLongestGlide ? _shown - place : glm::vec3(0);
        _lag *= 1 - catchUp;
        const glm::vec3 before = std::exchange(_shown, place + _lag);
        Place(_shown);
        Turn(_shown - before, catchUp);
    }

    // A footballer has the ball at the first while he kicks, and a tackler at the second. Other pieces have
    // neither.
    engine::Handle<engine::Object> _ballJoint, _tackleJoint;
    glm::vec3 _shown{0}, _lag{0};
    int _jumps = 0;
    bool _isOnDetour = false;
};

const engine::Table BodyPicture::kTable = engine::Describe<BodyPicture, engine::Component>(
    "BodyPicture", {{"BallJoint", &BodyPicture::_ballJoint}, {"TackleJoint", &BodyPicture::_tackleJoint}});

// The same for the ball. The top object stays on the grass, with the shadow; the sphere below it flies and
// rolls.
class BallTransform final : public BodyPicture {
public:
    void BindEntity(world::GameEntity& entity) override
    {
        _ball = entity.GetModule<BallBehaviourModule>();
        _animation = entity.GetModule<BallAnimationModule>();
        BodyPicture::BindEntity(entity);
    }

    void LateUpdate(float) override
    {
        if (_inSight && _ball && _ball->Game())
            _inSight->SetActive(_ball->Game()->TurnActive());
    }

    static const engine::Table kTable;

private:
    std::optional<glm::vec3> Detour() const override
    {
        if (const std::optional<glm::vec3> rolled = _animation->ShownPlace())
            return rolled;
        if (!_ball->PictureJoint)
            return BodyPicture::Detour();
        const glm::vec3 foot = _ball->PictureJoint->Transform().Position();
        return glm::vec3(foot.x, std::max(foot.y, _body->Height), foot.z);
    }

    void Place(glm::vec3 position) override
    {
        Transform().SetPosition({position.x, 0, position.z});
        _sphere->Transform().SetLocalPosition({0, position.y, 0});
    }

    void Turn(glm::vec3 moved, float) override
    {
        const glm::vec3 axis = glm::cross(kUp, moved);
        const float length = glm::length(axis);
        if (length < 1e-5f)
            return;
        engine::Transform& sphere = _sphere->Transform();
        const glm::quat roll = glm::angleAxis(length / static_cast<float>(BallOffsetY), axis / length);
        sphere.SetLocalRotation(glm::normalize(roll * sphere.LocalRotation()));
    }

    engine::Handle<engine::Object> _sphere;
    engine::Handle<engine::Object> _inSight; // It shows through the figures. A ghost has none.
    engine::Handle<BallBehaviourModule> _ball;
    engine::Handle<BallAnimationModule> _animation;
};

const engine::Table BallTransform::kTable = engine::Describe<BallTransform, BodyPicture>(
    "BallTransform", {{"Sphere", &BallTransform::_sphere}, {"InSight", &BallTransform::_inSight}});

}
}
