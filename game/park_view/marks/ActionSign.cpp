/*
 * Shows an icon beside the pointer while an action is announced. A message sets the icon and
 * switches the sign on or off, and the late update then moves the sign for as long as it is
 * active.
 */
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Image.h"
#include "engine/input/Input.h"
#include "engine/scene/Object.h"
#include "park_view/marks/OverlayMessages.h"
#include "ui/ViewModelBehavior.h"
#include "ui/over_world/WorldGUIUtils.h"

namespace park_view {
namespace {

// Keeps the sign of the planned kick above the pointer. The sign is anchored in the middle of the screen.
class ActionSign final : public ui::ViewModelBehavior {
public:
    static const engine::Table kTable;

private:
    void Init() override
    {
        On<ShowActionSignMessage>([this](auto& message) {
            _icon->SetSprite(ui::IconUtils::GetIcon(message.Icon));
            // An empty icon name is the way to hide the sign, as no separate message for that is
            // handled here.
            _sign->GetObject().SetActive(!message.Icon.empty());
        });
    }

    void LateUpdate(float) override
    {
        // The offset is added after the conversion, so it is in units of the outermost canvas and
        // not in pixels.
        if (_sign->GetObject().IsActive())
            _sign->SetPosition(GetObject().GetAbove<engine::Canvas>()->Outermost().FromScreen(
                                   engine::Input::Current().Pointer)
                + _offset);
    }

    engine::Handle<engine::Rect> _sign;
    engine::Handle<engine::Image> _icon;
    glm::vec2 _offset{0};
};

const engine::Table ActionSign::kTable = engine::Describe<ActionSign, ui::ViewModelBehavior>("ActionSign",
    {{"Sign", &ActionSign::_sign}, {"Icon", &ActionSign::_icon}, {"Offset", &ActionSign::_offset}});

}
}
