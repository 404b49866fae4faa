#include "club/team/FormationViewModel.h"

#include "club/PlayerManager.h"
#include "club/TeamManager.h"
#include "club/players/PlayerCard.h"
#include "club/team/PlayerDragSource.h"
#include "core/Localization.h"
#include "engine/canvas/Pointers.h"

#include <fmt/format.h>

#include <algorithm>

namespace club {
namespace {

engine::Ref<VOPlayer> DraggedPlayer()
{
    const auto* const player = ui::DragDropManager::Dragged<engine::Ref<VOPlayer>>();
    return player ? *player : nullptr;
}

}

const engine::Table FieldPlayerSlotViewModel::kTable =
    engine::Describe<FieldPlayerSlotViewModel, ui::ViewModelBehavior>("FieldPlayerSlotViewModel",
        {
            {"SlotNumber", &FieldPlayerSlotViewModel::_slotNumber},
            {"GoalkeeperSlot", &FieldPlayerSlotViewModel::_goalkeeperSlot},
            {"Card", &FieldPlayerSlotViewModel::_card},
            {"DragSource", &FieldPlayerSlotViewModel::_dragSource},
            {"Empty", &FieldPlayerSlotViewModel::_empty},
            {"Highlight", &FieldPlayerSlotViewModel::_highlight},
            {"DragOverlay", &FieldPlayerSlotViewModel::_dragOverlay},
        },
        {{"OnClick", &FieldPlayerSlotViewModel::OnClick}});

void FieldPlayerSlotViewModel::Refresh(const engine::Ref<VOPlayer>& selected)
{
    const engine::Ref<VOTeamSlot> slot = _team->GetTeamSlot(_slotNumber);
    _player = slot ? core::EnsuredService<IPlayerManager>()->GetUserPlayer(slot->Id) : nullptr;
    _selected = selected;
    _dragSource->Player = _player;
    _empty->SetActive(!_player);
    _card->GetObject().SetActive(static_cast<bool>(_player));
    _highlight->SetActive(_player && _player == selected);
    if (_player)
        _card->Show(*_player);
    ShowWhetherReturnPlaces();
}

bool FieldPlayerSlotViewModel::MayDrop(engine::PointerEvent&)
{
    const engine::Ref<VOPlayer> player = DraggedPlayer();
    return player && MayTake(*player);
}

bool FieldPlayerSlotViewModel::OnDrop(engine::PointerEvent& event)
{
    _dragOverlay->SetActive(false);
    if (!MayDrop(event))
        return false;
    Take(DraggedPlayer());
    return true;
}

void FieldPlayerSlotViewModel::OnSelect()
{
    _isMarked = true;
    ShowWhetherReturnPlaces();
}

void FieldPlayerSlotViewModel::OnDeselect()
{
    _isMarked = false;
    _dragOverlay->SetActive(false);
}

void FieldPlayerSlotViewModel::DeInit()
{
    ViewModelBehavior::DeInit();
    OnDeselect();
}

void FieldPlayerSlotViewModel::ShowWhetherReturnPlaces()
{
    if (_isMarked && engine::Pointers::Current().IsKeyboardUsed())
        _dragOverlay->SetActive(PressPlaces());
}

// Keys cannot drag, so with them a press puts the chosen footballer here. An empty place does that for a
// pointer too.
bool FieldPlayerSlotViewModel::PressPlaces() const
{
    return (!_player || engine::Pointers::Current().IsKeyboardUsed()) && _selected && _selected != _player
        && Fits(*_selected);
}

void FieldPlayerSlotViewModel::OnClick()
{
    const engine::Ref<VOPlayer> selected = _selected, player = _player;
    if (PressPlaces()) {
        if (MayTake(*selected))
            Take(selected);
    } else if (player) {
        // Keys let go of him with a second press, as on his card; else the next place would take him.
        const bool letsGo = player == selected && engine::Pointers::Current().IsKeyboardUsed();
        GetObject().SendUpwards(letsGo ? "OnPlayerClicked" : "OnPlayerSelectedInFormationView", player);
    }
}

bool FieldPlayerSlotViewModel::Fits(const VOPlayer& player) const
{
    return (player.PlayerType == PlayerType::Goalkeeper) == _goalkeeperSlot;
}

bool FieldPlayerSlotViewModel::MayTake(const VOPlayer& player)
{
    if (_team->HasTwinInLineup(player)) {
        ShowPopup(core::Loca::Get("may_not_assign_duplicate_unique_player_content"),
            core::Loca::Get("may_not_assign_duplicate_unique_player_title"));
        return false;
    }
    return Fits(player);
}

void FieldPlayerSlotViewModel::Take(const engine::Ref<VOPlayer>& player)
{
    const engine::Ref<VOPlayer> old = _player;
    if (player != old) // Tasks count changes, and a drop on his own place is none.
        _bus->Publish(TeamPlayerUpdatedMessage{{this}, player, _slotNumber});
    _bus->Publish(FieldPlayerSlotChangedMessage{{this}, player, old});
}

const engine::Table FormationViewModel::kTable =
    engine::Describe<FormationViewModel, ui::ViewModelBehavior>("FormationViewModel",
        {{"FormationLabel", &FormationViewModel::_formationLabel},
            {"PlayerSlots", &FormationViewModel::_playerSlots}});

void FormationViewModel::Init()
{
    ViewModelBehavior::Init();
    OnFormationChanged(static_cast<int>(_team->GetTeam()->Formation));
}

void FormationViewModel::OnFormationChanged(int newIndex)
{
    const std::string lines =
        engine::NameOf(static_cast<TeamFormation>(newIndex)).substr(std::string_view("Formation").size());
    _formationLabel->SetText(fmt::format("{}-{}-{}", lines.at(0), lines.at(1), lines.at(2)));
}

void FormationViewModel::Refresh(const engine::Ref<VOPlayer>& selected)
{
    for (const auto& slot : _playerSlots)
        slot->Refresh(selected);
}

}
