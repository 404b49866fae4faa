/*
 * Drives the overlay with made-up input and checks that its pages are drawn and used, and that
 * input meant for them is kept from the game. A page is a subscriber that builds its controls anew
 * each frame, so its state lives in variables of the test. Input and Screen are global, so each
 * test resets both at its start and Input again at its end.
 */
#include "engine/overlay/Overlay.h"

#include "engine/canvas/Events.h"
#include "engine/draw/Paint.h"
#include "engine/draw/Screen.h"
#include "engine/input/Input.h"
#include "support/Program.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

class ClickCounter : public Component, public IClick {
public:
    void OnPointerClick(PointerEvent&) override { ++Clicks; }

    int Clicks = 0;

    static const Table kTable;
};

const Table ClickCounter::kTable = Describe<ClickCounter, Component>("ClickCounter");

TEST(Overlay, PagesAreDrawnAndUsedWhileItIsShown)
{
    Input::Current() = Input();
    Screen::Current() = Screen();
    test::Program program;
    Overlay overlay(program.Runtime);
    int calls = 0, presses = 0, chosen = 0;
    // Far beyond the end of the list on purpose: the first frames shown must bring it back to the
    // last place that can be scrolled to.
    glm::vec2 scroll(0, 1e6f);
    const Subscription page = overlay.Pages.Subscribe([&] {
        ++calls;
        const overlay::Area area({0, 0}, {400, 300});
        {
            // The braces end the row before the grid, which then lies below it.
            const overlay::Row row;
            overlay::Label("Club");
            overlay::FlexibleSpace();
            if (overlay::Button("Reset", {.Height = 50}, 100))
                ++presses;
        }
        overlay::SelectionGrid(chosen, {"one", "two", "three", "four"}, 2);
        const overlay::Scroll view(scroll, {0, 100});
        for (int i = 0; i < 20; ++i)
            overlay::Label("Entry");
    });
    program.Frames(2);
    EXPECT_EQ(calls, 0);

    overlay.Show(true);
    program.Frames(3);
    EXPECT_EQ(calls, 3);
    EXPECT_FALSE(PaintedEntry::All().back()->Paint().Indices.empty());

    EXPECT_GT(scroll.y, 200); // at the end of the list
    EXPECT_LT(scroll.y, 500);
    scroll.y = 40;
    program.Frames(3);
    EXPECT_EQ(scroll.y, 40);

    // The space has pushed the button to the right end.
    const auto click = [&](const glm::vec2& place) {
        Input::Current().Pointer = place;
        program.Frames(2);
        Input::Current().Held[0] = true;
        program.Frames(2);
        Input::Current().Held[0] = false;
        program.Frames(2);
    };
    click({350, 30});
    EXPECT_EQ(presses, 1);
    // The row is 50 high, so 80 falls on the grid below; the right half of its first line is entry
    // 1.
    click({300, 80});
    EXPECT_EQ(presses, 1);
    EXPECT_EQ(chosen, 1);
    Input::Current() = Input();
}

TEST(Overlay, WhatIsMeantForAPageDoesNotReachTheGame)
{
    Input::Current() = Input();
    Screen::Current() = Screen();
    test::Program program;
    program.Add("Pointers + Pointers");
    program.Add("UI + Canvas + Image + ClickCounter");
    const int& clicks = program.Runtime.Root().GetBelow<ClickCounter>()->Clicks;
    Overlay overlay(program.Runtime);
    std::string written;
    const Subscription page = overlay.Pages.Subscribe([&] {
        const overlay::Area area({0, 0}, {400, 300});
        overlay::TextField(written);
    });
    const auto tap = [&](const glm::vec2& place) { // by a finger, which is nowhere before
        for (const TouchPhase phase : {TouchPhase::Began, TouchPhase::Ended}) {
            Input::Current().Pointer = place;
            Input::Current().Touches = {{.Position = place, .Phase = phase}};
            program.Frames(1);
        }
        Input::Current().Touches.clear();
        program.Frames(1);
    };
    // Offers a letter and F12 for one frame and tells whether the key was left for the game.
    // NextFrame then clears it, so that it does not count in the next check.
    const auto reachesGame = [&](const std::string& text) {
        Input::Current().Typed = text;
        Input::Current().Keys = {{.Key = Key::F12}};
        program.Frames(1);
        const bool isLeft = Input::Current().WentDownKey(Key::F12);
        Input::Current().NextFrame();
        return isLeft;
    };

    tap({50, 20});
    EXPECT_EQ(clicks, 1); // nothing is shown there yet
    EXPECT_TRUE(reachesGame("a"));

    overlay.Show(true);
    program.Frames(1);
    // The same tap as before now lands on the text field, which takes the typing from here on: "b"
    // is written, and F12 is withheld too.
    tap({50, 20});
    EXPECT_EQ(clicks, 1);
    EXPECT_FALSE(reachesGame("b"));
    EXPECT_EQ(written, "b");
    // Outside the area of 400 by 300 the game gets the tap, though the overlay is still shown.
    tap({600, 500});
    EXPECT_EQ(clicks, 2);
    Input::Current() = Input();
}

}
}
