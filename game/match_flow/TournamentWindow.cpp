#include "ui/BaseWindow.h"

namespace match_flow {
namespace {

// Says that no tournament is being played, and leads back.
class TournamentWindow final : public ui::BaseWindow {
public:
    static const engine::Table kTable;
};

const engine::Table TournamentWindow::kTable =
    engine::Describe<TournamentWindow, ui::BaseWindow>("TournamentWindow");

}
}
