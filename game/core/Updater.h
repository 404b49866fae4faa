#pragma once

#include "core/Services.h"

#include <memory>

namespace core {

class IUpdater;

// Whatever needs time to pass. Being told the updater registers nothing: it adds itself when it wants to be
// called.
class IUpdatable {
public:
    virtual ~IUpdatable() = default;

    virtual void SetUpdater(Service<IUpdater> updater) = 0;
    // Seconds since the last frame, or the length of the fixed step. False: call neither of them any more.
    virtual bool TimedUpdate(float dtime) = 0;
    virtual bool OnFixedUpdate(float dtime) = 0;

private:
    friend class ApplicationUpdater;
    const std::shared_ptr<void> _life = std::make_shared<char>();
};

// Calls the updatables in the order in which they were added, once a frame and once a fixed step. One added
// during a pass is called in that pass; one that was destroyed is forgotten.
class IUpdater : public IService {
public:
    virtual void AddUpdatable(IUpdatable& updatable) = 0; // twice: called twice
    virtual void RemoveUpdatable(IUpdatable& updatable) = 0; // once
    virtual void Update(float dtime) = 0;
    virtual void FixedUpdate(float dtime) = 0;
};

std::unique_ptr<IUpdater> MakeApplicationUpdater();

}
