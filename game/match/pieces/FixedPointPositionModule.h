#pragma once

#include "match/GameExtensions.h"
#include "world/EntityModules.h"

#include <optional>
#include <string>

namespace match {

class Pitch;

struct Stance {
    FixedVector2 Position;
    Fixed Rotation;
};

// Where a piece stands on the pitch and how it moves. A piece of the match has a body in the physics. A ghost
// has none: it stands where it is put, and nothing meets it.
class FixedPointPositionModule final : public world::IGameEntityModule {
public:
    FixedVector2 Position() const;
    Fixed Rotation() const;
    FixedVector2 Forward() const { return match::Forward(Rotation()); }
    FixedVector2 Velocity() const;
    bool IsAwake() const;

    void SetPosition(FixedVector2 position); // Wakes the body.
    void SetRotation(Fixed degrees);
    void SetVelocity(FixedVector2 velocity);
    void ApplyForce(FixedVector2 force); // It acts during the next step.
    void ApplyImpulse(FixedVector2 impulse);
    void ResetDynamics();
    void Wake();
    void ChangeLayer(const std::string& name);
    // Whatever the body touches now enters it again in the next step.
    void ForgetContacts();

    void SetBody(Pitch& pitch, int body);
    int Body() const { return _body; }

    // The rest serves pictures alone; nothing that decides reads it.

    float Height = 0; // Above the grass.
    std::optional<Stance> ShownStance; // Replaces the body's place for the length of a tackle.

    // Notes where the piece stands before a step of the match.
    void BeginStep() { _before = Position(); }
    // Returns the place between the last two steps; `share` runs from 0 to 1.
    glm::vec3 PicturePosition(float share) const;
    // Counts how often the piece was put somewhere instead of moving there.
    int Jumps() const { return _jumps; }

private:
    engine::Handle<Pitch> _pitch;
    int _body = -1;
    Stance _stance; // Holds while there is no body.
    FixedVector2 _before;
    int _jumps = 0;
};

}
