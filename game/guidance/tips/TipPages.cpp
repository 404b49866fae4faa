/*
 * Lays out the steps of a tip as pages and keeps the counter and the arrows in line with the page
 * in sight. Show fills the list and listens to it; from then on a change of page runs Refresh,
 * which passes the news on through OnPageChanged. Until Show is called the number of steps is 0.
 */
#include "guidance/tips/TipPages.h"

#include "core/Localization.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Pointers.h"
#include "model/guidance/GuidanceChanges.h"
#include "ui/over_world/WorldGUIUtils.h"

#include <fmt/format.h>

namespace guidance {
namespace {

// One page. Without a picture it has no plate for one.
class TipViewModel final : public engine::Component {
public:
    void Show(const VOTipStep& step)
    {
        // A name that fails the check is never looked up and counts as no picture, which also
        // switches the plate off.
        const engine::Ref<engine::Sprite> picture =
            IsPlainName(step.Image) ? ui::IconUtils::GetTipIcon(step.Image) : nullptr;
        _plate->SetActive(static_cast<bool>(picture));
        _image->SetSprite(picture);
        _description->SetText(core::Loca::Get(step.DescriptionKey()));
    }

    static const engine::Table kTable;

private:
    engine::Handle<engine::Object> _plate;
    engine::Handle<engine::Image> _image;
    engine::Handle<engine::Label> _description;
};

const engine::Table TipViewModel::kTable = engine::Describe<TipViewModel, engine::Component>("TipViewModel",
    {
        {"Plate", &TipViewModel::_plate},
        {"Image", &TipViewModel::_image},
        {"Description", &TipViewModel::_description},
    });

}

const engine::Table TipPages::kTable = engine::Describe<TipPages, engine::Component>("TipPages",
    {
        {"List", &TipPages::_list},
        {"Pager", &TipPages::_pager},
        {"Previous", &TipPages::_previous},
        {"Next", &TipPages::_next},
        {"StepPositionText", &TipPages::_stepPositionText},
        {"PictureHeight", &TipPages::_pictureHeight},
        {"TextHeight", &TipPages::_textHeight},
    });

void TipPages::Show(const VOTip& tip)
{
    _steps = static_cast<int>(tip.Steps.size());
    _pager->SetActive(_steps > 1);
    engine::Rect::Of(_list->GetObject())
        .SetSize({engine::Rect::kFit, tip.Type == TipType::Image ? _pictureHeight : _textHeight});
    _list->Show<TipViewModel>(tip.Steps, [](auto& page, auto& step) { page.Show(step); });
    // Assigning replaces the subscription made for the tip before. It is made after the list is
    // filled, so Refresh is called once by hand for the first page.
    _turning = _list->OnSubsetChanged.Subscribe([this] { Refresh(); });
    Refresh();
}

// The list counts from 0, so index 2 of 5 steps gives 3. The minimum holds the result at the
// number of steps: with none it is 0, which IsOnLastPage takes for the last page.
int TipPages::StepIndex() const { return std::min(_list->CurrentPageIndex() + 1, _steps); }

void TipPages::Refresh()
{
    _stepPositionText->SetText(fmt::format("{} / {}", StepIndex(), _steps));
    // The mark of the keys leaves an arrow that can do no more.
    const engine::Handle<engine::Button> heir = _next->IsSelected() && IsOnLastPage() ? _previous
        : _previous->IsSelected() && StepIndex() == 1                                 ? _next
                                                                                      : nullptr;
    // The heir was chosen while the old selection still stood, and is selected after the
    // switching. On page 5 of 5, Next hands the mark to Previous, which can be pressed by then.
    _previous->SetInteractable(StepIndex() > 1);
    _next->SetInteractable(!IsOnLastPage());
    if (heir)
        heir->Select();
    OnPageChanged();
}

}
