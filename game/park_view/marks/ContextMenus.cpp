#include "core/DateUtils.h"
#include "core/Initializer.h"
#include "engine/canvas/Control.h"
#include "engine/scene/Runtime.h"
#include "feedback/popups/BaseNotification.h"
#include "feedback/tooltips/ToolTipManager.h"
#include "park_view/entities/MeshRenderModule.h"
#include "park_view/marks/ContextMenuBase.h"
#include "park_view/marks/ContextMenuMessages.h"
#include "park_view/marks/ContextMenuOverlay.h"
#include "ui/Navigator.h"
#include "ui/lists/ListProvider.h"
#include "ui/over_world/WorldGUIUtils.h"
#include "ui/widgets/ProgressBar.h"
#include "world/GameEntity.h"

#include <fmt/format.h>

#include <algorithm>

namespace park_view {
namespace {

class ContextMenuButton final : public ui::ViewModelBehavior, public engine::IClick {
public:
    void SetConfig(const ContextMenuButtonConfig& config)
    {
        _config = config;
        _sinceCount = 0;
        Refresh();
    }

    const ContextMenuButtonConfig& Config() const { return _config; }

    // It also hears of clicks while its control is disabled.
    void OnPointerClick(engine::PointerEvent&) override
    {
        const ContextMenuButtonConfig config = _config;
        if (const auto& clicked = config.Enabled ? config.ClickDelegate : config.ClickWhileDisabledDelegate)
            clicked();
        if (config.CloseOnClick)
            _bus->Publish(HideContextMenuMessage{this});
    }

    static const engine::Table kTable;

private:
    void Refresh()
    {
        const auto show = [](engine::Label& label, const std::string& text) {
            label.SetText(text);
            label.GetObject().Parent()->SetActive(!text.empty());
        };
        const auto number = [](int value) { return value > 0 ? std::to_string(value) : std::string(); };
        const bool isCounting = _config.RemainingSeconds > 0;

        GetObject().Get<engine::Control>()->SetInteractable(_config.Enabled);
        GetObject().Get<engine::Image>()->SetColour(
            _config.Color == ContextMenuButtonColor::Blue ? _blue : _orange);
        _icon->SetSprite(ui::IconUtils::GetIcon(_config.Icon));
        _icon->GetObject().SetActive(!_config.Icon.empty());
        show(*_newIndicatorText, number(_config.NewItemsCount));
        show(*_requiredLevel, number(_config.RequiredLevel));
        if (isCounting)
            show(*_infoText, core::DateUtils::timeSpanString(static_cast<double>(_config.RemainingSeconds)));
        else if (_config.MaxAmount > 0)
            show(*_infoText, fmt::format("{}/{}", _config.CurrentAmount, _config.MaxAmount));
        else
            show(*_infoText, _config.Label);

        _progressBar->GetObject().SetActive(_config.MaxAmount > 0);
        _progressBar->UpdateCurrentAndMaxAmount(
            static_cast<float>(
                isCounting ? _config.MaxAmount - _config.RemainingSeconds : _config.CurrentAmount),
            static_cast<float>(_config.MaxAmount));
    }

    void Update(float seconds) override
    {
        for (_sinceCount += seconds; _sinceCount >= 1 && _config.RemainingSeconds > 0; _sinceCount -= 1) {
            --_config.RemainingSeconds;
            Refresh();
        }
    }

    engine::Handle<engine::Image> _icon;
    engine::Handle<engine::Label> _newIndicatorText, _requiredLevel, _infoText; // Each lies on a plate.
    engine::Handle<ui::ProgressBar> _progressBar;
    engine::Colour _orange, _blue;
    ContextMenuButtonConfig _config;
    float _sinceCount = 0; // seconds
};

const engine::Table ContextMenuButton::kTable =
    engine::Describe<ContextMenuButton, ui::ViewModelBehavior>("ContextMenuButton",
        {
            {"Icon", &ContextMenuButton::_icon},
            {"NewIndicatorText", &ContextMenuButton::_newIndicatorText},
            {"RequiredLevel", &ContextMenuButton::_requiredLevel},
            {"InfoText", &ContextMenuButton::_infoText},
            {"ProgressBar", &ContextMenuButton::_progressBar},
            {"Orange", &ContextMenuButton::_orange},
            {"Blue", &ContextMenuButton::_blue},
        });

// Explains the button beside it.
class ContextButtonToolTipTrigger final : public feedback::BaseToolTipTrigger {
public:
    static const engine::Table kTable;

private:
    const std::string& Text() const { return GetObject().Get<ContextMenuButton>()->Config().ToolTip; }
    bool MayTrigger() const override { return !Text().empty(); }

    void CreateToolTip(const glm::vec2& position) override
    {
        feedback::ToolTipManager::Instance().ShowToolTip(feedback::ToolTipConfig("", Text(), this), position);
    }
};

const engine::Table ContextButtonToolTipTrigger::kTable =
    engine::Describe<ContextButtonToolTipTrigger, feedback::BaseToolTipTrigger>(
        "ContextButtonToolTipTrigger");

// Keeps at most one menu open, below its own object.
class ContextMenuManager final : public ui::ViewModelBehavior {
public:
    static const engine::Table kTable;

private:
    void Init() override
    {
        On<ShowContextMenuMessage>([this](auto& message) { Show(message); });
        On<HideContextMenuMessage>([this](auto& message) { Hide(message.ContextMenu); });
        On<RefreshContextMenuMessage>([this](auto&) {
            if (_currentMenu)
                _currentMenu->Fill();
        });
        On<SetContextMenuVisibilityMessage>([this](auto& message) {
            if (!IsOpen(message.ContextMenu))
                return;
            _currentMenu->GetObject().SetActive(message.Visible);
            ToggleOverlay(message.Visible);
        });
        On<ui::Navigate>([this](auto& message) {
            if (message.Action == ui::NavigateAction::Show && message.HideContextMenu)
                Hide({});
        });
        On<core::DeInitializeApplicationMessage>([this](auto&) { Remove(); });
        AddSubscribtionForCleanup(
            engine::Runtime::Current().OnPhase(engine::Phase::Input, [this] { TakeBackKey(); }));
    }

    void LateUpdate(float) override
    {
        if (_currentMenu && !_currentMenu->Entity)
            Hide({});
    }

    // The back key closes a menu that can be seen before it reaches anything else but a popup.
    void TakeBackKey()
    {
        if (!_currentMenu || !_currentMenu->GetObject().IsActive()
            || engine::Runtime::Current().FindFirst<feedback::BaseNotification>())
            return;
        if (std::erase_if(
                engine::Input::Current().Keys, [](auto& press) { return press.Key == engine::Key::Back; })
            > 0)
            Hide({});
    }

    bool IsOpen(const std::string& menu) const
    {
        return _currentMenu && (menu.empty() || _currentMenu->GetObject().Name == menu);
    }

    void Show(const ShowContextMenuMessage& message)
    {
        if (_currentMenu) {
            Hide({});
            return;
        }
        const engine::Ref<engine::Prefab> prefab =
            engine::Prefab::Load("Prefabs/UI/ContextMenus/" + message.ContextMenu);
        if (!prefab)
            return;
        _currentMenu = engine::Instantiate(*prefab, GetObject()).Get<ContextMenuBase>();
        _currentMenu->Entity = message.Entity;
        _onClosed = message.OnClosed;
        _currentMenu->Fill();
        ToggleOverlay(true);
        _bus->Publish(ContextMenuOpenedMessage{this});
    }

    void ToggleOverlay(bool active)
    {
        if (const engine::Handle<engine::Object> overlay = std::exchange(_overlay, nullptr)) {
            overlay->SetActive(false);
            overlay->Destroy();
        }
        if (active && _currentMenu->UseOverlay && _currentMenu->Entity)
            _overlay = &DimAllBut(*_currentMenu->Entity);
    }

    void Hide(const std::string& menu)
    {
        if (!IsOpen(menu))
            return;
        Remove();
        _bus->Publish(ContextMenuClosedMessage{this});
        if (const std::function<void()> closed = std::exchange(_onClosed, nullptr))
            closed();
    }

    void Remove()
    {
        ToggleOverlay(false);
        if (const engine::Handle<ContextMenuBase> menu = std::exchange(_currentMenu, nullptr)) {
            menu->GetObject().SetActive(false);
            menu->GetObject().Destroy();
        }
    }

    engine::Handle<ContextMenuBase> _currentMenu;
    engine::Handle<engine::Object> _overlay;
    std::function<void()> _onClosed;
};

const engine::Table ContextMenuManager::kTable =
    engine::Describe<ContextMenuManager, ui::ViewModelBehavior>("ContextMenuManager");

}

const engine::Table ContextMenuBase::kTable =
    engine::Describe<ContextMenuBase, ui::ViewModelBehavior>("ContextMenuBase",
        {{"ListConfig", &ContextMenuBase::_listConfig}, {"UseOverlay", &ContextMenuBase::UseOverlay}},
        {{"Close", &ContextMenuBase::Close}});

void ContextMenuBase::Fill()
{
    Entity->ForEachModule<IContextMenuButtonHandler>(
        [](auto& handler) { handler.OnContextMenuButtonsPrepare(); });
    std::vector<ContextMenuButtonConfig> buttons;
    Entity->ForEachModule<IContextMenuButtonProvider>(
        [&](auto& provider) { std::ranges::move(provider.GetButtonConfig(), std::back_inserter(buttons)); });
    std::ranges::stable_sort(buttons, std::less(), &ContextMenuButtonConfig::Priority);
    _listConfig->Show<ContextMenuButton>(
        buttons, [](auto& button, auto& config) { button.SetConfig(config); });
}

void ContextMenuBase::Close() { _bus->Publish(HideContextMenuMessage{this}); }

void ContextMenuBase::LateUpdate(float)
{
    if (!Entity)
        return;
    glm::vec3 middle(0);
    if (const engine::Handle<engine::Object> model = ModelOf(*Entity)) {
        middle = model->Transform().Position();
    } else { // A tile has no model.
        const world::Rectangle2D& cells = Entity->Spatial->OccupiedCells().Bounds();
        middle = glm::vec3(cells.X + cells.X2(), 0, cells.Y + cells.Y2()) / 2.f;
    }
    const glm::vec2 place = ui::WorldGUIUtils::MainCamera().WorldToViewport(middle);
    engine::Rect::Of(GetObject()).SetAnchors({place, place});
}

}
