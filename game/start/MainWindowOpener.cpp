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
        On<LoadingScreenHiddenMessage>([this](auto&) { Open(); });
    }

    void Open() { _bus->Publish(Navigate{this, "MainWindow", NavigateAction::Show, kMainWindowMode}); }
};

const engine::Table MainWindowOpener::kTable =
    engine::Describe<MainWindowOpener, ViewModelBehavior>("MainWindowOpener");

}
}
