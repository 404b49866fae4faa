#include "ui/BaseWindow.h"
#include "ui/Navigator.h"

namespace match_flow {
namespace {

// Says that no tournament is played. No button leads here.
class TournamentWindow final : public ui::BaseWindow {
public:
    void OnClosed() override
    {
        BaseWindow::OnClosed();
        _bus->Publish(ui::Navigate{this, "MainWindow", ui::NavigateAction::Show, ui::kMainWindowMode});
    }

    static const engine::Table kTable;
};

const engine::Table TournamentWindow::kTable =
    engine::Describe<TournamentWindow, ui::BaseWindow>("TournamentWindow");

}
}
