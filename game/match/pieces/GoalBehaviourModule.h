#pragma once

#include "match/GameTeam.h"
#include "match/pieces/PhysicsListenerModule.h"

namespace match {

// What a goal's entity is made from.
struct VOGoalData {
    engine::Ref<GameTeam> Team; // The side that defends it.
    engine::Handle<match::Game> Game;
};

// A goal: two posts, a net, and the area inside it. It tells the match when the ball is in.
class GoalBehaviourModule final : public PhysicsListenerModule {
public:
    GoalBehaviourModule(engine::Handle<FixedPointPositionModule> rootPosition, const VOGoalData& data)
        : PhysicsListenerModule(rootPosition, data.Game)
        , _team(data.Team)
    {
    }

    GameTeam& Team() const { return *_team; }
    FixedVector2 Position() const { return RootPosition().Position(); }

    // These two ask about the ground area, which is the inside of the goal.
    bool ContainsPoint(FixedVector2 point) const;
    std::optional<FixedVector2> Raycast(FixedVector2 start, FixedVector2 direction, Fixed length) const;

    // Returns whether the straight way from start to end goes in between the posts.
    bool IsEnteredBy(FixedVector2 start, FixedVector2 end) const;
    // Returns the place on the goal line that is nearest to the point and well between the posts.
    FixedVector2 NearestInMouth(FixedVector2 point) const;
    // Returns where that way first meets one of the two side nets, from inside or from outside.
    std::optional<FixedVector2> MeetSideNet(FixedVector2 start, FixedVector2 end) const;

    std::vector<engine::BodyDefinition> Shapes() const override;
    void OnTriggerEnter(const Collision& collision) override;

private:
    Fixed GoalLine() const; // The y of its posts.
    int GroundArea() const { return RootPosition().Body() + 1; }
    int SideNet(int side) const { return RootPosition().Body() + 5 + side; }

    engine::Ref<GameTeam> _team;
};

}
