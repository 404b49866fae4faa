#pragma once

#include "engine/canvas/Part.h"

namespace engine {

// Fades all below it together, and says whether the pointer may use it.
class Group : public Part {
public:
    float Alpha() const { return _alpha; }
    void SetAlpha(float alpha);
    void SetInteractable(bool isInteractable);
    void SetCatchesPointer(bool catchesPointer); // else what lies behind gets the pointer

    void Change(CanvasState& state, const Box& area) const override;

    static const Table kTable;

private:
    float _alpha = 1;
    bool _isInteractable = true;
    bool _catchesPointer = true;
};

// Shows of what is below it only what lies within its rectangle.
class Mask : public Part {
public:
    float Overhang = 0; // So much is shown beyond its edges, which leaves room for the frame around a row.

    void Change(CanvasState& state, const Box& area) const override;

    static const Table kTable;
};

}
