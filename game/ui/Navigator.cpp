#include "ui/Navigator.h"

#include "core/Initializer.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Pointers.h"
#include "engine/scene/Object.h"
#include "engine/scene/Prefab.h"
#include "feedback/popups/PopupMessages.h"
#include "feedback/sound/SoundManager.h"
#include "ui/ModalOverlay.h"

#include <map>
#include <vector>

namespace ui {
namespace {

constexpr float kMusicFade = 0.5f;

// The window of that class on this object; null when there is none.
BaseWindow* WindowOn(const engine::Object& object, const std::string& type)
{
    BaseWindow* const window = object.Get<BaseWindow>();
    return window && window->WindowType() == type ? window : nullptr;
}

// The windows are the children of its object: made when first shown, then hidden and shown again.
class Navigator final : public engine::Component, public INavigator {
public:
    const std::optional<Navigate>& CurrentNavigate() const override { return _currentNavigate; }

    void CloseCurrentWindow(CloseRestriction kind) override
    {
        if (_currentNavigate && kind == CloseRestriction::None)
            Close(std::string(_currentNavigate->ScreenType), kind);
        else if (_currentNavigate && !HasAny(_currentNavigate->WindowInstance->MayNotClose, kind))
            _currentNavigate->WindowInstance->OnCloseClicked();
    }

    static const engine::Table kTable;

private:
    void Created() override
    {
        _tokens.push_back(_bus->Subscribe<Navigate>([this](auto& message) { OnNavigate(message); }));
        _tokens.push_back(
            _bus->Subscribe<core::DeInitializeApplicationMessage>([this](auto&) { RemoveAll(); }));
        _tokens.push_back(_bus->Subscribe<HideAllWindowsMessage>([this](auto&) { HideAll(); }));
        _tokens.push_back(_bus->Subscribe<ChangeWindowOverlayMessage>(
            [this](auto& message) { ApplyMode(message.NewWindowMode); }));
        _tokens.push_back(
            _bus->Subscribe<ClearNavigatorHistoryMessage>([this](auto&) { _navigateHistory.clear(); }));
        _tokens.push_back(_bus->Subscribe<feedback::PopupClosedMessage>([this](auto&) {
            if (_currentNavigate)
                ApplyMode(_currentNavigate->Mode);
        }));
    }

    void OnNavigate(const Navigate& message)
    {
        if (message.Action == NavigateAction::Show)
            Show(message);
        else
            Leave(message.ScreenType, CloseRestriction::Message);
    }

    // Closes the window. Where that leaves none, the main window opens.
    void Leave(const std::string& type, CloseRestriction kind)
    {
        Close(type, kind);
        if (!_toNavigate && !_currentNavigate)
            Show({this, "MainWindow", NavigateAction::Show, kMainWindowMode});
    }

    void Show(const Navigate& wanted)
    {
        // First of all: when there is no such window, everything stays as it is.
        BaseWindow& window = FindOrLoad(wanted.ScreenType);
        _toNavigate = wanted;
        ShowOverlay(false);
        if (_currentNavigate) {
            if (wanted.KeepWindowAction)
                _navigateHistory.push_back(*_currentNavigate);
            Close(std::string(_currentNavigate->ScreenType), CloseRestriction::Message);
        }
        if (!_toNavigate)
            return; // somebody who heard of the closing went elsewhere
        for (const auto& child : GetObject().Children()) {
            if (child.get() != &window.GetObject())
                child->SetActive(false); // also one that refused to close
        }
        _currentNavigate = std::exchange(_toNavigate, {});
        _currentNavigate->WindowInstance = &window;
        const Navigate shown = *_currentNavigate;
        window.GetObject().Get<engine::Group>()->SetAlpha(shown.Animate ? 0.0f : 1.0f);
        window.Animate = shown.Animate;
        window.SetWindowAction(shown.WindowAction);
        window.GetObject().SetActive(true);
        if (!_currentNavigate || _currentNavigate->WindowInstance != shown.WindowInstance)
            return; // it led elsewhere itself
        ApplyMode(shown.Mode);
        RestoreMark(window);
        engine::Pointers::IgnoreDoubleClick();
        _lastSong = shown.Music.empty() ? "" : PlayMusic(shown.Music);
    }

    BaseWindow& FindOrLoad(const std::string& type)
    {
        if (BaseWindow* const window = Find(type))
            return *window;
        const auto prefab = engine::Prefab::Load(WindowTemplate(type));
        if (!prefab || !WindowOn(prefab->Template(), type))
            throw engine::Error("Could not find prefab for window '" + type + "'");
        engine::Object& object = engine::Instantiate(*prefab, GetObject(), engine::Start::Hidden);
        object.Name = type;
        return *WindowOn(object, type);
    }

    BaseWindow* Find(const std::string& type) const
    {
        for (const auto& child : GetObject().Children()) {
            if (BaseWindow* const window = WindowOn(*child, type))
                return window;
        }
        return nullptr;
    }

    void Close(const std::string& type, CloseRestriction kind)
    {
        BaseWindow* const window = Find(type);
        if (!window || HasAny(window->MayNotClose, kind))
            return;
        _currentNavigate.reset();
        KeepMark(*window);
        window->GetObject().SetActive(false);
        ShowOverlay(false);
        _advisorContainer->SetActive(true);
        RestoreMusic();
        _bus->Publish(WindowClosedMessage{this, type});
        if (_toNavigate || _currentNavigate || _navigateHistory.empty())
            return;
        Navigate previous = _navigateHistory.back();
        _navigateHistory.pop_back();
        previous.KeepWindowAction = false;
        Show(previous);
    }

    void HideAll()
    {
        ShowOverlay(false);
        for (BaseWindow* window : Windows()) {
            _toNavigate.reset();
            _currentNavigate.reset();
            window->GetObject().SetActive(false);
            _bus->Publish(WindowClosedMessage{this, window->WindowType()});
        }
        RestoreMusic();
    }

    void RemoveAll()
    {
        _toNavigate.reset();
        _currentNavigate.reset();
        GetObject().DestroyChildren();
        ShowOverlay(false);
    }

    std::vector<BaseWindow*> Windows() const
    {
        std::vector<BaseWindow*> windows;
        for (const auto& child : GetObject().Children()) {
            if (BaseWindow* const window = child->Get<BaseWindow>())
                windows.push_back(window);
        }
        return windows;
    }

    // What the mode shows lies above the windows, the rest behind the overlay.
    void ApplyMode(WindowMode mode)
    {
        const int above = _windowCanvas->Order.value() + 1;
        const int behind = _modalOverlay->GetObject().Get<engine::Canvas>()->Order.value() - 1;
        ShowOverlay(HasAny(mode, WindowMode::ShowOverlay));
        _balanceCanvas->Order = HasAny(mode, WindowMode::ShowBalance) ? above : behind;
        _sidebarCanvas->Order = HasAny(mode, WindowMode::ShowSidebar) ? above : behind;
    }

    // Between two windows that both have it nothing is seen to change.
    void ShowOverlay(bool isShown) { FadeOverlay(*_modalOverlay, isShown); }

    // A player who uses the keys finds the mark where he left it.
    void KeepMark(const BaseWindow& window)
    {
        if (const engine::Pointers* const pointers = engine::Pointers::Find();
            pointers && window.IsActiveAndEnabled())
            _marks[window.WindowType()] = pointers->SelectedWithin(window.GetObject());
    }
    void RestoreMark(const BaseWindow& window)
    {
        engine::Pointers* const pointers = engine::Pointers::Find();
        const engine::Handle<engine::Object> mark = _marks[window.WindowType()];
        if (pointers && pointers->IsKeyboardUsed() && !pointers->Selected() && mark && mark->IsActive())
            pointers->Select(mark.Get());
    }

    std::string PlayMusic(const std::string& name)
    {
        return _musicManager.Ensured() ? _musicManager->SetSoundLoop(name, kMusicFade) : "";
    }
    void RestoreMusic()
    {
        if (!_lastSong.empty())
            PlayMusic(_lastSong);
    }

    engine::Handle<engine::Canvas> _windowCanvas, _balanceCanvas, _sidebarCanvas;
    engine::Handle<engine::Object> _advisorContainer;
    engine::Handle<engine::Group> _modalOverlay; // has a canvas of its own

    core::EnsuredService<core::IMessageBus> _bus;
    core::EnsuredService<feedback::IMusicManager> _musicManager;
    std::vector<engine::Subscription> _tokens;
    std::optional<Navigate> _toNavigate; // while it is being shown
    std::optional<Navigate> _currentNavigate;
    std::vector<Navigate> _navigateHistory; // the last one is returned to first
    std::map<std::string, engine::Handle<engine::Object>> _marks; // by the class of the window
    std::string _lastSong; // what played before the window's own music
};

const engine::Table Navigator::kTable = engine::Describe<Navigator, engine::Component>("Navigator",
    {
        {"WindowCanvas", &Navigator::_windowCanvas},
        {"BalanceCanvas", &Navigator::_balanceCanvas},
        {"SidebarCanvas", &Navigator::_sidebarCanvas},
        {"AdvisorContainer", &Navigator::_advisorContainer},
        {"ModalOverlay", &Navigator::_modalOverlay},
    });

}
}
