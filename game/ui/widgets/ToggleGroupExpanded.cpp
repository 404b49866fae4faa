#include "ui/widgets/ToggleGroupExpanded.h"

namespace ui {

const engine::Table ToggleGroupExpanded::kTable =
    engine::Describe<ToggleGroupExpanded, engine::ToggleGroup>("ToggleGroupExpanded",
        {
            {"AutoSelection", &ToggleGroupExpanded::AutoSelection},
            {"RefreshOnActivation", &ToggleGroupExpanded::RefreshOnActivation},
            {"KeepSelectionOnDeactivation", &ToggleGroupExpanded::KeepSelectionOnDeactivation},
        });

void ToggleGroupExpanded::Enabled() { StartRoutine(Activate()); }

engine::Routine ToggleGroupExpanded::Activate()
{
    co_await engine::EndOfFrame();
    if (AutoSelection && AutoSelection.Get() != Active())
        AutoSelection->SetOn(true);
    else if (RefreshOnActivation)
        RefreshToggle();
    if (KeepSelectionOnDeactivation)
        AutoSelection = nullptr;
}

void ToggleGroupExpanded::RefreshToggle()
{
    engine::Toggle* const active = Active();
    if (active && MayBeEmpty)
        active->OnSubmit();
    else if (active)
        active->OnChanged(true);
}

void ToggleGroupExpanded::SetGroupOfChildren(engine::ToggleGroup* group)
{
    for (engine::Toggle* const toggle : GetObject().GetAllBelow<engine::Toggle>(engine::Inactive::Include))
        toggle->SetGroup(group);
}

}
