#include "engine/canvas/Pointers.h"
#include "engine/draw/Screen.h"
#include "engine/scene/Object.h"

namespace ui {
namespace {

// A press that moves this far becomes a drag: the finer the screen, the more pixels.
class EventSystemDpiConverter final : public engine::Component {
public:
    static const engine::Table kTable;

private:
    void Enabled() override
    {
        int& threshold = GetObject().Get<engine::Pointers>()->DragThreshold;
        threshold = threshold * static_cast<int>(engine::Screen::Current().DotsPerInch) / _baseDpi;
    }

    int _baseDpi = 170;
};

const engine::Table EventSystemDpiConverter::kTable =
    engine::Describe<EventSystemDpiConverter, engine::Component>(
        "EventSystemDpiConverter", {{"baseDpi", &EventSystemDpiConverter::_baseDpi}});

}
}
