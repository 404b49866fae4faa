/*
 * Tests the tools view: what shows and hides it, how its pages are turned, what the console and
 * the lists draw, and how it shares input with a running game. DebugViewAlone puts a view into a
 * bare program, PageAlone draws the content of one page through an overlay of its own, and the
 * remaining tests run a whole game. What is drawn changes with the frames, so some checks of
 * labels and buttons let a frame pass first.
 */
#include "devtools/view/DebugView.h"

#include "core/measuring/Profiler.h"
#include "devtools/view/Debugging.h"
#include "devtools/view/ListDebugModes.h"
#include "devtools/view/OptionsCollection.h"
#include "engine/input/Controllers.h"
#include "model/core/EncodingUtils.h"
#include "net/BatchManager.h"
#include "net/Changes.h"
#include "support/Developer.h"
#include "support/Visitor.h"

#include <gtest/gtest.h>

namespace devtools {
namespace {

using engine::Key;
using test::Developer;

// The view by itself, without a game and its services.
class DebugViewAlone : public testing::Test {
protected:
    // Writes the button straight into the state of the controllers. The callers check the result
    // at once, so the hover is also the step in which the view hears of it.
    void PushButton(int button)
    {
        engine::Controllers::Current().WentDown = {button};
        hand.Hover({900, 10});
    }
    std::string Page() const { return view.CurrentMode().Name; }

    // The order matters: hand and developer refer to the program, and the view lives in it, so the
    // program is built first and destroyed last.
    test::Program program;
    test::Hand hand{program};
    Developer developer{program, hand};
    DebugView& view = *program.Add("Tools + Pointers + DebugView").Get<DebugView>();
};

TEST_F(DebugViewAlone, IsShownByItsOwnInputsAndNeverByTheKeysOfTheGame)
{
    hand.Press(Key::Back);
    hand.Press(Key::Return);
    EXPECT_FALSE(view.IsShown());
    // The overlay is not even created until something is to be shown.
    EXPECT_FALSE(engine::Overlay::Find());

    hand.Press(Key::F11);
    EXPECT_TRUE(view.IsShown());
    PushButton(kToggleView);
    EXPECT_FALSE(view.IsShown());
    EXPECT_FALSE(engine::Overlay::Find()->IsShown());

    // Four fingers that rest on the screen for some frames also show the view.
    for (int id = 0; id < 4; ++id)
        engine::Input::Current().Touches.push_back({.Id = id, .Position = {900, 300}});
    program.Frames(6);
    EXPECT_TRUE(view.IsShown());

    // A second view gives way to the first, which stays the instance; a frame later it has gone.
    program.Add("Second + DebugView");
    program.Frames(1);
    EXPECT_EQ(DebugView::Instance.Get(), &view);
    EXPECT_EQ(program.Runtime.Root().GetAllBelow<DebugView>().size(), 1U);
}

TEST_F(DebugViewAlone, KeysControllerAndHeaderTurnThePages)
{
    hand.Press(Key::F11);
    program.Frames(1);
    // Three header buttons and one for each page except the index itself.
    EXPECT_EQ(Developer::Buttons().size(), 3 + view.Modes().size() - 1);
    hand.Press(Key::Up);
    hand.Press(Key::Down);
    PushButton(kDown);
    PushButton(kUp);
    hand.Press(Key::Return);
    // Keys and controller move the same selection. The index has place 0 and no button, so
    // Modes()[2] is the second button.
    EXPECT_EQ(Page(), view.Modes()[2]->Name);

    // One page back from place 2 is the console. "<<" goes to the index, from where "<" wraps
    // round to the last page, and the next page after that is the index again, where "Info" can be
    // pressed.
    PushButton(kPreviousPage);
    EXPECT_EQ(Page(), "Console");
    developer.Press("<<");
    developer.Press("<");
    EXPECT_EQ(Page(), view.Modes().back()->Name);
    PushButton(kNextPage);
    developer.Press("Info");
    EXPECT_EQ(Page(), "Info");
}

TEST_F(DebugViewAlone, TheConsoleShowsTheChosenKindsOfTheLastMessages)
{
    for (int i = 0; i < 5001; ++i)
        engine::OnLog()({engine::LogKind::Log, "line " + std::to_string(i), ""});
    engine::OnLog()({engine::LogKind::Warning, "mind ##the <b>step</b>", "at the door"});
    engine::OnLog()({engine::LogKind::Assert, "never shown", ""});
    program.Log.TakeErrors();
    developer.OpenPage("Console");
    // The thousands of plain lines and the warning are hidden until their kinds are switched on.
    EXPECT_EQ(Developer::Labels().size(), 2U);

    developer.Press("Toggle Exceptions");
    developer.Press("Toggle Warnings");
    // The text comes through letter for letter, with its ## and its tags.
    EXPECT_EQ(Developer::Labels().back(), "mind ##the <b>step</b>");
    EXPECT_EQ(overlay::Items().back().Tint, colours::kYellow);
    developer.Press("Toggle StackTrace");
    EXPECT_EQ(Developer::Labels().back(), "at the door");

    developer.Press("Toggle Logs");
    program.Frames(1);
    EXPECT_EQ(Developer::Labels().back(), "at the door");
    // Thousands of lines are switched on by now, but just a few of them are drawn.
    EXPECT_LT(Developer::Labels().size(), 50U);
}

TEST_F(DebugViewAlone, TheConsoleFollowsTheNewestLineUnlessItWasScrolledAway)
{
    // Lets three frames pass after a message, so that the list can grow and then scroll.
    const auto log = [&](int line) {
        engine::OnLog()({engine::LogKind::Log, "line " + std::to_string(line), ""});
        program.Frames(3);
    };
    // A line may be among the items and still lie outside the visible part, so its text alone is
    // not enough.
    const auto isInSight = [](const std::string& text) {
        const auto& items = overlay::Items();
        return std::ranges::any_of(items, [&](auto& item) { return item.Text == text && item.IsInSight; });
    };
    developer.OpenPage("Console");
    developer.Press("Toggle Logs");
    // Fills the list far beyond the height of the page first, as otherwise nothing would have to
    // scroll.
    for (int line = 0; line < 200; ++line)
        engine::OnLog()({engine::LogKind::Log, "line " + std::to_string(line), ""});
    log(200);
    EXPECT_TRUE(isInSight("line 200"));
    log(201);
    EXPECT_TRUE(isInSight("line 201"));

    // After Home the newest line no longer pulls the view down; End takes up the following again.
    hand.Press(Key::Home);
    log(202);
    EXPECT_TRUE(isInSight("line 0"));
    hand.Press(Key::End);
    log(203);
    EXPECT_TRUE(isInSight("line 203"));
    // Leaving the page forgets that it was scrolled away, so it returns at the newest line.
    hand.Press(Key::Home);
    developer.OpenPage("Info");
    developer.OpenPage("Console");
    program.Frames(2);
    EXPECT_TRUE(isInSight("line 203"));
}

TEST(RegisteredPage, TwoPagesCannotHaveOnePlace)
{
    // The console's own page has already taken this place.
    EXPECT_THROW(AddPage(PagePlace::Console, nullptr), engine::Error);
}

TEST_F(DebugViewAlone, FramesAreCountedWhileAnotherPageIsDisplayed)
{
    developer.OpenPage("Loca");
    // 130 frames of 1/64 s are about two seconds, more than the half second that the average
    // covers.
    program.Frames(130, 1. / 64);
    developer.OpenPage("Info");
    EXPECT_TRUE(Developer::Says("64 fps (0.5s average)"));
    developer.OpenPage("Performance");
    EXPECT_TRUE(Developer::Says("FPS:\t65\nAlloc Total:\t"));
    // Displaying the performance page switches the profiler on, and hiding the view switches it
    // off.
    EXPECT_TRUE(core::Profiler::Enabled);
    hand.Press(Key::F11);
    EXPECT_FALSE(core::Profiler::Enabled);
}

// Draws what a test hands it, as the view would draw a page.
class PageAlone : public testing::Test {
protected:
    // Takes the content by value and copies it into the overlay's callback, so the callback
    // outlives this call. The area has to exist while the content is drawn, and a second call
    // replaces the first overlay.
    void Show(std::function<void()> content)
    {
        _overlay.emplace([content] {
            const overlay::Area area({0, 0}, {500, 700});
            content();
        });
        _overlay->Show(true);
        program.Frames(2);
    }

    test::Program program;
    test::Hand hand{program};
    Developer developer{program, hand};

private:
    // Declared after the program and therefore destroyed before it.
    std::optional<SharedOverlay> _overlay;
};

TEST_F(PageAlone, OptionsShowOneGroupAndAFilterNarrowsWhatFollowsIt)
{
    OptionsCollection options;
    // Return is taken even while there is nothing to choose.
    EXPECT_TRUE(options.UseKey({Key::Return}));
    std::string chosen;
    options.AddGroupOption("Fruit", {}, "fruit");
    options.AddOption(
        "Plum", [&] { chosen = "Plum"; }, "fruit");
    options.AddFilter("Only", "fruit");
    options.AddHeader("Pomes", "fruit");
    options.AddOption(
        "Apple", [&] { chosen = "Apple"; }, "fruit");
    options.AddOption(
        "Pear", [&] { chosen = "Pear"; }, "fruit");
    Show([&] { options.PrintContent(); });
    EXPECT_EQ(Developer::Buttons(), std::vector<std::string>{"Fruit"});

    // The first Return opens the group, whose options can then be chosen with the same keys.
    options.UseKey({Key::Return});
    options.UseKey({Key::Up});
    options.UseKey({Key::Return});
    EXPECT_EQ(chosen, "Plum");
    program.Frames(1);
    // The filter works on what was added after it: Plum stays, Pear contains "ea", and Apple and
    // the header do not.
    developer.Write("Only", "ea");
    EXPECT_EQ(Developer::Buttons(), (std::vector<std::string>{"Plum", "Pear"}));
    EXPECT_FALSE(Developer::Says("Pomes"));
}

TEST_F(PageAlone, AListablePageFollowsItsFilterAndItsRefilledList)
{
    struct Names : AbstractListableDebugMode<std::string> {
        std::vector<std::string> Source;

        void UpdateList() override
        {
            // The list must be refilled before the base class works on it.
            _myList = Source;
            AbstractListableDebugMode::UpdateList();
        }
        bool Filter(const std::string& name) const override { return name.find(_filter) != name.npos; }
        std::string GetSelectedName() const override { return *_selected; }
    } page;
    page.Show();
    Show([&] { page.PrintStaticContent(); });
    EXPECT_TRUE(Developer::Buttons().empty());

    page.Source = {"Ada", "Bea", "Bert"};
    page.Show();
    program.Frames(2);
    // Going back from the first name wraps round to the last, Bert at index 2.
    developer.Press("<");
    EXPECT_TRUE(Developer::Says("2) Bert"));
    // Ada and Bea contain a small "a". Bert drops out, and the selection goes to the first name
    // left.
    developer.Write("Filter:", "a");
    EXPECT_EQ(Developer::LabelAfter("Auswahlen:"), "2");
    EXPECT_TRUE(Developer::Says("0) Ada"));
    // Ada does not match "B" but stays selected when the list is refilled; -1 tells that it is not
    // in the filtered list.
    developer.Write("Filter:", "B");
    page.Show();
    program.Frames(1);
    EXPECT_TRUE(Developer::Says("-1) Ada"));
}

TEST(DebugView, ExistsOnlyInADevelopmentRun)
{
    test::Visitor visitor;
    visitor.Hand.Press(Key::F11);
    EXPECT_FALSE(DebugView::Instance);
    EXPECT_FALSE(engine::Overlay::Find());
    EXPECT_FALSE(visitor.Game.Runtime.FindObject("DebugPanel"));
}

TEST(DebugView, TakesOnlyItsOwnKeysFromTheGame)
{
    test::Visitor visitor(test::LocalGame::Run::Development);
    Developer developer(visitor.Game, visitor.Hand);
    visitor.Open("TeamWindow");
    developer.OpenPage("Index");
    visitor.Look("debug_index");
    // Back closes the view and must not reach the window behind it. The wait gives that window the
    // time in which it would have closed.
    visitor.Hand.Press(Key::Back);
    visitor.Wait(0.6);
    EXPECT_FALSE(DebugView::IsShown());
    EXPECT_EQ(visitor.Window(), "TeamWindow");

    developer.OpenPage("Loca");
    developer.Write("Search key:", "main_team");
    developer.Press("Resolve");
    EXPECT_EQ(Developer::LabelAfter("Last resolved:"), "Team");
    // With this page displayed, Tab and the arrows still move the mark in the game.
    visitor.Hand.Press(Key::Tab);
    const engine::Object* const marked = test::Hand::Marked();
    visitor.Hand.Press(Key::Down);
    EXPECT_NE(test::Hand::Marked(), marked);

    developer.OpenPage("Console");
    developer.Press("Toggle Logs");
    // The beginning of the identifier is enough to look for, so a shortened one would be found
    // too.
    EXPECT_FALSE(Developer::Says(core::EncodingUtils::GetUniqueDeviceIdentifier().substr(0, 20)));
}

TEST(Debugging, TheExtendedInfoSharesTheOverlayAndFlashesForEachBatch)
{
    test::Visitor visitor(test::LocalGame::Run::Development);
    // Asking twice must not draw the information twice; one label is expected below.
    Debugging::Instance->SetExtendedInfo(true);
    Debugging::Instance->SetExtendedInfo(true);
    // Showing and hiding the view must leave the information in the overlay they share.
    visitor.Hand.Press(Key::F11);
    visitor.Hand.Press(Key::F11);
    visitor.Wait(1);
    ASSERT_EQ(Developer::Labels().size(), 1U);
    EXPECT_TRUE(Developer::Says("\nUser: " + visitor.Game.Club().User->Id.Value() + "\n20"));
    // The information is visible but does not catch the pointer.
    EXPECT_FALSE(engine::Overlay::Find()->Covers({10, 360}));

    for (int i = 0; i < 2; ++i) {
        visitor.Game.Arrange([](model::Club&) {});
        visitor.Game.Save();
        visitor.Wait(0.8);
    }
    visitor.Look("debug_extended");
    EXPECT_EQ(Developer::Labels().back(), "sending batch\nsending batch\n");
    // The batches are about 0.8 s apart. After this wait the first is some 2.4 s old and gone, the
    // second some 1.6 s old and still there.
    visitor.Wait(0.8);
    EXPECT_EQ(Developer::Labels().back(), "sending batch\n");

    Debugging::Instance->SetExtendedInfo(false);
    Debugging::Instance->LogGarbageOnce = true;
    // Runs 12.5 s of game time, in which the request for one report must not repeat itself.
    visitor.Game.Frames(50, 0.25);
    EXPECT_FALSE(engine::Overlay::Find()->IsShown());
    EXPECT_EQ(std::ranges::count_if(visitor.Game.Log.Entries(),
                  [](const auto& entry) { return entry.Text.starts_with("[GC]Collected "); }),
        1);
}

}
}
