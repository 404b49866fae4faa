#pragma once

#include "engine/canvas/Events.h"
#include "engine/scene/Component.h"

#include <list>
#include <vector>

namespace engine {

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
    // The object under the mouse or the first finger.
    const PointerEvent& Main() const { return _main; }

    Object* Selected() const { return _selected.Get(); }
    void Select(Object* object); // null: none
    bool IsKeyboardUsed() const { return _isKeyboardUsed; } // last, and not a pointer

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

    void HearKeys();
    bool IsSelectedSeen() const;
    void SelectNext(int step);
    void CountFingers();

    std::list<Pointer> _pointers;
    PointerEvent _main;
    std::vector<Handle<IPointerScene>> _scenes;
    Handle<Object> _selected;
    bool _isKeyboardUsed = false;
    std::vector<Touch> _fingers;
    float _spread = 0; // of the two fingers that the wheel stands for
    float _unspent = 0; // turns of the wheel that they have yet to follow
    Subscription _work;
};

}
