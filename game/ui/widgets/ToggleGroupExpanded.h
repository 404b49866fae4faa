#pragma once

#include "engine/canvas/Toggle.h"

namespace ui {

// A group of toggles that makes its choice, or tells of it again, whenever it is shown.
class ToggleGroupExpanded final : public engine::ToggleGroup {
public:
    engine::Handle<engine::Toggle> AutoSelection; // It is switched on at the end of that frame.
    bool RefreshOnActivation = true; // Otherwise the toggle that is on is submitted.
    bool KeepSelectionOnDeactivation = false; // AutoSelection counts only the first time.

    engine::Event<engine::Toggle&, engine::Object&> OnToggleValueChanged;
    void ToggleEventTriggered(engine::Toggle& toggle, engine::Object& payload) const
    {
        OnToggleValueChanged(toggle, payload);
    }

    // These two concern all toggles below it, hidden ones included.
    void BindChildren() { SetGroupOfChildren(this); }
    void UnbindChildren() { SetGroupOfChildren(nullptr); }
    void RefreshToggle();

    static const engine::Table kTable;

private:
    void Enabled() override;
    engine::Routine Activate();
    void SetGroupOfChildren(engine::ToggleGroup* group);
};

}
