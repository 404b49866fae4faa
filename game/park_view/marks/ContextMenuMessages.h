#pragma once

#include "core/MessageBus.h"
#include "engine/base/Enum.h"
#include "engine/base/Handle.h"
#include "engine/base/Ref.h"

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

namespace guidance {
struct VODialogueText;
}
namespace world {
class GameEntity;
}

namespace park_view {

NAMED_ENUM(ContextMenuButtonColor, Orange, Blue)

namespace ContextMenuButtonPriority {

inline constexpr float Highest = -5, VeryHigh = -4, High = -3, Normal = -1, Low = 3, VeryLow = 4, Lowest = 5;

}

// One button of the ring that opens above an entity.
struct ContextMenuButtonConfig {
    std::string Label;
    std::string Icon;
    std::function<void()> ClickDelegate;
    std::function<void()> ClickWhileDisabledDelegate;
    bool Enabled = true;
    bool CloseOnClick = true;
    int NewItemsCount = 0;
    ContextMenuButtonColor Color = ContextMenuButtonColor::Orange;
    int MaxAmount = 0; // Above 0 the button has a progress bar.
    int CurrentAmount = 0;
    int64_t RemainingSeconds = 0; // Above 0 the button counts down.
    float Priority = 0; // Lower ones come first.
    int RequiredLevel = 0;
    std::string ToolTip; // An empty text shows none.
    engine::Ref<guidance::VODialogueText> DialogueText{}; // It is its owner's; the menu does not read it.
};

// What the modules of an entity implement to take part in its menu.

class IContextMenuProvider {
public:
    virtual ~IContextMenuProvider() = default;
    virtual bool AvoidContextMenuWhenHandled() const = 0;
    virtual std::string ContextMenu() const = 0; // a prefab of content/Prefabs/UI/ContextMenus
};

class IContextMenuButtonProvider {
public:
    virtual ~IContextMenuButtonProvider() = default;
    virtual std::vector<ContextMenuButtonConfig> GetButtonConfig() = 0;
};

class IContextMenuButtonHandler {
public:
    virtual ~IContextMenuButtonHandler() = default;
    virtual void OnContextMenuButtonsPrepare() = 0; // Is called before the buttons are gathered.
};

class IContextMenuVisibilityHandler {
public:
    virtual ~IContextMenuVisibilityHandler() = default;
    virtual void OnContextMenuPreOpen() = 0;
    virtual void OnContextMenuOpened() = 0;
    virtual void OnContextMenuClosed() = 0;
};

// While a menu is open, this only closes it.
struct ShowContextMenuMessage : core::MessageBase {
    std::string ContextMenu;
    engine::Handle<world::GameEntity> Entity;
    std::function<void()> OnClosed;
};

struct HideContextMenuMessage : core::MessageBase {
    std::string ContextMenu; // An empty name means whichever menu is open.
};

struct SetContextMenuVisibilityMessage : core::MessageBase {
    bool Visible = false;
    std::string ContextMenu;
};

struct RefreshContextMenuMessage : core::MessageBase { };
struct ContextMenuOpenedMessage : core::MessageBase { };
struct ContextMenuClosedMessage : core::MessageBase { };

}
