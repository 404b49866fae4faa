#pragma once

#include "core/MessageBus.h"
#include "engine/canvas/Box.h"
#include "feedback/tooltips/ToolTipTrigger.h"

#include <string>
#include <utility>
#include <vector>

namespace feedback {

// The content of one tooltip. Each kind of tooltip derives its own.
struct IToolTipConfig {
    virtual ~IToolTipConfig() = default;
    virtual std::string
    PrefabName() const = 0; // Returns the name of a prefab in content/Prefabs/UI/ToolTips.

    engine::Handle<BaseToolTipTrigger> Trigger; // the one that asked for it, if any
};

// A title and a text. An empty one is left out.
struct ToolTipConfig : IToolTipConfig {
    ToolTipConfig(std::string title, std::string text, BaseToolTipTrigger* trigger)
        : Title(std::move(title))
        , Text(std::move(text))
    {
        Trigger = trigger;
    }

    std::string PrefabName() const override { return "StandardToolTip"; }

    std::string Title, Text;
};

// The component at the root of a tooltip's prefab, which begins with "< styles/TooltipPlate".
class BaseToolTipView : public engine::Component {
public:
    virtual void ReadData(const IToolTipConfig& config) = 0;
    void HideToolTip(); // unless another one has taken its place

    static const engine::Table kTable;
};

// A tooltip that shows a T. A derived class names `BaseToolTipView` as the base in its table.
template <class T>
class ToolTipViewFor : public BaseToolTipView {
protected:
    virtual void SetData(const T& data) = 0;

private:
    void ReadData(const IToolTipConfig& config) final { SetData(dynamic_cast<const T&>(config)); }
};

// Shows one tooltip at a time, as a child of its object: above what it explains, or where there is no room
// there, below or beside it.
class ToolTipManager final : public engine::Component {
public:
    static ToolTipManager* Find();
    static ToolTipManager& Instance(); // Throws when the scene has none.

    // Shows nothing before the game has started and during a drag. Positions are pixels of the screen.
    void ShowToolTip(const IToolTipConfig& config, const glm::vec2& position);
    void RepositionToolTip(const glm::vec2& position); // Puts it beside a pointer that drags something.
    void HideToolTip();
    void HideToolTip(const BaseToolTipTrigger& trigger); // Hides only the tooltip of that trigger.
    void HideToolTip(const BaseToolTipView& view); // Hides only that tooltip.

    engine::Handle<BaseToolTipView> Current() const { return _currentToolTip; }

    static const engine::Table kTable;

private:
    void Created() override;
    void Place(const engine::Box& subject, const glm::vec2& pointer);

    engine::Handle<BaseToolTipView> _currentToolTip;
    engine::Handle<BaseToolTipTrigger> _trigger;
    bool _initialized = false;
    core::EnsuredService<core::IMessageBus> _bus;
    std::vector<engine::Subscription> _tokens;
};

}
