#pragma once

#include "engine/scene/Component.h"

namespace park_view {

class IGameCamera {
public:
    virtual ~IGameCamera() = default;
    virtual void Activate() = 0;
    virtual void DeActivate() = 0;
    virtual void ToggleSkillSelection(bool active) = 0;
};

// A second camera for a match, which the animator beside it moves. It is off until it is activated.
class GameCam final : public engine::Component, public IGameCamera {
public:
    static engine::Handle<IGameCamera> Instance; // It is empty in scenes without one.

    void Activate() override;
    void DeActivate() override;
    void ToggleSkillSelection(bool active) override;

    static const engine::Table kTable;

private:
    void Created() override;
};

}
