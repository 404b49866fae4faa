#pragma once

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Group.h"
#include "feedback/popups/BaseNotification.h"
#include "ui/UIManager.h"

#include <list>
#include <optional>
#include <string>
#include <vector>

namespace feedback {

// Shows popups one at a time: the most urgent that may appear beside what goes on, and among equals the one
// that was asked for first. Parent of all popups.
class PopupManager final : public engine::Component, public ui::IUIProvider {
public:
    INotification* GetActiveNotification() const { return _activePopup.Get(); }
    bool HasNext() const { return !_popupQueue.empty(); }
    PopupFlag ShowFlags() const { return _showFlags; } // Dialogues and cutscenes wait for these too.
    // Returns whether a popup that may appear in these situations could be shown now.
    bool MayShowPopup(PopupFlag flags) const;

    bool ShowNext() override;
    void CloseCurrentPopup() { End({}); }

    static const engine::Table kTable;

private:
    struct Request {
        NotificationConfig Config;
        ui::UITicket Ticket;
    };
    using Requests = std::list<Request>;

    void Created() override;
    void Destroyed() override;

    void ShowPopup(const NotificationConfig& config);
    bool IsDuplicate(const NotificationConfig& config) const;
    Requests::iterator FindNext();
    BaseNotification& LoadPopup(const std::string& type);
    void Open(const NotificationConfig& config);
    void End(Requests dropped);
    void SetFlag(PopupFlag flag, bool isSet);
    void ShowOverlay(bool isShown);
    void RaiseBalance(bool isAbove);

    engine::Handle<engine::Group> _modalOverlay; // darkens what lies behind a popup
    engine::Handle<engine::Canvas> _popupCanvas, _balanceCanvas;
    std::optional<int> _balanceBefore; // its order, while a popup shows it above itself
    engine::Handle<engine::Object> _advisor;
    std::vector<std::string> _onlyPopups; // Where a scene names some, all others but errors wait for ever.

    core::EnsuredService<core::IMessageBus> _messageBus;
    core::EnsuredService<ui::IUIManager> _uiManager;
    std::vector<engine::Subscription> _tokens;
    Requests _popupQueue; // in the order in which they came
    engine::Handle<BaseNotification> _activePopup;
    ui::UITicket _turn; // while one is open
    PopupFlag _showFlags = PopupFlag::Default; // the situations of the moment
};

}
