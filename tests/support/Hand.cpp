#include "support/Hand.h"

#include "engine/canvas/Pointers.h"
#include "engine/canvas/Rect.h"

#include <gtest/gtest.h>

namespace test {

using engine::Input;

Hand::Hand(Program& program)
    : _program(program)
{
    Input::Current() = Input();
}

Hand::~Hand() { Input::Current() = Input(); }

glm::vec2 Hand::MiddleOf(engine::Object& object) { return engine::Rect::Of(object).ToScreen(); }

void Hand::Frame()
{
    _program.Frames(1);
    Input::Current().NextFrame();
}

void Hand::Touch(engine::TouchPhase phase, const glm::vec2& place)
{
    Input::Current().Touches = {{0, place, place - Input::Current().Pointer, phase}};
    Hover(place);
}

void Hand::Hover(const glm::vec2& place)
{
    Input::Current().Pointer = place;
    Frame();
}

void Hand::MoveBy(const glm::vec2& way, int steps)
{
    for (int i = 0; i < steps; ++i)
        Touch(engine::TouchPhase::Moved, Input::Current().Pointer + way / static_cast<float>(steps));
}

void Hand::Up(engine::TouchPhase phase) { Touch(phase, glm::vec2(Input::Current().Pointer)); }

void Hand::Click(engine::Object& object)
{
    Down(MiddleOf(object));
    Up();
}

void Hand::DoubleClick(const glm::vec2& place)
{
    for (const double pause : {0.2, 0.0}) {
        Down(place);
        Up();
        Wait(pause);
    }
}

void Hand::Wheel(float turns)
{
    Input::Current().Wheel.y = turns;
    Frame();
}

void Hand::Press(engine::Key key)
{
    Input::Current().Keys.push_back({key});
    Frame();
}

engine::Object* Hand::Marked()
{
    const engine::Pointers& pointers = engine::Pointers::Current();
    return pointers.IsKeyboardUsed() ? pointers.Selected() : nullptr;
}

void Hand::TabTo(const engine::Object& object)
{
    for (int i = 0; i < 100 && Marked() != &object; ++i)
        Press(engine::Key::Tab);
    EXPECT_EQ(Marked(), &object) << "Tab never comes to " << object.Path();
}

void Hand::Wait(double seconds) { _program.Frames(static_cast<int>(seconds / 0.05 + 0.5), 0.05); }

}
