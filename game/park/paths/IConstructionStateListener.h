#pragma once

namespace park {

// A module of an entity that is told when work on the entity begins and ends.
class IConstructionStateListener {
public:
    virtual ~IConstructionStateListener() = default;
    virtual void OnConstructionStarted() = 0;
    virtual void OnConstructionFinished() = 0;
};

}
