#pragma once

#include "engine/canvas/Control.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "feedback/tooltips/ToolTipTrigger.h"
#include "model/club/VOPlayer.h"

namespace club {

// Shows one stat of a footballer in blocks, on styles/StatRow. With its buttons the player sets points aside
// for it; each press is reported upwards as "RefreshAvailablePoints", and nothing is spent before Confirm.
class StatBar final : public engine::Component, public feedback::ITextToolTipProvider {
public:
    // Forgets the points that were set aside.
    void Show(const engine::Ref<VOPlayer>& player, PlayerStat stat);
    void SetAvailablePoints(int points);
    void Confirm();

    std::string ToolTipTitle() const override;
    std::string ToolTipText() const override;

    static const engine::Table kTable;

private:
    bool MayAdd() const;
    void Add();
    void Remove();
    void Change(int points);
    void Refresh();

    bool _addButtonsActive = false;
    engine::Handle<engine::Image> _icon, _possiblePoints, _addedPoints, _realPoints;
    engine::Handle<engine::Label> _name, _value;
    engine::Handle<engine::Object> _buttons, _full;
    engine::Handle<engine::Button> _minus, _plus;

    engine::Ref<VOPlayer> _player;
    PlayerStat _stat{};
    int _availablePoints = 0, _additionalPoints = 0;
};

}
