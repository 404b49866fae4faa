#pragma once

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "feedback/tooltips/ToolTipTrigger.h"

#include <string>

namespace triggers {

struct IVisualizableAction;
struct VOAction;
struct VOActionWithChance;

// Fills the card or row of a reward: styles/RewardCard, SmallRewardCard or Reward. Each style has only some
// of the parts. It also knows what the reward's tooltip says.
//     card.Show(action);
class ActionViewModel final : public engine::Component, public feedback::ITextToolTipProvider {
public:
    // A golden reward is one to celebrate. One that the player has earned sparkles as well.
    enum class Look { Plain, Golden, Sparkling };

    // Without an action, or with one that is no reward to look at, the object is hidden.
    void Show(const engine::Ref<VOAction>& action, Look look = Look::Plain);
    // Shows a reward of a match. A sure one of several units has its amount; any other has its chance
    // instead.
    void Show(const VOActionWithChance& reward);

    const engine::Ref<IVisualizableAction>& Action() const { return _action; }
    // Returns where the picture stands, which is where a collected reward starts to fly.
    glm::vec3 IconPosition() const;

    std::string ToolTipTitle() const override;
    std::string ToolTipText() const override;

    static const engine::Table kTable;

private:
    engine::Handle<engine::Image> _icon, _subIcon;
    engine::Handle<engine::Image> _card; // It turns golden; a row has CollectedBg instead.
    engine::Handle<engine::Object> _collectedBg, _sparkleEffect, _chanceBase;
    engine::Handle<engine::Label> _amount, _name, _description, _chance;
    engine::Ref<IVisualizableAction> _action;
    bool _isUnsure = false;
};

}
