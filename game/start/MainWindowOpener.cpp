#include "ui/LoadingScreenMessages.h"
#include "ui/Navigator.h"

namespace start {
namespace {

using namespace ui;

// Opens the main window when the loading screen has gone.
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

    void Open() { _bus->Publish(Navigate{this, _window, NavigateAction::Show, kMainWindowMode}); }

    std::string _window = "MainWindow"; // A scene without menus names none.
};

const engine::Table MainWindowOpener::kTable = engine::Describe<MainWindowOpener, ViewModelBehavior>(
    "MainWindowOpener", {{"Window", &MainWindowOpener::_window}});

}
}
