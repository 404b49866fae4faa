#include "engine/overlay/Overlay.h"

#include "engine/draw/Paint.h"
#include "engine/draw/Screen.h"
#include "engine/input/Input.h"
#include "support/Program.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

TEST(Overlay, PagesAreDrawnAndUsedWhileItIsShown)
{
    Input::Current() = Input();
    Screen::Current() = Screen();
    test::Program program;
    Overlay overlay(program.Runtime);
    int calls = 0, presses = 0, chosen = 0;
    glm::vec2 scroll(0, 1e6f);
    const Subscription page = overlay.Pages.Subscribe([&] {
        ++calls;
        const overlay::Area area({0, 0}, {400, 300});
        {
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
    EXPECT_TRUE(overlay.TakesPointer());
    click({300, 80});
    EXPECT_EQ(presses, 1);
    EXPECT_EQ(chosen, 1);
    click({1000, 600});
    EXPECT_FALSE(overlay.TakesPointer());
    Input::Current() = Input();
}

}
}
