#pragma once

#include "engine/canvas/Toggle.h"
#include "feedback/popups/BaseNotification.h"
#include "model/app/Settings.h"

namespace app {

struct GameSettingsNotificationData : feedback::BaseNotificationData {
    app::Settings Settings;
};

// Switches for animations, visitors and invitations. No screen offers them at present.
class GameSettingsNotification final : public feedback::AbstractNotification<GameSettingsNotificationData> {
public:
    void WriteTo(Settings& settings) const;

    static const engine::Table kTable;

private:
    void ProcessData(const GameSettingsNotificationData& data) override;

    engine::Handle<engine::Toggle> _animations, _blockMiniquests, _blockInvites;
    // These choose how many visitors and effects are drawn. They stay as the player left them, because the
    // settings have no field for them.
    engine::Handle<engine::Toggle> _visitorsNone, _visitorsMedium, _visitorsHigh, _effects;
};

}
