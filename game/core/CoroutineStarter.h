#pragma once

#include "core/Services.h"
#include "engine/scene/Routine.h"

namespace core {

// Runs the routines of those that are no scene components, as long as the game runs.
class ICoroutineStarter : public IService {
public:
    virtual engine::RoutineHandle StartCoroutine(engine::Routine routine) = 0;
};

}
