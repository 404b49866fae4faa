#pragma once

#include "engine/physics/PhysicsWorld.h"
#include "match/pieces/FixedPointPositionModule.h"
#include "match/pieces/PlayerDataProvider.h"

#include <string_view>
#include <vector>

namespace match {

class PhysicsListenerModule;

// A contact of two shapes, as one of the two pieces sees it.
struct Collision {
    std::string_view MyTag;
    std::string_view OtherTag;
    engine::Handle<PhysicsListenerModule> Other; // Null for a wall.
};

// The base of the modules that give a ball, a goal or a footballer a body and answer to its contacts.
class PhysicsListenerModule : public world::IGameEntityModule {
public:
    FixedPointPositionModule& RootPosition() const { return *_rootPosition; }
    engine::Handle<match::Game> Game() const { return _game; } // It is null once the match has gone.

    // Returns the shapes of the piece as it sees them. The first one carries the others.
    virtual std::vector<engine::BodyDefinition> Shapes() const = 0;
    // Returns the footballer whose body this is, or null.
    virtual engine::Handle<BasePlayerDataProvider> Footballer() const { return nullptr; }

    virtual void OnCollisionEnter(const Collision&) { }
    virtual void OnCollisionStay(const Collision&) { }
    virtual void OnCollisionExit(const Collision&) { }
    virtual void OnTriggerEnter(const Collision&) { }
    virtual void OnTriggerStay(const Collision&) { }
    virtual void OnTriggerExit(const Collision&) { }
    // Contacts that merely last cost time in each step, so only a piece that asks hears of them.
    virtual bool HearsStays() const { return false; }
    // Runs before each step of the physics while a turn is executed.
    virtual void Update() { }

    virtual void SnapToPosition(FixedVector2 position) { _rootPosition->SetPosition(position); }
    void LookAt(FixedVector2 target) { LookAtFromPosition(_rootPosition->Position(), target); }
    // Turns the piece as if it stood at `position`.
    virtual void LookAtFromPosition(FixedVector2 position, FixedVector2 target)
    {
        _rootPosition->SetRotation(RotationTowards(position, target));
    }
    virtual void ResetForce() { _rootPosition->ResetDynamics(); }

protected:
    PhysicsListenerModule(
        engine::Handle<FixedPointPositionModule> rootPosition, engine::Handle<match::Game> game)
        : _game(game)
        , _rootPosition(rootPosition)
    {
    }

    const engine::Handle<match::Game> _game;

private:
    const engine::Handle<FixedPointPositionModule> _rootPosition;
};

}
