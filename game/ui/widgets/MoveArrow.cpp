#include "engine/canvas/Rect.h"
#include "engine/scene/Object.h"

namespace ui {
namespace {

// Keeps the body of an arrow as wide as the arrow's own rectangle, plus an offset that leaves room for a
// head.
class MoveArrow final : public engine::Component {
public:
    void Update(float) override
    {
        const float scale = _arrowBody->Transform().LocalScale().x;
        if (scale == 0)
            return;
        const float width = std::max(engine::Rect::Of(GetObject()).Size().x / scale + _bodyOffset, 0.f);
        if (width != _arrowBody->AskedSize().x)
            _arrowBody->SetSize({width, _arrowBody->AskedSize().y});
    }

    static const engine::Table kTable;

private:
    engine::Handle<engine::Rect> _arrowBody;
    float _bodyOffset = 0;
};

const engine::Table MoveArrow::kTable = engine::Describe<MoveArrow, engine::Component>(
    "MoveArrow", {{"arrowBody", &MoveArrow::_arrowBody}, {"bodyOffset", &MoveArrow::_bodyOffset}});

}
}
