#include "club/players/StatBar.h"

#include "club/players/PlayerCard.h"
#include "core/Localization.h"
#include "model/club/SquadChanges.h"
#include "net/Changes.h"
#include "ui/Pieces.h"

namespace club {
namespace {

constexpr float kBlocks = 10;

}

const engine::Table StatBar::kTable = engine::Describe<StatBar, engine::Component>("StatBar",
    {
        {"AddButtonsActive", &StatBar::_addButtonsActive},
        {"Icon", &StatBar::_icon},
        {"Name", &StatBar::_name},
        {"Value", &StatBar::_value},
        {"PossiblePoints", &StatBar::_possiblePoints},
        {"AddedPoints", &StatBar::_addedPoints},
        {"RealPoints", &StatBar::_realPoints},
        {"Buttons", &StatBar::_buttons},
        {"Minus", &StatBar::_minus},
        {"Plus", &StatBar::_plus},
        {"Full", &StatBar::_full},
    },
    {{"Add", &StatBar::Add}, {"Remove", &StatBar::Remove}});

void StatBar::Show(const engine::Ref<VOPlayer>& player, PlayerStat stat)
{
    _player = player;
    _stat = stat;
    _additionalPoints = 0;
    ui::SetIcon(_icon, StatIcon(stat));
    _name->SetText(core::Loca::Get(StatKey(stat) + "_name"));
    Refresh();
}

void StatBar::SetAvailablePoints(int points)
{
    _availablePoints = points;
    Refresh();
}

void StatBar::Confirm()
{
    if (const int amount = std::exchange(_additionalPoints, 0); amount > 0) {
        core::EnsuredService<net::IChanges>()->Make(
            RaisePlayerStatCommand{.PlayerId = _player->Id, .Stat = _stat, .Amount = amount});
    }
}

std::string StatBar::ToolTipTitle() const
{
    return core::Loca::Get("window_team_tt_stat_" + StatKey(_stat) + "_title");
}

std::string StatBar::ToolTipText() const
{
    return core::Loca::Get("window_team_tt_stat_" + StatKey(_stat) + "_text");
}

bool StatBar::MayAdd() const
{
    return _availablePoints > 0
        && StatIn(_player->Stats, _stat) + _additionalPoints < StatIn(_player->StatLimits, _stat);
}

void StatBar::Add()
{
    if (MayAdd())
        Change(1);
}

void StatBar::Remove()
{
    if (_additionalPoints >= 1)
        Change(-1);
}

void StatBar::Change(int points)
{
    _additionalPoints += points;
    GetObject().SendUpwards("RefreshAvailablePoints", -points);
    Refresh();
}

void StatBar::Refresh()
{
    const int real = StatIn(_player->Stats, _stat), limit = StatIn(_player->StatLimits, _stat);
    _possiblePoints->SetFilled(static_cast<float>(limit) / kBlocks);
    _addedPoints->SetFilled(static_cast<float>(real + _additionalPoints) / kBlocks);
    _realPoints->SetFilled(static_cast<float>(real) / kBlocks);
    _value->SetText(ui::Fraction(real + _additionalPoints, limit));
    _buttons->SetActive(_addButtonsActive && real < limit);
    _full->SetActive(_addButtonsActive && real >= limit);
    _minus->SetInteractable(_additionalPoints >= 1);
    _plus->SetInteractable(MayAdd());
}

}
