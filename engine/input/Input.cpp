/*
 * Holds the one Input and the one WindowNotices of the program, made at first use, and clears one
 * frame's events from the Input.
 */
#include "engine/input/Input.h"

#include "engine/input/Controllers.h"

#include <algorithm>

namespace engine {

Input& Input::Current()
{
    static Input input;
    return input;
}

bool Input::WentDownKey(Key key) const
{
    return std::any_of(Keys.begin(), Keys.end(),
        [key](const KeyPress& press) { return press.Key == key && !press.Repeated; });
}

void Input::NextFrame()
{
    // Ended touches must go before the loop below makes every phase Stationary. Held, Pointer and
    // IsByFinger are left as they stand.
    std::erase_if(Touches, [](const Touch& touch) {
        return touch.Phase == TouchPhase::Ended || touch.Phase == TouchPhase::Canceled;
    });
    for (Touch& touch : Touches) {
        touch.Phase = TouchPhase::Stationary;
        touch.Delta = {0, 0};
    }
    Wheel = {0, 0};
    WentDown = {};
    WentUp = {};
    Keys.clear();
    Typed.clear();
    Controllers::Current().WentDown.clear();
}

WindowNotices& WindowNotices::Current()
{
    static WindowNotices notices;
    return notices;
}

}
