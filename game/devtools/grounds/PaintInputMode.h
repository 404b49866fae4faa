#pragma once

#include "world/InputMode.h"

#include <string>

namespace devtools {

// Lays a tile of one kind on each free square that the pointer presses or drags across, while the stock
// lasts.
class PaintInputMode final : public world::InputMode {
public:
    explicit PaintInputMode(std::string kind)
        : Kind(std::move(kind))
    {
    }

    const std::string Kind;

    void Start() override { }
    void SetDown(bool down, world::Cell cell, engine::Handle<world::GameEntity>) override;
    bool ShouldScrollAtBorder() const override { return true; }

private:
    void OnCurrentCellSet(world::Cell cell, bool) override;

    // Each tile is laid at once, so nothing is left for the end.
    void CommitInternal() override { }
    void CancelInternal() override { }
    void CleanUp() override { }

    world::Cell _brush; // none while the pointer is up
};

}
