#include "app/UserManager.h"
#include "match_flow/GameManager.h"
#include "ui/LoadingScreenMessages.h"
#include "ui/Navigator.h"

namespace start {
namespace {

using namespace ui;

// Decides what the player sees first: the tutorial match until he has played it, then the main window.
class MainWindowOpener final : public ViewModelBehavior {
public:
    static const engine::Table kTable;

private:
    void Init() override
    {
        ViewModelBehavior::Init();
        On<LoadingScreenHiddenMessage>([this](auto&) { Open(); });
    }

    void Open()
    {
        if (_userManager->User()->TutorialFinished || !_gameManager.Ensured())
            _bus->Publish(Navigate{this, "MainWindow", NavigateAction::Show, kMainWindowMode});
        else
            _gameManager->SearchMatch(
                _gameManager->FirstTemplate(match_flow::GameType::Offline), match_flow::Opposition::Tutorial);
    }

    core::EnsuredService<app::IUserManager> _userManager;
    core::EnsuredService<match_flow::IGameManager> _gameManager;
};

const engine::Table MainWindowOpener::kTable =
    engine::Describe<MainWindowOpener, ViewModelBehavior>("MainWindowOpener");

}
}
