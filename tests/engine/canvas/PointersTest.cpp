/*
 * Plays fingers, keys and typed text into the shared Input and checks what objects and controls
 * make of them. The fixture's helpers each advance the input, put in one event and run a frame,
 * which is when Pointers and the controls react. Listener components write what they hear into one
 * string, and Story hands it out and empties it, so a test compares the events since its last
 * call. The order within that string is part of what is tested. Positions count pixels from the
 * upper left corner, unlike the world.
 */
#include "engine/canvas/Pointers.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/DropDown.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/ScrollView.h"
#include "engine/canvas/TextInput.h"
#include "engine/canvas/Toggle.h"
#include "engine/draw/Screen.h"
#include "support/Program.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

// Shared by all listeners and not reset by the fixture: a test has to empty it, or its events
// would turn up in the next one that reads it.
std::string story;

// Tells what it hears; may hand a drag that begins on it to another object.
class Listener : public Component, public IPress, public IClick, public IHover, public IDrag, public IDrop {
public:
    void OnPointerDown(PointerEvent&) override { Tell("down"); }
    void OnPointerUp(PointerEvent&) override { Tell("up"); }
    void OnPointerClick(PointerEvent&) override { Tell("click"); }
    void OnPointerEnter(PointerEvent&) override { Tell("enter"); }
    void OnPointerExit(PointerEvent&) override { Tell("exit"); }
    // Handing over means changing both fields of the event: later drags, the release and the end
    // then go to the heir, while this object has heard the beginning.
    void OnBeginDrag(PointerEvent& event) override
    {
        Tell("begin");
        if (Heir)
            event.Pressed = event.Dragged = Heir;
    }
    void OnDrag(PointerEvent&) override { Tell("drag"); }
    void OnEndDrag(PointerEvent&) override { Tell("end"); }
    void OnDrop(PointerEvent&) override { Tell("drop"); }

    Handle<Object> Heir;

    static const Table kTable;

private:
    void Tell(const char* what) { story += GetObject().Name + " " + what + "; "; }
};

// The name given here is what the prefab texts use in "+ Listener".
const Table Listener::kTable = Describe<Listener, Component>("Listener", {{"Heir", &Listener::Heir}});

// A hand on the screen: pixels on 1280 x 720.
class PointersTest : public testing::Test {
protected:
    PointersTest()
    {
        // Input is shared by the whole process, so each test starts from an empty one and leaves
        // an empty one behind.
        Input::Current() = Input();
        program.Add("Pointers + Pointers");
    }
    ~PointersTest() override { Input::Current() = Input(); }

    void Touch(TouchPhase phase, const glm::vec2& place, int id = 0)
    {
        // One event of one finger, and one frame. NextFrame comes first to close the input of the
        // frame before. A known id is moved and an unknown one added, so several fingers can be
        // down at once.
        Input& input = Input::Current();
        input.NextFrame();
        const auto known =
            std::ranges::find_if(input.Touches, [id](const engine::Touch& touch) { return touch.Id == id; });
        engine::Touch& touch = known == input.Touches.end() ? input.Touches.emplace_back() : *known;
        // Delta is worked out from the old position before the whole touch is overwritten. The
        // type is written engine::Touch because this method hides its name.
        touch = {id, place, place - touch.Position, phase};
        input.Pointer = place;
        program.Frames(1);
    }

    void Click(const glm::vec2& place)
    {
        Touch(TouchPhase::Began, place);
        Touch(TouchPhase::Ended, place);
        // A frame without a new event, so that the next action starts apart from this click.
        Rest();
    }

    void Rest(int frames = 1)
    {
        Input::Current().NextFrame();
        program.Frames(frames);
    }

    void Press(Key key, bool shift = false, bool control = false)
    {
        // NextFrame is called before the key is added and not after the frame, so a test can still
        // look into Keys to see whether some control has taken the key.
        Input::Current().NextFrame();
        Input::Current().Keys.push_back({key, shift, control});
        program.Frames(1);
    }

    void Type(const std::string& text)
    {
        Input::Current().NextFrame();
        Input::Current().Typed = text;
        program.Frames(1);
    }

    // Leaves the string empty, so calling it without using the result drops the events heard so
    // far.
    std::string Story() { return std::exchange(story, {}); }

    test::Program program;
};

// A covers 0 to 100 and B 1180 to 1280 from the left, both at the top. Inner lies over A and has
// no listener, so its hits have to be passed up to A.
constexpr const char* kTwoBoxes = R"(
UI + Canvas
    A + Rect Anchors="top left" Width=100 Height=100 + Image
        + Listener
        Inner + Image
    B + Rect Anchors="top right" Width=100 Height=100 + Image
        + Listener
)";

}

TEST_F(PointersTest, EventsComeInOrder)
{
    program.Add(kTwoBoxes);
    Touch(TouchPhase::Began, {50, 50});
    EXPECT_EQ(Story(), "A enter; A down; "); // what lies inside does not listen
    // Two pixels are too few for a drag: there is no begin, just a click.
    Touch(TouchPhase::Ended, {52, 50});
    EXPECT_EQ(Story(), "A up; A click; ");

    Touch(TouchPhase::Began, {50, 50});
    Touch(TouchPhase::Moved, {80, 50});
    Story();
    Touch(TouchPhase::Ended, {80, 50});
    // A drag of 30 pixels that stays on A is still a click, and A also receives its own drop.
    EXPECT_EQ(Story(), "A up; A click; A drop; A end; ");

    Touch(TouchPhase::Began, {50, 50});
    Story();
    // One leap from A to B: hovering changes first, then the drag begins on A, where the finger
    // went down.
    Touch(TouchPhase::Moved, {1250, 50});
    EXPECT_EQ(Story(), "A exit; B enter; A begin; A drag; ");
    Touch(TouchPhase::Ended, {1250, 50});
    // Released over another object, so no click; B gets the drop, A the up and the end.
    EXPECT_EQ(Story(), "A up; B drop; A end; ");

    Touch(TouchPhase::Began, {1250, 50});
    Touch(TouchPhase::Moved, {1200, 50});
    Story();
    Touch(TouchPhase::Canceled, {1200, 50});
    // A cancelled touch ends the drag without a click or a drop, though it is still over B.
    EXPECT_EQ(Story(), "B up; B end; ");
}

TEST_F(PointersTest, GestureIsHandedOver)
{
    Object& canvas = program.Add(kTwoBoxes);
    canvas.FindChild("A")->Get<Listener>()->Heir = canvas.FindChild("B");
    Touch(TouchPhase::Began, {50, 50});
    Story();
    Touch(TouchPhase::Moved, {80, 50});
    // The change takes effect at once: A hears the beginning, and the drag of the same frame
    // already goes to B.
    EXPECT_EQ(Story(), "A begin; B drag; ");
    // Destroying the first object must not end the gesture, which belongs to B by now.
    canvas.FindChild("A")->Destroy();
    Touch(TouchPhase::Ended, {600, 600});
    EXPECT_EQ(Story(), "A exit; B drag; B up; B end; ");
}

// Canvases on the screen come before those in the world.
TEST_F(PointersTest, WorldLiesBehindTheScreen)
{
    // At 90 degrees and a distance of 10, half the height of the view is 10 units, or 360 pixels:
    // 36 a unit. The sign reaches 2 units from its middle, so 1.9 hits and 2.1 misses.
    program.Add("Eye + Camera FieldOfView=90");
    Object& sign =
        program.Add("Sign at=\"0 0 10\" + Canvas Space=World + Rect Width=4 Height=2 + Image + Listener");
    program.Frames(1);
    Click({640 + 36 * 1.9f, 360}); // 36 pixels a unit at that distance
    EXPECT_EQ(Story(), "Sign enter; Sign down; Sign up; Sign click; ");
    Click({640 + 36 * 2.1f, 360});
    EXPECT_EQ(Story(), "Sign exit; ");
    program.Add("UI + Canvas + Image + Listener");
    program.Frames(1);
    Click({640, 360});
    EXPECT_EQ(Story(), "UI enter; UI down; UI up; UI click; ");
    // Hits are listed from front to back; the sign is still hit, but last.
    EXPECT_EQ(Pointers::Current().HitsAt({640, 360}).back(), &sign);
}

TEST_F(PointersTest, ControlsAnswer)
{
    Object& canvas = program.Add(R"(
UI + Canvas + Listener
    Button < styles/Button + Rect Anchors="top left" Width=200 + Button OnClick=../B:Toggle.SetOn(true)
    A < styles/Tab + Rect Anchors="top left" Width=100 Margin="0 100" + Toggle IsOn=true Group=/
    B < styles/Tab + Rect Anchors="top left" Width=100 Margin="100 100" + Toggle Group=/
    Slider < styles/Slider + Rect Anchors="top left" Width=232 Margin="0 200" + Slider Most=10 IsWhole=true
    Choice < styles/DropDown + Rect Anchors="top left" Width=200 Margin="0 300" + DropDown Options=[x, y, z]
    + ToggleGroup
)");
    program.Frames(1);
    Toggle& a = *canvas.FindChild("A")->Get<Toggle>();
    Toggle& b = *canvas.FindChild("B")->Get<Toggle>();
    // The button is not in the group itself: its OnClick switches B on, and the group then has to
    // switch A off.
    Click({100, 28});
    EXPECT_TRUE(b.IsOn() && !a.IsOn());
    Click({50, 128});
    EXPECT_TRUE(a.IsOn() && !b.IsOn());
    Click({50, 128}); // one of them stays on
    EXPECT_TRUE(a.IsOn());
    b.SetInteractable(false);
    Click({150, 128});
    EXPECT_FALSE(b.IsOn());

    Slider& slider = *canvas.FindChild("Slider")->Get<Slider>();
    // 116 is the middle of the 232 wide slider, so half of Most: 5. Dragging 41 pixels further is
    // about two steps and gives 7, even with the finger far below the slider. The Left key then
    // goes back one whole step.
    Click({16 + 100, 228});
    EXPECT_EQ(slider.Value(), 5);
    Touch(TouchPhase::Began, {116, 228});
    Touch(TouchPhase::Moved, {116 + 41, 500});
    Touch(TouchPhase::Ended, {116 + 41, 500});
    EXPECT_EQ(slider.Value(), 7);
    Press(Key::Left);
    EXPECT_EQ(slider.Value(), 6);

    DropDown& choice = *canvas.FindChild("Choice")->Get<DropDown>();
    Click({100, 328});
    // One more frame, so that the opened list has its place before a row is clicked.
    Rest();
    ASSERT_TRUE(choice.IsOpen());
    Click({100, 300 + 56 + 6 + 6 + 48 + 24}); // the second row, over whatever lies there
    EXPECT_EQ(choice.Value(), 1);
    EXPECT_FALSE(choice.IsOpen());
    Click({100, 328});
    // The open list uses up Back and removes it from Keys. With the list closed, the second press
    // stays there for others.
    Press(Key::Back);
    EXPECT_FALSE(choice.IsOpen());
    EXPECT_TRUE(Input::Current().Keys.empty()); // the game does not hear that key
    Press(Key::Back);
    EXPECT_FALSE(Input::Current().Keys.empty());
    Click({100, 328});
    Click({1000, 600});
    Rest();
    EXPECT_FALSE(choice.IsOpen());

    // Eight rows of 48 need 384, but below the control, which ends at 356, just 364 are left. The
    // list has to shift up, so its last row is clicked near the bottom edge of the screen.
    choice.SetOptions({"a", "b", "c", "d", "e", "f", "g", "h"}); // too many for the room below
    Click({100, 328});
    Rest();
    Click({100, 720 - 12 - 6 - 24});
    EXPECT_EQ(choice.Value(), 7);
}

TEST_F(PointersTest, StatesHaveTheirPictures)
{
    Object& canvas = program.Add(R"(
UI + Canvas
    A + Rect Anchors="top left" Width=100 Height=100 + Image Sprite=icon_ball
        + Button Pressed=icon_cup Disabled=icon_boots
)");
    program.Frames(1);
    const Image& image = *canvas.GetBelow<Image>();
    const Ref<Sprite> usual = image.Sprite();
    EXPECT_EQ(usual, Sprite::Load("icon_ball"));
    Touch(TouchPhase::Began, {50, 50});
    EXPECT_EQ(image.Sprite(), Sprite::Load("icon_cup"));
    // The picture must change at once, without a frame and although the finger is still down:
    // disabled goes before pressed.
    canvas.GetBelow<Button>()->SetInteractable(false);
    EXPECT_EQ(image.Sprite(), Sprite::Load("icon_boots"));
    Touch(TouchPhase::Ended, {50, 50});
    canvas.GetBelow<Button>()->SetInteractable(true);
    EXPECT_EQ(image.Sprite(), usual);
}

TEST_F(PointersTest, LongListHasFewRows)
{
    Object& canvas = program.Add(R"(
UI + Canvas
    List < styles/List + Rect Width=400 Height=400
        Window
            Content
                Row + Button
                    Text + Label
)");
    RowList& list = *canvas.GetBelow<RowList>();
    ScrollView& view = *canvas.GetBelow<ScrollView>();
    program.Frames(1);
    // Inactive labels are included, so the text can be set even in a row that is not active at
    // that moment.
    list.Show(500, [](Object& row, int index) {
        row.GetBelow<Label>(Inactive::Include)->SetText("Row " + std::to_string(index));
    });
    program.Frames(2);
    const auto topRow = [&] {
        // The list is 400 high around the middle of the screen, so its top is at 360 - 200, and 30
        // further down lies in the first row.
        const auto hits = Pointers::Current().HitsAt({500, 360 - 200 + 30});
        return hits.empty() ? "" : hits.front()->GetBelow<Label>()->Text();
    };
    // A window of 400 shows about five rows of 84; the few there are must be reused for all 500.
    EXPECT_LT(canvas.GetAllBelow<Button>().size(), 10u);
    EXPECT_EQ(topRow(), "Row 0");
    EXPECT_FLOAT_EQ(view.Portion(), 1);

    // A drag that begins on a row moves the list and does not press the row.
    Touch(TouchPhase::Began, {500, 400});
    Touch(TouchPhase::Moved, {500, 400 - 84});
    // Moves to the same place again, so the finger rests there with no delta. The way of 84 is one
    // row.
    Touch(TouchPhase::Moved, {500, 400 - 84});
    EXPECT_EQ(topRow(), "Row 1");
    Touch(TouchPhase::Ended, {500, 400 - 84});
    // Lets the list come to rest, so that no leftover motion disturbs the jumps that follow.
    Rest(60);

    list.ScrollTo(300);
    program.Frames(1);
    EXPECT_EQ(topRow(), "Row 300");
    view.SetPortion(0);
    program.Frames(1);
    // 500 rows of 84, less the 12 of the gap that does not follow the last one, less the 400 of
    // the window. A portion of 0 is the end, 1 the beginning.
    EXPECT_FLOAT_EQ(view.Offset(), 500 * 84 - 12 - 400);
    EXPECT_LT(canvas.GetAllBelow<Button>().size(), 10u);
}

TEST_F(PointersTest, ListFollowsOneFinger)
{
    Object& canvas = program.Add(R"(
UI + Canvas
    View < styles/ScrollView + Rect Anchors=left Width=400
        Window
            Content
                Long + Rect Height=5000
                    Card + Rect Anchors=top Height=100 + Image + Listener
)");
    program.Frames(1);
    ScrollView& view = *canvas.GetBelow<ScrollView>();
    Touch(TouchPhase::Began, {100, 600});
    Touch(TouchPhase::Moved, {100, 500});
    EXPECT_NEAR(view.Offset(), 100, 0.1f);
    Touch(TouchPhase::Began, {200, 300}, 1);
    Touch(TouchPhase::Moved, {200, 280}, 1); // the second one has it now
    EXPECT_NEAR(view.Offset(), 120, 0.1f);
    // The first finger is still down and moves by 300, but the list must not follow two at once:
    // it stays at 100 + 20 = 120.
    Touch(TouchPhase::Moved, {100, 200}, 0);
    EXPECT_NEAR(view.Offset(), 120, 0.1f);
    Touch(TouchPhase::Ended, {100, 200}, 0);
    Touch(TouchPhase::Ended, {200, 280}, 1);

    // A card that hands its drag on moves the list from there, without a jump.
    view.SetPortion(1);
    // The card listens to drags itself, so the list moves only if the card hands them on.
    canvas.GetBelow<Listener>()->Heir = &view.GetObject();
    Touch(TouchPhase::Began, {100, 90});
    Touch(TouchPhase::Moved, {100, 60});
    EXPECT_NEAR(view.Offset(), 30, 0.1f);
    Touch(TouchPhase::Ended, {100, 60});
    // The card has written into the shared story, which must not reach the next test.
    story.clear();
}

TEST_F(PointersTest, KeysReachWhatIsOutOfSight)
{
    Object& canvas = program.Add(R"(
UI + Canvas
    View < styles/ScrollView + Rect Width=400 Height=100
        Window
            Content
                A < styles/Button
                B < styles/Button + Button IsInteractable=false
                C < styles/Button
)");
    program.Frames(1);
    ScrollView& view = *canvas.GetBelow<ScrollView>();
    Press(Key::Tab);
    EXPECT_FLOAT_EQ(view.Offset(), 0);
    Press(Key::Tab);
    // B cannot be used, so Tab passes over it. C lies below the window of 100, so selecting it has
    // to scroll to the end; Shift and Tab go back to A and to the top.
    EXPECT_EQ(Pointers::Current().Selected()->Name, "C");
    EXPECT_FLOAT_EQ(view.Portion(), 0);
    Press(Key::Tab, true);
    EXPECT_NEAR(view.Offset(), 0, 0.01f);
}

TEST_F(PointersTest, KeysPressNothingBySurprise)
{
    Object& canvas = program.Add(R"(
UI + Canvas
    Buy < styles/Button + Rect Anchors="top left" Width=200 + Button OnClick=../Bought:Slider.SetValue(1)
    Bought + Slider
    Popup inactive + Image
)");
    program.Frames(1);
    Slider& bought = *canvas.GetBelow<Slider>();
    // Resets the slider first, so a result of 1 can only come from this Return having pressed the
    // button.
    const auto submit = [&] {
        bought.SetValue(0);
        Press(Key::Return);
        return bought.Value() == 1;
    };
    Click({100, 28});
    EXPECT_EQ(bought.Value(), 1);
    EXPECT_FALSE(submit()) << "bought again although nothing shows that the keys belong to it";
    // Clicks on empty ground, then Tab selects the button visibly; after that Return may press it.
    Click({600, 600});
    Press(Key::Tab);
    EXPECT_TRUE(submit());
    // The popup's image covers the button, which stays selected, yet Return must not reach through
    // it.
    canvas.FindChild("Popup")->SetActive(true);
    EXPECT_FALSE(submit()) << "bought behind a popup";
}

TEST_F(PointersTest, TextIsEdited)
{
    Object& canvas = program.Add("UI + Canvas\n  Name < styles/TextInput + Rect Anchors=top\n");
    program.Frames(1);
    TextInput& input = *canvas.GetBelow<TextInput>();
    input.MostCharacters = 12;
    Press(Key::Tab);
    ASSERT_TRUE(input.IsSelected());
    Type("Grün-Weiß");
    EXPECT_EQ(input.Text(), "Grün-Weiß");
    // The cursor moves before "ß", so Backspace takes the "i". Two steps left with Shift then
    // select "We", which Control and X cut into the clipboard.
    Press(Key::Left);
    Press(Key::Backspace);
    EXPECT_EQ(input.Text(), "Grün-Weß");
    Press(Key::Left, true);
    Press(Key::Left, true);
    Press(Key::X, false, true);
    EXPECT_EQ(input.Text(), "Grün-ß");
    EXPECT_EQ(GetClipboard(), "We");
    Press(Key::Home);
    Press(Key::V, false, true);
    EXPECT_EQ(input.Text(), "WeGrün-ß");
    Type("0123456789");
    // "WeGrün-ß" has 8 characters and 12 are allowed, so four of the ten digits go in. Counting
    // bytes would leave less room, as "ü" and "ß" take two each.
    EXPECT_EQ(input.Text(), "We0123Grün-ß"); // no more than it may have
    Press(Key::A, false, true);
    // Replaces the selected text. The line break becomes a space and the control character is
    // dropped. The literal is split because \x07c would be read as one longer escape.
    Type("a\nb\x07"
         "c");
    EXPECT_EQ(input.Text(), "a bc");
    // Near the left edge, which puts the cursor before the first character.
    Click({20, 28});
    Type(">");
    EXPECT_EQ(input.Text(), ">a bc");
    Click({600, 600});
    Type("lost");
    EXPECT_EQ(input.Text(), ">a bc");
}

TEST_F(PointersTest, WheelAndRightButtonAreTwoFingers)
{
    Input& input = Input::Current();
    input.Pointer = {640, 360};
    input.Wheel = {0, 1};
    float spread = 0;
    int frames = 0;
    // One notch of the wheel is spread over several frames as two fingers moving apart, and ends
    // when they are gone. The limit of 30 keeps the loop finite if they stay.
    for (; frames < 30; ++frames) {
        program.Frames(1);
        input.NextFrame();
        const std::vector<engine::Touch>& fingers = Pointers::Current().Fingers();
        if (fingers.size() != 2)
            break;
        spread += fingers[1].Delta.x - fingers[0].Delta.x;
    }
    EXPECT_GT(frames, 2); // long enough to be told from a tilt
    // All the frames together make 12 percent of the screen's height, 86.4 pixels.
    EXPECT_NEAR(spread, 0.12f * 720, 1);
    input.Held[1] = true;
    input.Pointer = {640, 350};
    // With the right button held, moving the pointer by 10 upwards has to move the fingers by the
    // same way.
    program.Frames(1);
    ASSERT_EQ(Pointers::Current().Fingers().size(), 2u);
    EXPECT_EQ(Pointers::Current().Fingers()[0].Delta, glm::vec2(0, -10));
}

}
