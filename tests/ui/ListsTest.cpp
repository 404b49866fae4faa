/*
 * Loads a scene with many kinds of list and works it with a simulated mouse, finger and keyboard,
 * then reads the rows, offsets and counts that result. The tests cover reuse of rows, paging,
 * amounts, dragging between two lists and tooltips; a few add small objects of their own from text
 * to check layouts and error messages. Input and time both go through the hand, so the waits
 * between steps are part of what is tested: they decide between a click and a hold, or whether a
 * list is still rolling.
 */
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Pointers.h"
#include "feedback/tooltips/ToolTipManager.h"
#include "support/Hand.h"
#include "ui/drag/DragDropManager.h"
#include "ui/lists/SwipeList.h"
#include "ui/widgets/AmountPager.h"

#include <gtest/gtest.h>

namespace ui {
namespace {

using engine::Key;
using engine::Object;

// The scene with every kind of list, and a hand on it.
class EveryList : public testing::Test {
protected:
    // Runs after all members are built, so the scene is loaded already when this second passes.
    EveryList() { Hand.Wait(1); }

    // The result is dereferenced at once, so the name must exist in the scene.
    Object& At(std::string_view name) { return *engine::Handle<Object>(Program.Runtime.FindObject(name)); }
    SwipeListConfig& List(std::string_view name) { return *At(name).GetBelow<SwipeListConfig>(); }
    engine::ScrollView& View(std::string_view name) { return *At(name).GetBelow<engine::ScrollView>(); }
    Object& Row(std::string_view list, size_t place) { return *List(list).Rows<Object>().at(place); }
    // A missing row gives an empty text, so a comparison fails with a message instead of crashing
    // the test.
    static std::string TextOf(const Object* row) { return row ? row->GetBelow<engine::Label>()->Text() : ""; }
    static bool IsDragging() { return DragDropManager::ItemBeingDragged().has_value(); }

    // Hand and Scene are both initialised from this member, so it has to be declared first.
    test::Program Program;
    test::Hand Hand{Program};
    Object& Scene = Program.Runtime.LoadScene(*engine::Prefab::Load("scenes/lists"));
};

TEST_F(EveryList, ShortListUsesPlacedEntriesFirstAndHidesTheSurplus)
{
    Object& object = Program.Add(R"(
Rewards + ListConfig Prefab=Entry
    Title
    First + Label
    Second + Label
    Entry inactive + Label
)");
    ListConfig& list = *object.Get<ListConfig>();
    const auto show = [&](const std::vector<std::string>& items) {
        list.Show<engine::Label>(items, [](auto& row, auto& item) { row.SetText(item); });
        std::string shown;
        for (const engine::Label* const row : list.Rows<engine::Label>())
            shown += row->Text();
        return shown;
    };
    // Five items take the two placed entries, First and Second, and three new copies of Entry.
    EXPECT_EQ(show({"a", "b", "c", "d", "e"}), "abcde");
    EXPECT_EQ(show({"x"}), "x");
    // Title, First, Second, Entry and the three copies make 7. The surplus rows of the first call
    // are kept as hidden children and not destroyed.
    EXPECT_EQ(object.Children().size(), 7u);
    EXPECT_TRUE(object.FindChild("Title")->IsActive());
}

TEST_F(EveryList, KeysWalkAThousandRowsOfWhichFewExist)
{
    // The 21 presses, 11 of Tab and 10 of Down, end on item 21, so either key has to move the mark
    // by one row.
    for (int i = 0; i < 21; ++i)
        Hand.Press(i % 2 ? Key::Down : Key::Tab);
    EXPECT_EQ(TextOf(Hand.Marked()), "Torwarthandschuhe 21");
    Hand.Press(Key::PageDown);
    EXPECT_EQ(TextOf(Hand.Marked()), "Ball 28");
    Hand.Press(Key::End);
    EXPECT_EQ(TextOf(Hand.Marked()), "Boots 1000");
    EXPECT_TRUE(engine::Pointers::Current().CanBeHit(*Hand.Marked()));
    // Counts inactive buttons too: a thousand items have to share a handful of row objects that
    // are filled again while scrolling.
    EXPECT_LT(At("Thousand").GetAllBelow<engine::Button>(engine::Inactive::Include).size(), 16u);

    Hand.Hover(Hand.MiddleOf(At("Thousand")));
    Hand.Wheel(30);
    Hand.Wait(1);
    // Scrolling gives the marked row object to another item. The mark therefore moves to the
    // scroll view rather than stand on an item nobody chose.
    EXPECT_EQ(Hand.Marked(), &View("Thousand").GetObject())
        << "the mark has stayed on a row with another item";
}

TEST_F(EveryList, NewDataBeginsAtTheStartUnlessThePlaceIsKept)
{
    // The rows' content doesn't matter here, so the items are plain zeros and the callback does
    // nothing. The offset is read after a short wait.
    const auto show = [&](size_t count, ListPlace place) {
        List("Thousand")
            .Show<Object>(
                std::vector<int>(count), [](auto&, int) {}, place);
        Hand.Wait(0.1);
        return View("Thousand").Offset();
    };
    View("Thousand").JumpTo(2000);
    EXPECT_EQ(show(500, ListPlace::Keep), 2000);
    // Three rows can't be scrolled as far as 2000, so even a kept place falls back to 0.
    EXPECT_EQ(show(3, ListPlace::Keep), 0);
    EXPECT_EQ(List("Thousand").Rows<Object>().size(), 3u);
    // The list must be long again before the jump, or the offset could not reach 2000 and the last
    // check would prove nothing.
    show(500, ListPlace::Keep);
    View("Thousand").JumpTo(2000);
    EXPECT_EQ(show(500, ListPlace::Start), 0);
}

TEST_F(EveryList, FingerTurnsAPageWithAFlickAndMouseWithItsWholeWay)
{
    struct Case {
        bool IsFinger;
        float Way, LastStep;
        int Page;
    };
    // The first two cases travel nearly the same way, 40 and 44, but only the quicker last step of
    // 12 turns the page for a finger. The mouse turns it with the same 40 because its whole way
    // counts. A pull to the right on the first page stays there, and 600 still turns one page
    // only.
    for (const Case& one : {Case{true, -32, -8, 0}, {true, -32, -12, 1}, {false, -32, -8, 1},
             {false, 32, 8, 0}, {false, -600, -20, 1}}) {
        View("Cards").JumpTo(0);
        engine::Input::Current().IsByFinger = one.IsFinger;
        Hand.Down(Hand.MiddleOf(At("Cards")) + glm::vec2(200, 0));
        Hand.MoveBy({one.Way, 0}, 4);
        Hand.MoveBy({one.LastStep, 0});
        Hand.Up();
        Hand.Wait(0.6);
        // A page is as wide as the view's window, so the list must come to rest exactly on a page
        // border.
        EXPECT_FLOAT_EQ(View("Cards").Offset(), View("Cards").Window() * static_cast<float>(one.Page))
            << one.IsFinger << " " << one.Way << " " << one.LastStep;
    }
}

TEST_F(EveryList, PagerFollowsThePagesThatFit)
{
    Object& pager = *At("Cards").FindChild("Pager");
    EXPECT_EQ(List("Cards").PageCount(), 2);
    EXPECT_FALSE(pager.FindChild("Previous")->IsActive());
    Hand.Click(*pager.FindChild("Next"));
    Hand.Wait(0.6);
    EXPECT_FALSE(pager.FindChild("Next")->IsActive());
    EXPECT_TRUE(engine::Pointers::Current().CanBeHit(Row("Cards", 13)));
    // The child at index 1 leads to page index 0, so the dots don't start at the first child.
    Hand.Click(*pager.FindChild("Dots")->Children().at(1));
    EXPECT_EQ(List("Cards").CurrentPageIndex(), 0);
    // With an amount of 3 no second page is needed, and the whole pager hides.
    At("Stepper").Get<AmountPager>()->SetCurrentAmount(3);
    Hand.Wait(0.1);
    EXPECT_FALSE(pager.IsActive());
}

TEST_F(EveryList, TwoFastTurnsLeaveTheSlotsWhereTheyRest)
{
    // The second click comes without a wait, while the first turn may still be moving the slots.
    for (int i = 0; i < 2; ++i)
        Hand.Click(*At("Steps").FindChild("Pager/Next"));
    Hand.Wait(0.5);
    EXPECT_EQ(engine::Rect::Of(At("Slots")).Position(), glm::vec2(0));
    EXPECT_EQ(TextOf(At("Steps").FindChild("Pager/Page")), "3/3");
    // Page 3 starting with No. 5 means two to a page: 1 and 2, 3 and 4, then 5 alone. That is why
    // a single button may remain; a second one would be left over from a turn.
    EXPECT_EQ(TextOf(&At("Slots")), "No. 5");
    EXPECT_EQ(At("Slots").GetAllBelow<engine::Button>().size(), 1u);
}

TEST_F(EveryList, AmountStepsOnceForAClickAndRunsToItsLimitWhileHeld)
{
    AmountPager& pager = *At("Stepper").Get<AmountPager>();
    pager.Init(1, 12, 1);
    Hand.Down(Hand.MiddleOf(At("More")));
    // Short enough to count as one step, from 1 to 2. The hold of two seconds below repeats the
    // step until the limit of 12 stops it.
    Hand.Wait(0.2);
    Hand.Up();
    EXPECT_EQ(pager.CurrentAmount(), 2);
    Hand.Down(Hand.MiddleOf(At("More")));
    Hand.Wait(2);
    Hand.Up();
    EXPECT_EQ(pager.CurrentAmount(), 12);
    // The amount is 7 when "7x" arrives, so the expected 1 shows that unreadable text resets to
    // the lower limit and isn't ignored. A number too long for an integer ends at the upper limit,
    // a negative one at the lower.
    for (const auto& [typed, amount] :
        {std::pair{"7", 7}, {"7x", 1}, {"99999999999999999999999", 12}, {"-4", 1}}) {
        pager.SetByInput(typed);
        EXPECT_EQ(pager.CurrentAmount(), amount) << typed;
    }
}

TEST_F(EveryList, CardIsLiftedUpwardsAndDroppedOnTheOtherList)
{
    Hand.Down(Hand.MiddleOf(Row("Lower", 1)));
    // More upwards than sideways, which makes this a drag and not a swipe of the list. Negative y
    // is up.
    Hand.MoveBy({25, -45}, 3);
    ASSERT_TRUE(IsDragging());
    // While a card is held, only the list that could take it shows the sign, not the one it came
    // from.
    EXPECT_TRUE(At("Upper").FindChild("Wanted")->IsActive());
    EXPECT_FALSE(At("Lower").FindChild("Wanted")->IsActive());
    Hand.MoveBy({0, -110}, 3);
    EXPECT_TRUE(At("Upper").FindChild("Above")->IsActive());
    Hand.Up();
    // The card from index 1 of the lower list is appended behind the three cards already in the
    // upper one.
    EXPECT_EQ(TextOf(&Row("Upper", 3)), "No. 2");
    EXPECT_EQ(List("Lower").Count(), 19);
    EXPECT_FALSE(IsDragging() || View("Lower").IsLocked || At("Upper").FindChild("Above")->IsActive());
}

TEST_F(EveryList, SwipeNeverDragsNorClicksACardAndADragNeverClicksIt)
{
    Hand.Down(Hand.MiddleOf(Row("Lower", 5)));
    // The sideways start settles the gesture as a swipe, so the upward move that follows may not
    // turn it into a drag.
    Hand.MoveBy({-200, 0}, 10);
    Hand.MoveBy({0, -60}, 3);
    EXPECT_FALSE(IsDragging());
    EXPECT_GT(View("Lower").Offset(), 150);
    Hand.MoveBy({0, 60}, 3);
    Hand.Up();

    Hand.Down(Hand.MiddleOf(Row("Upper", 0)));
    Hand.MoveBy({0, -30}, 3);
    EXPECT_TRUE(IsDragging());
    Hand.Up();
    Hand.Wait(0.3);
    // A click would have taken a card out of this list and left two, so the drag's release did not
    // count as one.
    EXPECT_EQ(List("Upper").Count(), 3);
    EXPECT_TRUE(At("Cursors").Children().empty());
}

TEST_F(EveryList, FingerThatStopsARollingListClicksNothing)
{
    Hand.UseFinger();
    const glm::vec2 place = Hand.MiddleOf(Row("Lower", 4));
    Hand.Down(place);
    Hand.MoveBy({-200, 0}, 4);
    Hand.Up();
    // Asks for the row's place at each tap, because the list has moved in between.
    const auto tap = [&] {
        Hand.Down(Hand.MiddleOf(Row("Lower", 4)));
        Hand.Up();
    };
    // The list is still rolling, so this tap only catches it: the offset stays and all 20 cards
    // remain. The same tap on the resting list then takes one away.
    tap();
    const float caught = View("Lower").Offset();
    Hand.Wait(0.5);
    EXPECT_EQ(View("Lower").Offset(), caught);
    EXPECT_EQ(List("Lower").Count(), 20);
    tap();
    EXPECT_EQ(List("Lower").Count(), 19);
}

TEST_F(EveryList, DragThatBeganByHoldingEndsOnReleaseAlsoWhenItsSourceHasGone)
{
    Object& card =
        engine::Instantiate(*engine::Prefab::Parse("Card < scenes/lists/Card + DragObject"), At("UI"));
    // Declared before the subscription that counts into it, so it is destroyed after it.
    int ends = 0;
    const engine::Subscription token =
        core::EnsuredService<core::IMessageBus>()->Subscribe<EndDragMessage>([&](auto&) { ++ends; });
    Hand.Wait(0.1);
    Hand.Click(card);
    // The card was released at once, so the time that passes now must not start a drag. Only a
    // press held for as long does.
    Hand.Wait(0.4);
    EXPECT_FALSE(IsDragging());
    Hand.Down(Hand.MiddleOf(card));
    Hand.Wait(0.4);
    EXPECT_TRUE(IsDragging() && View("Lower").IsLocked);
    // The source disappears in mid-drag; the release must still end the drag, unlock the list and
    // send the end message exactly once.
    card.SetActive(false);
    Hand.Up(engine::TouchPhase::Canceled);
    EXPECT_FALSE(IsDragging() || View("Lower").IsLocked);
    EXPECT_EQ(ends, 1);
    EXPECT_EQ(List("Upper").Count(), 3) << "a finger that the system took away has dropped the card";
}

TEST_F(EveryList, TooltipStaysOnTheScreenAndClearOfItsSubject)
{
    const auto& manager = feedback::ToolTipManager::Instance();
    for (Object* const subject : {&Row("Thousand", 0), &Row("Thousand", 7), &Row("Lower", 7)}) {
        Hand.Hover(Hand.MiddleOf(*subject));
        Hand.Wait(0.3);
        EXPECT_FALSE(manager.Current());
        Hand.Wait(0.3);
        // Screen y grows downwards, so the corner {0, 1} is the upper left one and {1, 0} the
        // lower right one, which gives a positive size.
        const auto boxOf = [](Object& object) {
            const glm::vec2 start = engine::Rect::Of(object).ToScreen({0, 1});
            return engine::Box::At(start, engine::Rect::Of(object).ToScreen({1, 0}) - start);
        };
        const engine::Box plate = boxOf(manager.Current()->GetObject());
        // Within() cuts one box to another: a plate unchanged by the cut lies wholly on the
        // screen, and an empty cut with the subject means they don't overlap.
        EXPECT_EQ(plate.Within({0, 0, 1280, 720}), plate);
        EXPECT_TRUE(plate.Within(boxOf(*subject)).IsEmpty());
    }
    Hand.Hover({1, 1});
    EXPECT_FALSE(manager.Current());
}

TEST_F(EveryList, TooltipThatDoesNotHideOnExitGoesAFrameLater)
{
    const auto& manager = feedback::ToolTipManager::Instance();
    Hand.Hover(Hand.MiddleOf(Row("Thousand", 0)));
    Hand.Wait(0.6);
    Hand.Hover({1, 1});
    // Unlike the card's tooltip in the test above, which is gone at once, this row's tooltip
    // outlives the exit by one frame.
    EXPECT_TRUE(manager.Current());
    Program.Frames(1);
    EXPECT_FALSE(manager.Current());
}

TEST_F(EveryList, TooltipHidesItselfAndNoOther)
{
    auto& manager = feedback::ToolTipManager::Instance();
    const auto show = [&](const char* text) {
        manager.ShowToolTip(feedback::ToolTipConfig("", text, nullptr), {640, 360});
        return manager.Current();
    };
    const auto first = show("first"), second = show("second");
    // The second tooltip has already replaced the first, so a late call on the first must leave
    // the current one alone.
    first->HideToolTip();
    EXPECT_EQ(manager.Current(), second);
    second->HideToolTip();
    EXPECT_FALSE(manager.Current());
}

TEST_F(EveryList, LongPressExplainsAndIsNoClick)
{
    Hand.UseFinger();
    Hand.Down(Hand.MiddleOf(Row("Upper", 0)));
    Hand.Wait(0.6);
    EXPECT_EQ(TextOf(&feedback::ToolTipManager::Instance().Current()->GetObject()), "No. 21");
    Hand.Up();
    EXPECT_EQ(List("Upper").Count(), 3);
    // A short tap on the same card does click, which leaves two, and no tooltip follows because
    // the finger is no longer down.
    Hand.Click(Row("Upper", 0));
    Hand.Wait(0.6);
    EXPECT_EQ(List("Upper").Count(), 2);
    EXPECT_FALSE(feedback::ToolTipManager::Instance().Current());
}

TEST_F(EveryList, MenusStandOnTheirRingAndInTheirBow)
{
    const auto places = [&](const std::string& layout, int children) {
        // The indentation builds the tree: Menu lies two spaces below UI and its buttons four.
        // Each call adds a new canvas, so the layouts don't mix.
        std::string text = "UI + Canvas\n  Menu + Rect Width=100 Height=100 + " + layout + "\n";
        for (int i = 0; i < children; ++i)
            text += "    Button + Rect Width=60 Height=40\n";
        Object& menu = *Program.Add(text).FindChild("Menu");
        Hand.Wait(0.5);
        std::string all;
        for (const auto& child : menu.Children()) {
            const glm::vec3 place = child->Transform().LocalPosition();
            // Rounding to whole numbers keeps small errors of the sine and cosine out of the
            // compared text.
            all += std::to_string(std::lround(place.x)) + " " + std::to_string(std::lround(place.y)) + "; ";
        }
        return all;
    };
    // Half the width of 100 gives the radius 50. Four children divide 360 degrees into three steps
    // of 120, so the last one lands on the first. With Fill=180 three children stand 90 degrees
    // apart, and a single child simply stands at the start offset.
    EXPECT_EQ(places("RingLayoutGroup", 4), "50 0; -25 43; -25 -43; 50 0; ");
    EXPECT_EQ(places("RingLayoutGroup Fill=180 Direction=Clockwise", 3), "50 0; 0 -50; -50 0; ");
    EXPECT_EQ(places("RingLayoutGroup StartOffset=90", 1), "0 50; ");
    // Neighbours are 80 apart, the width of 60 and a gap of 20. The inner buttons lie 60 lower
    // than the outer two.
    EXPECT_EQ(places("ContextMenuLayoutGroup", 3), "-80 30; 0 -30; 80 30; ");
    EXPECT_EQ(places("ContextMenuLayoutGroup Align=BottomLeft", 4), "0 0; 80 -60; 160 -60; 240 0; ");
}

TEST_F(EveryList, ARingInAColumnTakesTheHeightOfItsChildren)
{
    const Object& screen = Program.Add(R"(UI + Canvas
    Menus + Rect Width=100 Height=300 + Column
        Ring + RingLayoutGroup
            Upper + Rect Width=60 Height=40
            Lower + Rect Width=60 Height=30)");
    Hand.Wait(0.5);
    // The ring has no height of its own, so the column gets the sum of its children, 40 + 30.
    EXPECT_EQ(engine::Rect::Of(*screen.FindChild("Menus/Ring")).Size().y, 70);
}

TEST_F(EveryList, ForgottenFieldIsNamedWithItsObjectAndComponent)
{
    Program.Add("Shop\n  Goods + SwipeListConfig");
    const std::vector<std::string> errors = Program.Log.TakeErrors();
    ASSERT_EQ(errors.size(), 1u);
    EXPECT_NE(
        errors[0].find("Shop/Goods: the field 'Rows' of SwipeListConfig was not set"), std::string::npos)
        << errors[0];
}

}
}
