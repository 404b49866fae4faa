#include "feedback/popups/PopupManager.h"

#include "engine/base/Log.h"
#include "engine/canvas/Pointers.h"
#include "engine/scene/Object.h"
#include "engine/scene/Prefab.h"
#include "ui/LoadingScreenMessages.h"
#include "ui/ModalOverlay.h"

#include <algorithm>

namespace feedback {

const engine::Table PopupManager::kTable = engine::Describe<PopupManager, engine::Component>("PopupManager",
    {
        {"ModalOverlay", &PopupManager::_modalOverlay},
        {"PopupCanvas", &PopupManager::_popupCanvas},
        {"BalanceCanvas", &PopupManager::_balanceCanvas},
        {"Advisor", &PopupManager::_advisor},
        {"OnlyPopups", &PopupManager::_onlyPopups},
    });

void PopupManager::Created()
{
    _tokens.push_back(
        _messageBus->Subscribe<ShowPopupMessage>([this](auto& message) { ShowPopup(message.Config); }));
    _tokens.push_back(_messageBus->Subscribe<CloseCurrentPopupMessage>(
        [this](auto& message) { End(message.ClearQueue ? std::exchange(_popupQueue, {}) : Requests()); }));
    _tokens.push_back(_messageBus->Subscribe<SetPopupManagerFlagMessage>(
        [this](auto& message) { SetFlag(message.Flag, message.EnableFlag); }));
    _tokens.push_back(_messageBus->Subscribe<ui::ShowLoadingScreenMessage>(
        [this](auto&) { SetFlag(PopupFlag::LoadingScreen, true); }));
    _tokens.push_back(_messageBus->Subscribe<ui::LoadingScreenHiddenMessage>(
        [this](auto&) { SetFlag(PopupFlag::LoadingScreen, false); }));
}

// Giving tickets back gives others their turn, and may ask for the next popup: of the members that go, none
// may be left by then.
void PopupManager::Destroyed()
{
    const Requests dropped = std::exchange(_popupQueue, {});
    const ui::UITicket turn = std::exchange(_turn, {});
}

void PopupManager::ShowPopup(const NotificationConfig& config)
{
    if (IsDuplicate(config))
        return;
    const bool isError = config.Data->Priority() == PopupPriority::PRIORITY_ERROR;
    _popupQueue.push_back({config});
    _uiManager->AddToQueue(
        *this, _popupQueue.back().Ticket, isError ? ui::Urgency::Interrupts : ui::Urgency::Waits);
}

bool PopupManager::IsDuplicate(const NotificationConfig& config) const
{
    const auto isEqual = [&](const Request& request) { return request.Config.Data->Equals(*config.Data); };
    return std::ranges::any_of(_popupQueue, isEqual)
        || (_activePopup && _activePopup->IsOpen() && _activePopup->PopupType() == config.Type
            && _activePopup->GetData()->Equals(*config.Data));
}

bool PopupManager::MayShowPopup(PopupFlag flags) const
{
    return _showFlags == PopupFlag::Default || HasAny(flags, _showFlags);
}

PopupManager::Requests::iterator PopupManager::FindNext()
{
    auto next = _popupQueue.end();
    for (auto request = _popupQueue.begin(); request != _popupQueue.end(); ++request) {
        const INotificationData& data = *request->Config.Data;
        const bool isWanted = _onlyPopups.empty() || std::ranges::count(_onlyPopups, request->Config.Type)
            || data.Priority() == PopupPriority::PRIORITY_ERROR;
        if (isWanted && MayShowPopup(data.DefaultPopupsFlags())
            && (next == _popupQueue.end() || data.Priority() > next->Config.Data->Priority()))
            next = request;
    }
    return next;
}

bool PopupManager::ShowNext()
{
    const auto next = FindNext();
    if (next == _popupQueue.end())
        return false;
    Request request = std::move(*next);
    _popupQueue.erase(next);
    _uiManager->TakeTurn(request.Ticket);
    _turn = std::move(request.Ticket);
    if (!engine::Guard([&] { Open(request.Config); }))
        End({}); // nobody waits for a popup that cannot be shown
    return static_cast<bool>(_activePopup);
}

void PopupManager::Open(const NotificationConfig& config)
{
    _activePopup = &LoadPopup(config.Type);
    const ui::WindowMode mode = config.Data->WindowMode();
    ShowOverlay(HasAny(mode, ui::WindowMode::ShowOverlay));
    RaiseBalance(HasAny(mode, ui::WindowMode::ShowBalance));
    _activePopup->Open(*this, config);
    engine::Pointers::IgnoreDoubleClick();
}

BaseNotification& PopupManager::LoadPopup(const std::string& type)
{
    for (const auto& child : GetObject().Children()) {
        BaseNotification* const popup = child->Get<BaseNotification>();
        if (popup && popup->PopupType() == type)
            return *popup;
    }
    const engine::Ref<engine::Prefab> prefab = engine::Prefab::Load("Prefabs/UI/Notifications/" + type);
    if (!prefab)
        throw engine::Error("No prefab found for notification " + type);
    engine::Object& made = Instantiate(*prefab, GetObject(), engine::Start::Hidden);
    made.Name = type;
    return *engine::Handle<BaseNotification>(made.Get<BaseNotification>());
}

// The open popup goes without a word. Then others have their turn, perhaps the next popup at once.
void PopupManager::End(Requests dropped)
{
    if (_activePopup) {
        BaseNotification& popup = *std::exchange(_activePopup, nullptr);
        popup.Hide();
        engine::Pointers::IgnoreDoubleClick(); // Its second half would press what lay behind.
        _messageBus->Publish(PopupClosedMessage{this, popup.PopupType()});
    }
    ShowOverlay(false);
    RaiseBalance(false);
    dropped.clear();
    ui::UITicket turn = std::exchange(_turn, {});
}

void PopupManager::SetFlag(PopupFlag flag, bool isSet)
{
    const int bits = static_cast<int>(flag), others = static_cast<int>(_showFlags) & ~bits;
    _showFlags = static_cast<PopupFlag>(isSet ? others | bits : others);
    _uiManager->ShowNext();
}

void PopupManager::ShowOverlay(bool isShown)
{
    ui::FadeOverlay(*_modalOverlay, isShown);
    if (!isShown && _advisor)
        _advisor->SetActive(true);
}

// Above the popups, and then back to where it was, unless a window has moved it meanwhile.
void PopupManager::RaiseBalance(bool isAbove)
{
    if (!_balanceCanvas || isAbove == _balanceBefore.has_value())
        return;
    if (engine::Group* const group = _balanceCanvas->GetObject().Get<engine::Group>())
        group->SetCatchesPointer(!isAbove); // A press on it would open a window behind the popup.
    const int above = _popupCanvas->PaintOrder() + 1;
    if (isAbove)
        _balanceBefore = std::exchange(_balanceCanvas->Order, above).value_or(0);
    else if (const int before = *std::exchange(_balanceBefore, {}); _balanceCanvas->Order == above)
        _balanceCanvas->Order = before;
}

}
