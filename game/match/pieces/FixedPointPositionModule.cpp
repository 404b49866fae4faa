#include "match/pieces/FixedPointPositionModule.h"

#include "match/Pitch.h"

#include <glm/common.hpp>

namespace match {

FixedVector2 FixedPointPositionModule::Position() const
{
    return _pitch ? _pitch->World.Position(_body) : _stance.Position;
}

Fixed FixedPointPositionModule::Rotation() const
{
    return _pitch ? _pitch->World.Rotation(_body) : _stance.Rotation;
}

FixedVector2 FixedPointPositionModule::Velocity() const
{
    return _pitch ? _pitch->World.Velocity(_body) : FixedVector2();
}

bool FixedPointPositionModule::IsAwake() const { return _pitch && _pitch->World.IsAwake(_body); }

void FixedPointPositionModule::SetPosition(FixedVector2 position)
{
    _stance.Position = _before = position;
    ++_jumps;
    if (_pitch)
        _pitch->World.SetPosition(_body, position);
}

void FixedPointPositionModule::SetRotation(Fixed degrees)
{
    _stance.Rotation = degrees;
    if (_pitch)
        _pitch->World.SetRotation(_body, degrees);
}

void FixedPointPositionModule::SetVelocity(FixedVector2 velocity)
{
    if (_pitch)
        _pitch->World.SetVelocity(_body, velocity);
}

void FixedPointPositionModule::ApplyForce(FixedVector2 force)
{
    if (_pitch)
        _pitch->World.ApplyForce(_body, force);
}

void FixedPointPositionModule::ApplyImpulse(FixedVector2 impulse)
{
    if (_pitch)
        _pitch->World.ApplyImpulse(_body, impulse);
}

void FixedPointPositionModule::ResetDynamics()
{
    if (_pitch)
        _pitch->World.ResetDynamics(_body);
}

void FixedPointPositionModule::Wake()
{
    if (_pitch)
        _pitch->World.Wake(_body);
}

void FixedPointPositionModule::ChangeLayer(const std::string& name)
{
    if (_pitch)
        _pitch->World.SetLayer(_body, name);
}

void FixedPointPositionModule::ForgetContacts()
{
    if (!_pitch)
        return;
    _pitch->World.Disable(_body);
    _pitch->World.Enable(_body);
}

void FixedPointPositionModule::SetBody(Pitch& pitch, int body)
{
    _pitch = &pitch;
    _body = body;
}

glm::vec3 FixedPointPositionModule::PicturePosition(float share) const
{
    if (ShownStance)
        return ToWorld(ShownStance->Position, Height);
    return glm::mix(ToWorld(_before, Height), ToWorld(Position(), Height), share);
}

}
