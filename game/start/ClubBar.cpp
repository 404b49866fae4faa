#include "app/account/UserManager.h"
#include "app/account/UserMessages.h"
#include "engine/canvas/Label.h"
#include "ui/ViewModelBehavior.h"

namespace start {
namespace {

using namespace ui;

// The club's name.
class ClubBar final : public ViewModelBehavior {
public:
    static const engine::Table kTable;

private:
    void Init() override
    {
        ViewModelBehavior::Init();
        On<app::UserDataReceivedMessage>([this](auto& message) { Show(*message.UserData); });
        Refresh();
    }

    void Refresh()
    {
        if (_userManager.Ensured() && _userManager->User())
            Show(*_userManager->User());
    }

    void Show(const app::IUser& user) { _name->SetText(engine::WithoutMarkup(user.Username)); }

    engine::Handle<engine::Label> _name;
    core::EnsuredService<app::IUserManager> _userManager;
};

const engine::Table ClubBar::kTable = engine::Describe<ClubBar, ViewModelBehavior>("ClubBar",
    {
        {"Name", &ClubBar::_name},
    });

}
}
