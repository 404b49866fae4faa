#pragma once

#include "core/MessageBus.h"
#include "ui/BaseWindow.h"
#include "ui/WindowMode.h"

#include <optional>
#include <string>

namespace ui {

NAMED_ENUM(NavigateAction, Show, Close)

// Opens or closes a window; there is no other way to do so.
//     Navigate shop{this, "ShopWindow"};
//     shop.KeepWindowAction = true;
//     _bus->Publish(shop);
struct Navigate : core::MessageBase {
    std::string ScreenType; // the class of the window
    NavigateAction Action{};
    WindowMode Mode = WindowMode::ShowOverlay;
    engine::Ref<BaseWindowAction> WindowAction{};
    bool ShowAdvisor = true;
    bool Animate = true;
    bool HideContextMenu = true;
    std::string Music{}; // plays while the window is shown; empty: what plays goes on
    bool KeepWindowAction = false; // the window that is shown now comes back when this one closes
    engine::Handle<BaseWindow> WindowInstance{}; // once it is shown
};

// The prefab of the window of that class.
inline std::string WindowTemplate(const std::string& type) { return "Prefabs/UI/Windows/" + type; }

struct HideAllWindowsMessage : core::MessageBase { };

// Draws balance, sidebar and overlay as for such a window, without opening one.
struct ChangeWindowOverlayMessage : core::MessageBase {
    WindowMode NewWindowMode;
};

struct ClearNavigatorHistoryMessage : core::MessageBase { };

// Shows one window at a time and remembers those to return to.
class INavigator {
public:
    virtual ~INavigator() = default;
    virtual const std::optional<Navigate>& CurrentNavigate() const = 0; // none while no window is shown
    // As the player does, so it fades. The window may refuse this kind of closing. None is never refused: it
    // closes at once, and the main window does not open.
    virtual void CloseCurrentWindow(CloseRestriction kind) = 0;
};

}
