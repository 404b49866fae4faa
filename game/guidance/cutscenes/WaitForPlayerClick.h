#pragma once

#include "engine/movement/Timeline.h"

namespace guidance {

// Holds its cutscene until the player has pressed so many times.
class WaitForPlayerClick final : public engine::TimelineEvent {
public:
    void Trigger() override;
    void Stop() override { _missing = 0; }

    bool IsWaiting() const { return _missing > 0; }
    void OnClick();

    static const engine::Table kTable;

private:
    int _requiredClicks = 1;
    int _missing = 0;
};

}
