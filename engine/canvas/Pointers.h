#pragma once

#include "engine/canvas/Events.h"
#include "engine/scene/Component.h"

#include <list>
#include <vector>

namespace engine {

class Control;

// Turns fingers, mouse and keys into events for the objects that they mean. One stands in the start scene.
class Pointers : public Component {
public:
    static Pointers& Current(); // throws when there is none
    static Pointers* Find();

    int DragThreshold = 10; // pixels that a press must move to become a drag

    // Asked when no canvas is hit, while it is active and enabled; the latest first.
    void AddScene(IPointerScene& scene);

    // All objects on canvases under a point, the foremost first.
    std::vector<Object*> HitsAt(const glm::vec2& pixels) const;
    // Returns whether a pointer could hit the object, or something below it, as things stand.
    bool CanBeHit(const Object& object) const;
    // The object under the mouse or the first finger.
    const PointerEvent& Main() const { return _main; }

    // Returns the event of that pointer while it is down, else null. It is valid until the pointer is lifted.
    PointerEvent* FindDown(int id);
    // Makes the gesture a drag of `heir`. What was pressed is released and will not be clicked.
    static void HandOver(PointerEvent& event, Object& heir);

    Object* Selected() const { return _selected.Get(); }
    Object* SelectedWithin(const Object& root) const; // Returns null when what is selected lies elsewhere.
    void Select(Object* object); // null: none
    // Selects the object as the keys do: its frame is shown, it is scrolled into sight, and Return presses
    // it.
    void Mark(Object& object);
    // Marks the nearest control in that direction (y points up) below `within`. Returns whether there is one.
    bool MarkTowards(const glm::vec2& direction, const Object& within);
    // Marks the control in sight below `within` that is nearest to a point of the screen.
    void MarkNearest(const glm::vec2& pixels, const Object& within);
    bool IsKeyboardUsed() const { return _isKeyboardUsed; } // last, and not a pointer
    // To be called when something comes into reach, perhaps just where the player presses. The second half of
    // a double click, or of Return pressed twice, is not meant for it and presses nothing.
    static void IgnoreDoubleClick();

    // The fingers on the world. The wheel and the right button count as two: wheel up spreads them, and a
    // drag with the right button moves both.
    const std::vector<Touch>& Fingers() const { return _fingers; }

    void Enabled() override;
    void Disabled() override;

    static const Table kTable;

private:
    struct Pointer {
        PointerEvent Event;
        std::vector<Handle<Object>> Hovered; // the one under it and all above that, innermost first
        bool IsDown = false;
    };

    void Work();
    Pointer& Known(int id);
    void Meet(Pointer& pointer, Object* object);
    void Move(Pointer& pointer, const glm::vec2& position);
    void Press(Pointer& pointer);
    void Drag(Pointer& pointer);
    void Release(Pointer& pointer, bool isCanceled);

    void ShowFrame();
    void HearKeys();
    bool UseKey(const KeyPress& press);
    bool IsSelectedSeen() const;
    bool IsHasty() const;
    std::vector<Control*> ControlsInReach(const Object& within) const;
    void MarkNext(int step);
    bool ScrollByKey(const KeyPress& press);
    void CountFingers();

    std::list<Pointer> _pointers;
    PointerEvent _main;
    std::vector<Handle<IPointerScene>> _scenes;
    Handle<Object> _selected;
    bool _isKeyboardUsed = false;
    double _hastyUntil = 0; // by the clock
    std::vector<Touch> _fingers;
    float _spread = 0; // of the two fingers that the wheel stands for
    float _unspent = 0; // turns of the wheel that they have yet to follow
    Subscription _work;
};

}
