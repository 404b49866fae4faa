#include "app/account/UserManager.h"
#include "match_flow/GameManager.h"
#include "ui/LoadingScreenMessages.h"
#include "ui/Navigator.h"

namespace start {
namespace {

using namespace ui;

// Opens the main window when the loading screen has gone, or starts the lesson for a club that needs it.
class MainWindowOpener final : public ViewModelBehavior {
public:
    static const engine::Table kTable;

private:
    void Init() override
    {
        ViewModelBehavior::Init();
        if (!_window.empty())
            On<LoadingScreenHiddenMessage>([this](auto&) { Open(); });
    }

    void Open()
    {
        if (_users->User()->TutorialFinished)
            _bus->Publish(Navigate{this, _window, NavigateAction::Show, kMainWindowMode});
        else
            _games->StartTutorial();
    }

    std::string _window = "MainWindow"; // A scene without menus names none.
    core::EnsuredService<app::IUserManager> _users;
    core::EnsuredService<match_flow::IGameManager> _games;
};

const engine::Table MainWindowOpener::kTable = engine::Describe<MainWindowOpener, ViewModelBehavior>(
    "MainWindowOpener", {{"Window", &MainWindowOpener::_window}});

}
}
