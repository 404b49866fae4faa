#include "devtools/view/SharedOverlay.h"

#include "engine/base/Log.h"

namespace devtools {
namespace {

std::shared_ptr<engine::Overlay> TheOverlay()
{
    static std::weak_ptr<engine::Overlay> shared;
    std::shared_ptr<engine::Overlay> overlay = shared.lock();
    if (!overlay)
        shared = overlay = std::make_shared<engine::Overlay>(engine::Runtime::Current());
    return overlay;
}

}

SharedOverlay::SharedOverlay(std::function<void()> draw, KeyUser useKey)
    : _draw(std::move(draw))
    , _useKey(std::move(useKey))
{
}

void SharedOverlay::Show(bool isShown)
{
    if (isShown == IsShown())
        return;
    if (isShown) {
        _overlay = TheOverlay();
        _drawing = _overlay->Pages.Subscribe([this] { engine::Guard(_draw); });
        _keys = _overlay->KeyPressed.Subscribe([this](const engine::KeyPress& press, bool& isUsed) {
            isUsed = isUsed || (_useKey && _useKey(press));
        });
    } else {
        _drawing.End();
        _keys.End();
    }
    _overlay->Show(!_overlay->Pages.IsEmpty());
}

}
