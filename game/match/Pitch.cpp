#include "match/Pitch.h"

#include "match/pieces/PhysicsListenerModule.h"

namespace match {
namespace {

constexpr int kKeysPerPiece = 16;
constexpr int kFirstWall = 64 * kKeysPerPiece;

// A footballer can be tackled only while he holds the ball, so footballers without it pass each other unseen.
engine::PhysicsConfiguration Configuration()
{
    return {.Layers =
                {
                    {"Ball", {"Player", "GoalkeeperReach", "Wall", "Goal"}},
                    {"AttachedBall", {}},
                    {"KickOffBall", {"Wall"}},
                    {"BallPlayer", {"Player", "Goalkeeper"}},
                    {"BallGoalkeeper", {}},
                },
        .TellsStays = false};
}

// The walls stand so close that a footballer reaches every ball that rests inside them. They leave the mouths
// of the goals open; the last two stop a high ball that flies through a net.
struct Wall {
    double Left, Right, Bottom, Top;
};
constexpr Wall kWalls[] = {
    {20, 26.75, 10, 70},
    {56.65, 64, 10, 70},
    {20, 38.75, 10, 18},
    {45.15, 64, 10, 18},
    {20, 38.75, 61.7, 70},
    {45.15, 64, 61.7, 70},
    {20, 64, 10, 16},
    {20, 64, 63.7, 70},
};

}

Pitch::Pitch(int randomSeed)
    : World(Configuration(), [this](const engine::Contact& contact) { Tell(contact); })
    , Random(static_cast<uint32_t>(randomSeed))
{
    for (int key = kFirstWall; const Wall& wall : kWalls) {
        World.Create({.Key = key++,
            .Outline = engine::Shape::Box(Fixed(wall.Right - wall.Left), Fixed(wall.Top - wall.Bottom)),
            .Layer = "Wall",
            .Tag = "wall",
            .Position = {Fixed((wall.Left + wall.Right) / 2), Fixed((wall.Bottom + wall.Top) / 2)},
            .Mass = 0,
            .IsTrigger = true});
    }
}

int Pitch::Join(PhysicsListenerModule& piece, FixedVector2 position, Fixed rotation,
    std::span<const engine::BodyDefinition> shapes)
{
    const int first = static_cast<int>(_pieces.size()) * kKeysPerPiece;
    _pieces.push_back(&piece);
    if (piece.HearsStays())
        World.SetTellsStays(true);
    for (int key = first; engine::BodyDefinition shape : shapes) {
        shape.Parent = key == first ? engine::kNoBody : first;
        shape.Key = key++;
        shape.Position = position + engine::FixedRotation::FromDegrees(rotation).ToWorld(shape.Position);
        shape.Rotation = rotation;
        World.Create(shape);
    }
    return first;
}

std::optional<FixedVector2> Pitch::HitOnPath(
    FixedVector2 start, FixedVector2 direction, Fixed length, int body) const
{
    for (const auto& hit : World.RaycastAll(start, direction, length)) {
        if (hit.Body == body)
            return hit.Point;
    }
    return {};
}

void Pitch::Tell(const engine::Contact& contact) const
{
    using enum engine::ContactKind;
    const auto piece = PieceOf(contact.Body);
    if (!piece || ((contact.Kind == CollisionStay || contact.Kind == TriggerStay) && !piece->HearsStays()))
        return;
    const Collision collision{World.Tag(contact.Body), World.Tag(contact.Other), PieceOf(contact.Other)};
    switch (contact.Kind) {
    case CollisionEnter:
        return piece->OnCollisionEnter(collision);
    case CollisionStay:
        return piece->OnCollisionStay(collision);
    case CollisionExit:
        return piece->OnCollisionExit(collision);
    case TriggerEnter:
        return piece->OnTriggerEnter(collision);
    case TriggerStay:
        return piece->OnTriggerStay(collision);
    case TriggerExit:
        return piece->OnTriggerExit(collision);
    }
}

engine::Handle<PhysicsListenerModule> Pitch::PieceOf(int body) const
{
    const auto place = static_cast<size_t>(body / kKeysPerPiece);
    return place < _pieces.size() ? _pieces[place] : nullptr;
}

}
