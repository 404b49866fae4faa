#include "engine/input/Input.h"
#include "engine/scene/Runtime.h"

namespace ui {
namespace {

// Ends the program at the back key, without asking. It is for scenes that have nothing to save.
class QuitOnEscapeOrBack final : public engine::Component {
public:
    void Update(float) override
    {
        if (engine::Input::Current().WentDownKey(engine::Key::Back))
            engine::Runtime::Current().Quit();
    }

    static const engine::Table kTable;
};

const engine::Table QuitOnEscapeOrBack::kTable =
    engine::Describe<QuitOnEscapeOrBack, engine::Component>("QuitOnEscapeOrBack");

}
}
