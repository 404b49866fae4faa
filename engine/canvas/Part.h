#pragma once

#include "engine/base/Colour.h"
#include "engine/canvas/Rect.h"
#include "engine/draw/Paint.h"

namespace engine {

class Arranger;
class Graphic;
class Painter;

// What an object on a canvas hands on to all below it.
struct CanvasState {
    float Alpha = 1;
    Box Clip{-1e9f, -1e9f, 1e9f, 1e9f}; // in canvas space
    bool IsInteractable = true;
    bool IsFaded = false; // a control above is disabled and looks it
    bool CatchesPointer = true;

    bool IsHidden() const { return Alpha <= 0 || Clip.IsEmpty(); }
};

// Base of all that works on a canvas.
class Part : public Component {
public:
    engine::Rect& Rect() const { return Rect::Of(GetObject()); }
    // Drawn again in this frame, without a new layout.
    void MarkForPaint();

    virtual Graphic* AsGraphic() { return nullptr; }
    virtual Arranger* AsArranger() { return nullptr; }
    // `area` is the object's own in canvas space.
    virtual void Change(CanvasState&, const Box& /*area*/) const { }

    void FieldsChanged() override { MarkForPaint(); }

    static const Table kTable;
};

// Something visible. It is drawn again only after MarkForRedraw or when its size changes.
class Graphic : public Part {
public:
    const engine::Colour& Colour() const { return _colour; }
    void SetColour(const engine::Colour& colour);
    // The control's shade on top of the colour.
    void SetTint(const engine::Colour& tint);

    bool CatchesPointer = true; // else what lies behind it gets the pointer

    void MarkForRedraw();
    void FieldsChanged() override { MarkForRedraw(); }

    Graphic* AsGraphic() final { return this; }
    // The room it would like; 0 when any will do. The height is asked for when the width is known.
    virtual float WantedWidth() { return 0; }
    virtual float WantedHeight(float /*width*/) { return 0; }

    static const Table kTable;

protected:
    virtual void Draw(Painter& painter, const Box& area) = 0;
    engine::Colour Shade() const; // colour and tint

    engine::Colour _colour;

private:
    friend class Canvas;

    engine::Colour _tint;
    PaintList _drawn; // in the object's own space
    Box _reach; // of what was drawn
    bool _isDrawn = false;
};

}
