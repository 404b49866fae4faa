#pragma once

#include "engine/canvas/Box.h"
#include "engine/scene/Component.h"

#include <optional>
#include <vector>

namespace ui {
class ListConfig;
}

namespace match_flow {

// Arranges the panels of the pins below it whenever one has come, gone or moved. It stands behind the manager
// of the pins on the same object, so that it finds them placed.
class PlayerStatSlotAssigner final : public engine::Component {
public:
    // For developers: draws every place where a panel could stand, with what speaks against it.
    bool EnableDebugVisualization() const;
    void SetEnableDebugVisualization(bool isEnabled);

    void LateUpdate(float) override;

    static const engine::Table kTable;

private:
    engine::Edges _margin; // The controls of the match screen stand there.
    engine::Handle<ui::ListConfig> _debugSlots;
    std::optional<std::vector<glm::vec2>> _places; // Where the pins were at the last layout.
};

}
