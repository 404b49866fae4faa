#include "club/look/AvatarView.h"
#include "model/club/VOPlayer.h"
#include "net/Changes.h"
#include "ui/BaseWindow.h"

namespace devtools {
namespace {

// Shows the figure of the squad's last footballer, large and turnable. It edits nothing.
class CustomAvatarEditorWindow final : public ui::BaseWindow {
public:
    static const engine::Table kTable;

private:
    void Init() override
    {
        BaseWindow::Init();
        _avatarView->Show(core::EnsuredService<net::IChanges>()->Club().User->Players.back()->Avatar);
    }

    engine::Handle<club::AvatarView> _avatarView;
};

const engine::Table CustomAvatarEditorWindow::kTable =
    engine::Describe<CustomAvatarEditorWindow, ui::BaseWindow>(
        "CustomAvatarEditorWindow", {{"AvatarView", &CustomAvatarEditorWindow::_avatarView}});

}
}
