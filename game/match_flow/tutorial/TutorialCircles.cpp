/*
 * Marks the places to which footballers should run and tells whether their ghosts have got there.
 * The spawner makes each circle under its own object and keeps it in a list, which the lesson
 * searches by footballer. Each frame a circle reads the ghost and the held flag, which the lesson
 * sets, and adjusts its look.
 */
#include "match_flow/tutorial/TutorialCircles.h"

#include "engine/scene/Object.h"
#include "engine/scene/Prefab.h"
#include "match/pieces/PlayerDataProvider.h"
#include "match_flow/tutorial/TutorialPositions.h"
#include "park_view/marks/GroundShapes.h"

#include <algorithm>
#include <utility>

namespace match_flow {
namespace {

constexpr float kFilledAlpha = 0.5f;
constexpr float kFadeSeconds = 0.3f;

}

const engine::Table TutorialCircleScript::kTable =
    engine::Describe<TutorialCircleScript, engine::Component>("TutorialCircleScript",
        {{"CircleImage", &TutorialCircleScript::_circleImage},
            {"CircleGlow", &TutorialCircleScript::_circleGlow}});

bool TutorialCircleScript::Contains(engine::FixedVector2 place) const
{
    return Distance(place, Centre) <= TutorialPositions::CircleRadius;
}

bool TutorialCircleScript::ContainsGhost() const
{
    // Without a footballer or a planned run there is no ghost, and the circle counts as empty.
    const auto ghost = Footballer ? Footballer->GetGhost() : nullptr;
    return ghost && Contains(ghost->Position());
}

void TutorialCircleScript::Update(float seconds)
{
    // The whole way from 1 to 0.5 takes 0.3 seconds: a frame of 0.03 seconds changes the alpha by
    // 0.05.
    const float change = (1 - kFilledAlpha) * seconds / kFadeSeconds;
    float& alpha = _circleImage->Colour.A;
    alpha = std::clamp(alpha + (IsGhostHeld || ContainsGhost() ? -change : change), kFilledAlpha, 1.0f);
    _circleGlow->SetActive(IsGhostHeld);
}

const engine::Table TutorialSpawnerComponent::kTable =
    engine::Describe<TutorialSpawnerComponent, engine::Component>("TutorialSpawnerComponent");

void TutorialSpawnerComponent::SpawnTutorialCircle(
    match::BasePlayerDataProvider& footballer, engine::FixedVector2 centre)
{
    engine::Object& made = engine::Instantiate(*engine::Prefab::Load("match/TutorialCircle"), GetObject());
    made.Transform().SetPosition(match::ToWorld(centre));
    const engine::Handle<TutorialCircleScript> circle =
        _circles.emplace_back(made.Get<TutorialCircleScript>());
    circle->Footballer = &footballer;
    circle->Centre = centre;
}

void TutorialSpawnerComponent::CleanUp()
{
    // The list is emptied before the first circle is destroyed, so Circles never offers one that
    // is on its way out.
    for (const auto& circle : std::exchange(_circles, {}))
        circle->GetObject().Destroy();
}

}
