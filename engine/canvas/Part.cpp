#include "engine/canvas/Part.h"

#include "engine/canvas/Canvas.h"

namespace engine {

void Part::MarkForPaint()
{
    if (Canvas* const canvas = Rect().Canvas())
        canvas->MarkForPaint();
}

void Graphic::SetColour(const engine::Colour& colour)
{
    if (colour == _colour)
        return;
    _colour = colour;
    MarkForRedraw();
}

void Graphic::SetTint(const engine::Colour& tint)
{
    if (tint == _tint)
        return;
    _tint = tint;
    MarkForRedraw();
}

void Graphic::MarkForRedraw()
{
    _isDrawn = false;
    if (Canvas* const canvas = Rect().Canvas())
        canvas->MarkForRedraw();
}

engine::Colour Graphic::Shade() const
{
    return {_colour.R * _tint.R, _colour.G * _tint.G, _colour.B * _tint.B, _colour.A * _tint.A};
}

const Table Part::kTable = Describe<Part, Component>("Part");
const Table Graphic::kTable = Describe<Graphic, Part>(
    "Graphic", {{"Colour", &Graphic::_colour}, {"CatchesPointer", &Graphic::CatchesPointer}});

}
