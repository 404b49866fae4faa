#pragma once

#include "engine/canvas/Events.h"
#include "engine/canvas/Part.h"
#include "engine/canvas/Slider.h"

#include <functional>
#include <optional>
#include <vector>

namespace engine {

// A window onto something larger, moved by dragging, by the wheel and by its bars. A Mask on the same object
// hides what is outside.
class ScrollView : public Part, public IDrag, public IWheel {
public:
    bool IsSideways = false; // moves left and right instead of up and down
    Handle<engine::Rect> Content; // clings to the top, or to the left
    Handle<ScrollBar> Bar; // hidden while all can be seen

    // 1 at the top or the right end, 0 at the bottom or the left.
    float Portion() const;
    void SetPortion(float part);
    // From the start of the content, in canvas units.
    float Offset() const;
    void SetOffset(float offset);
    float Window() const; // how much is seen
    void Reveal(const engine::Rect& rect); // something in the content, moving no further than needed

    void Enabled() override;
    void Disabled() override { _laidOut.End(); }
    void LateUpdate(float) override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
    void OnWheel(PointerEvent& event) override;

    static const Table kTable;

private:
    float Reach() const; // the largest offset
    void ShowBar();

    std::optional<int> _finger; // that drags it; the last one when several do
    float _speed = 0; // units a second
    float _dragStart = 0; // offset and pointer when the drag began
    float _pointerStart = 0;
    float _last = 0;
    Subscription _barMoved, _laidOut;
};

// A long list in a scroll view that has only as many rows as can be seen: they are filled anew as it moves.
// Stands on the content. The rows are copies of a template that lies inactive in it and has a height of its
// own.
class RowList : public Part {
public:
    Handle<Object> Template;
    Handle<ScrollView> View;
    int Columns = 1;
    float Gap = 12;

    void Show(int count, std::function<void(Object& row, int index)> fill);
    void Refresh(); // fills what is seen again
    void ScrollTo(int index);

    void Enabled() override;
    void Disabled() override { _laidOut.End(); }
    void LateUpdate(float) override { ShowRows(); }

    static const Table kTable;

private:
    struct Shown {
        Handle<Object> Thing;
        int Index = -1;
    };

    float Step() const;
    void ShowRows();

    int _count = 0;
    std::function<void(Object&, int)> _fill;
    std::vector<Shown> _rows;
    Subscription _laidOut;
};

}
