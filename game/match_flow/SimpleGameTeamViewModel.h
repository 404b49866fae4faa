#pragma once

#include "ui/ViewModelBehavior.h"

namespace club {
class EmblemViewModel;
struct VOGameTeam;
}
namespace engine {
class Group;
class Label;
}
namespace net {
class IChanges;
}
namespace ui {
class ProgressBar;
}

namespace match_flow {

// Shows one side of a match: name, emblem, level and strength. A prefab may leave out any of them.
class SimpleGameTeamViewModel : public ui::ViewModelBehavior {
public:
    void SetTeam(const engine::Ref<club::VOGameTeam>& team); // Without a team the panel is hidden.
    // Shows the same side after it has gained experience; the bar moves there.
    void Advance(const engine::Ref<club::VOGameTeam>& team);
    void ToggleActiveState(bool isInactive); // A side that has left has a pale emblem and no level bar.

    static const engine::Table kTable;

protected:
    virtual void Refresh();

private:
    void ShowLevel();

    engine::Handle<engine::Label> _name, _levelLabel, _teamStrengthLabel;
    engine::Handle<club::EmblemViewModel> _emblem;
    engine::Handle<ui::ProgressBar> _levelProgressBar;
    engine::Handle<engine::Group> _emblemGroup, _levelGroup;
    engine::Ref<club::VOGameTeam> _team;
    core::EnsuredService<net::IChanges> _changes;
};

}
