#pragma once

#include "engine/canvas/Events.h"
#include "engine/canvas/Label.h"
#include "ui/ViewModelBehavior.h"
#include "ui/drag/DragDropInputMode.h"

#include <vector>

namespace club {

class ITeamManager;
class PlayerCard;
class PlayerDragSource;
struct VOPlayer;

// One place of the lineup, on styles/PlayerSlot. It takes a dropped footballer who may play there. A press on
// its footballer is reported upwards as "OnPlayerSelectedInFormationView".
class FieldPlayerSlotViewModel final : public ui::ViewModelBehavior,
                                       public ui::IUIDropHandler,
                                       public engine::ISelect {
public:
    // `selected` is the footballer whom the player has chosen, on this place or anywhere else.
    void Refresh(const engine::Ref<VOPlayer>& selected);

    bool MayDrop(engine::PointerEvent&) override;
    bool OnDrop(engine::PointerEvent&) override;
    void OnDragOver(engine::PointerEvent& event) override { _dragOverlay->SetActive(MayDrop(event)); }
    void OnDragOut(engine::PointerEvent&) override { _dragOverlay->SetActive(false); }
    void OnSelect() override;
    void OnDeselect() override;

    static const engine::Table kTable;

private:
    void DeInit() override;
    void ShowWhetherReturnPlaces();
    bool PressPlaces() const;
    void OnClick();
    bool Fits(const VOPlayer& player) const;
    bool MayTake(const VOPlayer& player);
    void Take(const engine::Ref<VOPlayer>& player);

    int _slotNumber = 0;
    bool _goalkeeperSlot = false;
    engine::Handle<PlayerCard> _card;
    engine::Handle<PlayerDragSource> _dragSource;
    engine::Handle<engine::Object> _empty, _highlight, _dragOverlay;

    engine::Ref<VOPlayer> _player, _selected;
    bool _isMarked = false; // The keys point at this place.
    core::EnsuredService<ITeamManager> _team;
};

// The pitch with the six places of the lineup, and the name of its formation.
class FormationViewModel final : public ui::ViewModelBehavior {
public:
    void Refresh(const engine::Ref<VOPlayer>& selected);
    // Names another formation for as long as the view is shown. It moves nobody and changes nothing in the
    // club, which is why no control offers it.
    void OnFormationChanged(int newIndex);

    static const engine::Table kTable;

private:
    void Init() override;

    engine::Handle<engine::Label> _formationLabel;
    std::vector<engine::Handle<FieldPlayerSlotViewModel>> _playerSlots;
    core::EnsuredService<ITeamManager> _team;
};

}
