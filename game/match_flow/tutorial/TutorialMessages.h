#pragma once

#include "core/MessageBus.h"

namespace match_flow {

// The type of the advisor's hints in the lesson.
inline constexpr const char* HINT_TYPE = "tutorial";

// The five things that the advisor has to say in the lesson.
enum class TutorialStep { None, Introduction, Pass, Go, Shot, Goal };

// Asks the advisor for a step, from that sub-step on.
struct ActivateTutorialUiStepMessage : core::MessageBase {
    TutorialStep Step;
    int SubStep;
};

// The advisor has finished a step.
struct TutorialUiDeactivatedMessage : core::MessageBase {
    TutorialStep Step;
};

struct ShowTutorialGoButtonHandMessage : core::MessageBase {
    bool Show;
};

// Names the circles of a turn. Nobody sends it: the lesson calls its spawner.
struct SpawnTutorialCircleMessage : core::MessageBase {
    int TutorialStep;
    bool Remove;
};

// Asks the lesson to show once what is missing in the plan.
struct ShowSingleTutorialHintMessage : core::MessageBase { };

}
