#pragma once

#include "engine/canvas/Events.h"
#include "engine/canvas/Part.h"
#include "engine/canvas/Slider.h"

#include <optional>

namespace engine {

// Returns where an arrow key points, with y upwards, and zero for any other key.
glm::vec2 DirectionOf(Key key);

// A window onto something larger, moved by dragging, by the wheel, by the keys and by its bar. A Mask on the
// same object hides what is outside.
class ScrollView : public Part, public IDrag, public IWheel, public ISelect {
public:
    bool IsSideways = false; // It moves left and right instead of up and down.
    bool IsPaged = false; // It comes to rest only at whole pages. A page is as long as the window.
    bool IsLocked = false; // The player cannot move it.
    float SwipeThreshold = 10; // A swipe of more pixels than these turns a page.
    Handle<engine::Rect> Content; // It clings to the top, or to the left.
    Handle<ScrollBar> Bar; // It is hidden while all can be seen.
    Event<> Moved;

    // 1 at the top or the right end, 0 at the bottom or the left.
    float Portion() const;
    void SetPortion(float part);
    // From the start of the content, in canvas units.
    float Offset() const;
    void SetOffset(float offset);
    float Window() const; // Returns how much is seen.
    float Reach() const; // Returns the largest offset.

    // These two stop whatever movement there is and stay within the content.
    void JumpTo(float offset);
    void GlideTo(float offset);
    bool Catch(); // Stops it where it rolls on after a swipe, and returns whether it was still fast.
    // Returns the nearest offset at which that stretch of the content is in sight.
    float OffsetShowing(float start, float end) const;
    void Reveal(const engine::Rect& rect); // Jumps to something in the content.

    int PageCount() const; // at least 1
    int Page() const; // Returns the page that is shown, or the one that it glides to.
    void TurnTo(int page) { GlideTo(static_cast<float>(page) * Window()); }

    static bool IsScrollKey(Key key);
    bool Scroll(Key key); // Returns whether the key has moved it.

    void Enabled() override;
    void Disabled() override;
    void LateUpdate(float) override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
    void OnWheel(PointerEvent& event) override;
    void OnSelect() override { }
    void OnDeselect() override { }
    bool OnKey(const KeyPress& press) override;

    static const Table kTable;

private:
    float Along(const glm::vec2& pixels) const { return IsSideways ? -pixels.x : -pixels.y; }
    float Goal() const { return _glide.value_or(Offset()); }
    void Approach(float goal, float seconds);
    void ShowBar();

    std::optional<int> _finger; // that drags it; the last one when several do
    std::optional<float> _glide; // the offset that it is on its way to
    float _speed = 0; // units a second
    float _dragStart = 0; // offset and pointer when the drag began
    float _pointerStart = 0;
    int _startPage = 0;
    float _lastStep = 0; // of the finger, in pixels, and the frame in which it was made
    int64_t _lastStepFrame = 0;
    float _last = 0; // the offset of the frame before
    Subscription _barMoved, _laidOut;
};

}
