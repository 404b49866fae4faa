#pragma once

#include "engine/input/Input.h"
#include "engine/scene/Object.h"
#include "support/Program.h"

#include <string>

namespace test {

// Plays the mouse, a finger and the keys for a program whose scene has `Pointers`. Each step takes a frame.
// Places are pixels of the screen.
class Hand {
public:
    explicit Hand(Program& program);
    ~Hand();

    static glm::vec2 MiddleOf(engine::Object& object);

    void UseFinger() { engine::Input::Current().IsByFinger = true; }
    void Hover(const glm::vec2& place);
    void Down(const glm::vec2& place) { Touch(engine::TouchPhase::Began, place); }
    void MoveBy(const glm::vec2& way, int steps = 1);
    void Up(engine::TouchPhase phase = engine::TouchPhase::Ended);
    void Click(engine::Object& object);
    void DoubleClick(const glm::vec2& place);
    void Wheel(float turns); // Positive turns go up.

    void Press(engine::Key key);
    void TabTo(const engine::Object& object); // Fails the test when Tab never comes there.
    static engine::Object* Marked();

    void Wait(double seconds);

private:
    void Touch(engine::TouchPhase phase, const glm::vec2& place);
    void Frame();

    Program& _program;
};

}
