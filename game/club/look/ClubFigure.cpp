#include "club/Figure.h"
#include "core/Initializer.h"
#include "model/club/TeamRules.h"
#include "net/Changes.h"
#include "ui/BaseWindow.h"

namespace club {
namespace {

// Makes the figure behind the main window the club's own: the last footballer of the lineup, in the club's
// kit. In a scene without the game's services the figure stays as it is.
class ClubFigure final : public ui::ViewModelBehavior {
public:
    static const engine::Table kTable;

private:
    void Init() override
    {
        ViewModelBehavior::Init();
        if (!_changes.Ensured())
            return;
        On<core::AllInitializedMessage>([this](auto&) { Refresh(); });
        On<ui::WindowClosedMessage>([this](auto&) { Refresh(); }); // Kit and lineup change only in windows.
        Refresh();
    }

    void Refresh()
    {
        const model::Club& club = _changes->Club();
        const Players lineup = club.User ? GetTeamPlayers(club) : Players();
        if (lineup.empty())
            return;
        const std::string look = engine::ToJson(*lineup.back()->Avatar) + engine::ToJson(*club.User->Avatar);
        if (std::exchange(_look, look) != look)
            Dress(GetObject(), *lineup.back()->Avatar, *club.User->Avatar);
    }

    std::string _look; // What he wears now; dressing paints a texture, which is too slow for every window.
    core::EnsuredService<net::IChanges> _changes;
};

const engine::Table ClubFigure::kTable = engine::Describe<ClubFigure, ui::ViewModelBehavior>("ClubFigure");

}
}
