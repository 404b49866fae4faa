#pragma once

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/movement/ClipPlayer.h"
#include "feedback/hints/HintMessages.h"

#include <optional>

namespace feedback {

// The advisor with his bubble, as styles/Advice has them. Without a hint its object is hidden.
//     _hint->Show(feedback::HintConfig::Of("hint_buy"));
class HintViewModel final : public engine::Component {
public:
    const std::optional<HintConfig>& Config() const { return _config; }
    void Show(HintConfig config);
    void Hide();

    void Animate();
    void TriggerBubbleShrink(); // The bubble becomes "...", or large again.

    static const engine::Table kTable;

private:
    void Enabled() override;

    void SetSmall(bool isSmall);
    void MakeRoomForButtons(bool isWanted);
    void Begin();
    engine::Routine WaitForSecondsAndHide(float lifeTime);

    engine::Handle<engine::Label> _text;
    engine::Handle<engine::Image> _icon;
    engine::Handle<engine::ClipPlayer> _animation;
    engine::Handle<engine::Rect> _bubble;

    std::optional<HintConfig> _config;
    engine::RoutineHandle _timer; // of the hint that is shown
    bool _isSmall = false, _isMoved = false;
    core::EnsuredService<core::IMessageBus> _bus;
};

}
