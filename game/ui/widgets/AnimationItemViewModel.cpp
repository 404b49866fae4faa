#include "ui/widgets/AnimationItemViewModel.h"

#include "engine/scene/Object.h"

namespace ui {

const engine::Table AnimationItemViewModel::kTable =
    engine::Describe<AnimationItemViewModel, ViewModelBehavior>("AnimationItemViewModel",
        {{"Name", &AnimationItemViewModel::_name}}, {{"OnClick", &AnimationItemViewModel::OnClick}});

void AnimationItemViewModel::SetClip(const engine::Ref<engine::Clip>& clip)
{
    _clip = clip;
    GetObject().SetActive(static_cast<bool>(clip));
    if (clip)
        _name->SetText(clip->Name);
}

void AnimationItemViewModel::OnClick() { GetObject().SendUpwards("OnAnimationClicked", _clip); }

}
