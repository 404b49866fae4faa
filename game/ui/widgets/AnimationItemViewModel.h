#pragma once

#include "engine/canvas/Label.h"
#include "engine/movement/Clip.h"
#include "ui/ViewModelBehavior.h"

namespace ui {

// A list's entry for a clip. It is hidden without one, and reports "OnAnimationClicked" to the objects above.
class AnimationItemViewModel final : public ViewModelBehavior {
public:
    const engine::Ref<engine::Clip>& Clip() const { return _clip; }
    void SetClip(const engine::Ref<engine::Clip>& clip);
    void OnClick();

    static const engine::Table kTable;

private:
    engine::Handle<engine::Label> _name;
    engine::Ref<engine::Clip> _clip;
};

}
