#include "engine/canvas/Group.h"

namespace engine {

void Group::SetAlpha(float alpha)
{
    if (alpha == _alpha)
        return;
    _alpha = alpha;
    MarkForPaint();
}

void Group::SetInteractable(bool isInteractable)
{
    _isInteractable = isInteractable;
    MarkForPaint();
}

void Group::SetCatchesPointer(bool catchesPointer)
{
    _catchesPointer = catchesPointer;
    MarkForPaint();
}

void Group::Change(CanvasState& state, const Box&) const
{
    state.Alpha *= _alpha;
    state.IsInteractable = state.IsInteractable && _isInteractable;
    state.CatchesPointer = state.CatchesPointer && _catchesPointer;
}

void Mask::Change(CanvasState& state, const Box& area) const
{
    state.Clip = state.Clip.Within(area.Grown(Overhang));
}

const Table Group::kTable = Describe<Group, Part>("Group",
    {{"Alpha", &Group::_alpha}, {"IsInteractable", &Group::_isInteractable},
        {"CatchesPointer", &Group::_catchesPointer}});
const Table Mask::kTable = Describe<Mask, Part>("Mask", {{"Overhang", &Mask::Overhang}});

}
