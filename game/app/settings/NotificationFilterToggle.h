#pragma once

#include "engine/scene/Component.h"
#include "model/app/Settings.h"

namespace app {

// Stands beside a Toggle, which begins switched on unless the player's settings filter that kind of popup.
class NotificationFilterToggle final : public engine::Component {
public:
    NotificationFilter Filter{};

    bool IsActive() const; // Returns whether the filter is to be applied, which is while the toggle is off.

    static const engine::Table kTable;

private:
    void Created() override;
};

}
