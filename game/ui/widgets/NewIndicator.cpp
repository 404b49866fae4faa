#include "ui/widgets/NewIndicator.h"

#include "core/Initializer.h"
#include "ui/Pieces.h"

namespace ui {

const engine::Table NewIndicator::kTable = engine::Describe<NewIndicator, ViewModelBehavior>(
    "NewIndicator", {{"Indicator", &NewIndicator::_indicator}, {"NewText", &NewIndicator::_newText}});

void NewIndicator::Init()
{
    ViewModelBehavior::Init();
    On<core::AllInitializedMessage>([this](auto&) { Refresh(); });
    Refresh();
}

void NewIndicator::Refresh()
{
    const int count = CountNew();
    _indicator->SetActive(count > 0);
    SetText(_newText, std::to_string(count));
}

}
