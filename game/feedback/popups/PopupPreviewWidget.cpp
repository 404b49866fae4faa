#include "core/DateUtils.h"
#include "feedback/popups/PopupPreviewManager.h"
#include "ui/Pieces.h"
#include "ui/ViewModelBehavior.h"
#include "ui/lists/ListProvider.h"

namespace feedback {
namespace {

// The button of one preview.
class PopupPreviewViewModel final : public ui::ViewModelBehavior {
public:
    void SetData(const IPopupPreview& preview)
    {
        _preview = preview;
        ui::SetIcon(_icon, preview.Icon);
        ui::SetIcon(_timeIcon, preview.TimeIcon);
        ui::SetIcon(_subIcon, preview.SubIcon);
        ui::SetShown(_timeArea, static_cast<bool>(preview.DeltaTime));
        ui::SetShown(_subIconArea, !preview.SubIcon.empty());
        ui::SetShown(_effect, preview.ShowEffect);
        OnTimerTick();
    }

    void OnClick() { _bus->Publish(ShowPopupMessage(this, _preview.Config)); }

    static const engine::Table kTable;

private:
    void Init() override
    {
        ViewModelBehavior::Init();
        StartTimer(1);
    }

    void OnTimerTick() override
    {
        if (_preview.DeltaTime)
            ui::SetText(_timeLabel,
                core::DateUtils::timeSpanString(
                    static_cast<double>(_preview.DeltaTime.GetRemainingSeconds())));
    }

    engine::Handle<engine::Image> _icon, _timeIcon, _subIcon;
    engine::Handle<engine::Label> _timeLabel;
    engine::Handle<engine::Object> _timeArea, _subIconArea, _effect;
    IPopupPreview _preview;
};

const engine::Table PopupPreviewViewModel::kTable =
    engine::Describe<PopupPreviewViewModel, ui::ViewModelBehavior>("PopupPreviewViewModel",
        {
            {"Icon", &PopupPreviewViewModel::_icon},
            {"TimeIcon", &PopupPreviewViewModel::_timeIcon},
            {"SubIcon", &PopupPreviewViewModel::_subIcon},
            {"TimeLabel", &PopupPreviewViewModel::_timeLabel},
            {"TimeArea", &PopupPreviewViewModel::_timeArea},
            {"SubIconArea", &PopupPreviewViewModel::_subIconArea},
            {"Effect", &PopupPreviewViewModel::_effect},
        },
        {{"OnClick", &PopupPreviewViewModel::OnClick}});

// The buttons of all previews. In a game without their manager it stays empty.
class PopupPreviewWidget final : public ui::ViewModelBehavior {
public:
    static const engine::Table kTable;

private:
    void Init() override
    {
        ViewModelBehavior::Init();
        if (!core::ServiceLocator::Instance()->HasService<IPopupPreviewManager>())
            return;
        On<PopupPreviewsChangedMessage>([this](auto&) { Refresh(); });
        Refresh();
    }

    void Refresh()
    {
        _config->Show<PopupPreviewViewModel>(
            _previews->GetPreviews(), [](auto& view, auto& preview) { view.SetData(preview); });
    }

    engine::Handle<ui::ListConfig> _config;
    core::EnsuredService<IPopupPreviewManager> _previews;
};

const engine::Table PopupPreviewWidget::kTable = engine::Describe<PopupPreviewWidget, ui::ViewModelBehavior>(
    "PopupPreviewWidget", {{"Config", &PopupPreviewWidget::_config}});

}
}
