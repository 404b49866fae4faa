#pragma once

#include "engine/scene/Component.h"
#include "match/GameExtensions.h"

#include <vector>

namespace match {
class BasePlayerDataProvider;
}
namespace park_view {
class GroundRing;
}

namespace match_flow {

// A circle on the grass into which one footballer is to run. It pales while his ghost stands in it, and
// glows while the ghost is held there.
class TutorialCircleScript final : public engine::Component {
public:
    engine::Handle<match::BasePlayerDataProvider> Footballer;
    engine::FixedVector2 Centre;
    bool IsGhostHeld = false;

    bool Contains(engine::FixedVector2 place) const;
    bool ContainsGhost() const; // Only the ghost of his planned run counts.

    static const engine::Table kTable;

private:
    void Update(float seconds) override;

    engine::Handle<park_view::GroundRing> _circleImage;
    engine::Handle<engine::Object> _circleGlow;
};

// Makes and owns the circles of the lesson's open turn. It lives in the start scene.
class TutorialSpawnerComponent final : public engine::Component {
public:
    static inline engine::Handle<TutorialSpawnerComponent> Instance;

    void SpawnTutorialCircle(match::BasePlayerDataProvider& footballer, engine::FixedVector2 centre);
    const std::vector<engine::Handle<TutorialCircleScript>>& Circles() const { return _circles; }
    void CleanUp();

    static const engine::Table kTable;

private:
    void Created() override { Instance = this; }

    std::vector<engine::Handle<TutorialCircleScript>> _circles; // in the order in which they were made
};

}
