#pragma once

#include "world/InputMode.h"

#include <functional>

namespace devtools {

// Tells of taps on visitors and on cells. Drags scroll the view as they always do.
class ChooseVisitorInputMode final : public world::InputMode {
public:
    std::function<void(world::GameEntity& visitor)> OnVisitor;
    std::function<void(world::Cell cell)> OnCell; // The tap has met no visitor.

    void Start() override { }
    void OnClicked(world::Cell cell) override;
    bool IsHotZone(world::Cell) const override { return false; }
    bool ShouldScrollAtBorder() const override { return false; }

private:
    void CommitInternal() override { }
    void CancelInternal() override { }
    void CleanUp() override { }
};

}
