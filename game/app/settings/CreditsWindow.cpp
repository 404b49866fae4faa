#include "engine/canvas/ScrollView.h"
#include "ui/BaseWindow.h"

namespace app {
namespace {

// What the game is made with. The list is written in the prefab and always begins at its top.
class CreditsWindow final : public ui::BaseWindow {
public:
    static const engine::Table kTable;

private:
    void Init() override
    {
        BaseWindow::Init();
        _list->JumpTo(0);
    }

    engine::Handle<engine::ScrollView> _list;
};

const engine::Table CreditsWindow::kTable =
    engine::Describe<CreditsWindow, ui::BaseWindow>("CreditsWindow", {{"List", &CreditsWindow::_list}});

}
}
