/*
 * Checks where rectangles end up and what a canvas paints for them. Most tests build a screen from
 * prefab text, run a frame so that layout and painting happen, and then compare places, vertices
 * or sizes. Changes made by a test therefore show after the next call of Frames. The painting
 * tests hold the canvas to two promises: an unchanged screen is not painted again, and a partial
 * repaint looks the same as a full one. The last two tests run the large controls scene, for its
 * bounds on several screens and for what remains after many openings.
 */
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Group.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/draw/Screen.h"
#include "support/Program.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <malloc.h>

namespace engine {
namespace {

// "left bottom width height" on a screen of 1280 x 720, from its lower left corner.
std::string PlaceOf(const Object& object)
{
    const Rect& rect = *object.Get<Rect>();
    // World corners are measured from the middle of the screen. The factor turns world units into
    // canvas units, and adding half of 1280 x 720 moves the origin to the lower left.
    const glm::vec3 corner = rect.WorldCorners()[0] * (Canvas::kHeight / Canvas::kWorldHeight);
    return fmt::format(
        "{:.0f} {:.0f} {:.0f} {:.0f}", corner.x + 640, corner.y + 360, rect.Size().x, rect.Size().y);
}

}

TEST(Layout, RectanglesCling)
{
    // Margin counts left, top, right, bottom: with "0 10 20 0" at the top right, the box begins at
    // 1280 - 20 - 100 = 1160 and 720 - 10 - 50 = 660. Four numbers as anchors are left, bottom,
    // right and top as shares of the parent. A size without anchors is centred: (1280 - 400) / 2 =
    // 440.
    const struct {
        const char* fields;
        const char* place;
    } cases[] = {
        {"", "0 0 1280 720"},
        {"Margin=24", "24 24 1232 672"},
        {"Anchors=\"top right\" Width=100 Height=50 Margin=\"0 10 20 0\"", "1160 660 100 50"},
        {"Anchors=top Height=80", "0 640 1280 80"},
        {"Anchors=\"left center\" Width=10 Height=20", "0 350 10 20"},
        {"Width=400 Height=200", "440 260 400 200"},
        {"Anchors=\"0.5 0 1 0.5\"", "640 0 640 360"},
        {"Anchors=\"bottom left\" Pivot=\"0.5 0.5\" Width=40 Height=40 Position=\"100 100\"", "80 80 40 40"},
        {"MaxWidth=300 Height=10", "490 355 300 10"},
    };
    test::Program program;
    Object& canvas = program.Add("UI + Canvas");
    for (const auto& c : cases) {
        SCOPED_TRACE(c.fields);
        Object& object = Instantiate(*Prefab::Parse(fmt::format("Box + Rect {}", c.fields)), canvas);
        program.Frames(1);
        EXPECT_EQ(PlaceOf(object), c.place);
    }
}

TEST(Layout, ChildrenAreArranged)
{
    // The parent is 400 x 100. In the second case 400 - 100 = 300 are shared 1 to 3, giving 75 and
    // 225. In the third, 90 remain inside the padding, and 20, 30 and two gaps of 10 leave 20 for
    // the growing child. A free child takes no room in the row and is centred by itself. In the
    // last, two cells and a gap need 310, so a third does not fit and the grid begins at 400 - 310
    // = 90.
    const struct {
        const char* name;
        const char* parent;
        const char* children[3];
        const char* places[3];
    } cases[] = {
        {"a row fills its height and leaves the rest", "Row Gap=10",
            {"Width=100", "Width=50 Height=20", "Width=30"}, {"0 0 100 100", "110 40 50 20", "170 0 30 100"}},
        {"the growing share the rest", "Row Gap=0", {"Grow=1", "Width=100", "Grow=3"},
            {"0 0 75 100", "75 0 100 100", "175 0 225 100"}},
        {"a column begins at the top", "Column Gap=10 Padding=5", {"Height=20", "Height=30", "Grow=1"},
            {"5 75 390 20", "5 35 390 30", "5 5 390 20"}},
        {"from the middle", "Row Gap=0 Align=Center",
            {"Width=100", "Width=100", "IsFree=true Width=10 Height=10"},
            {"100 0 100 100", "200 0 100 100", "195 45 10 10"}},
        {"cells share the width", "Grid Columns=2 Cell=\"0 40\" Gap=20", {"", "", ""},
            {"0 60 190 40", "210 60 190 40", "0 0 190 40"}},
        {"as many cells as fit", "Grid Cell=\"150 30\" Gap=10 Align=TopRight", {"", "", ""},
            {"90 70 150 30", "250 70 150 30", "90 30 150 30"}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        test::Program program;
        std::string text = fmt::format(
            "UI + Canvas\n  Box + Rect Anchors=\"bottom left\" Width=400 Height=100 + {}\n", c.parent);
        for (int i = 0; i < 3; ++i)
            text += fmt::format("    C{} + Rect {}\n", i, c.children[i]);
        Object& canvas = program.Add(text);
        program.Frames(1);
        for (int i = 0; i < 3; ++i)
            EXPECT_EQ(PlaceOf(*canvas.FindChild(fmt::format("Box/C{}", i))), c.places[i]);
    }
}

TEST(Layout, FollowsItsContents)
{
    test::Program program;
    Object& canvas = program.Add(R"(
UI + Canvas
    Box + Rect Anchors="top left" Width=200 + Column Gap=0 Padding=10
        Text + Label Text="A line"
        Icon inactive + Rect Height=40
)");
    program.Frames(1);
    Rect& box = *canvas.FindChild("Box")->Get<Rect>();
    // The padding takes 20 of it, and the inactive icon must not count yet.
    const float single = box.Size().y;
    EXPECT_GT(single, 40);

    box.GetObject().GetBelow<Label>()->SetText("Now it needs at least two lines of room");
    program.Frames(1);
    const float wrapped = box.Size().y;
    EXPECT_GT(wrapped, single + 20);

    canvas.FindChild("Box/Icon")->SetActive(true);
    program.Frames(1);
    // Exactly the icon's height, as the gap is 0.
    EXPECT_FLOAT_EQ(box.Size().y, wrapped + 40);

    // Moving the transform moves the rectangle for good: tweens and layout get along.
    box.Transform().SetLocalPosition(box.Transform().LocalPosition() + glm::vec3(5, 0, 0));
    // Makes the box shrink, so that a new layout runs over the position just set and would show if
    // it put the old one back.
    canvas.FindChild("Box/Icon")->SetActive(false);
    program.Frames(1);
    EXPECT_EQ(box.Position(), glm::vec2(5, 0));
    // Left edge alone, since the bottom depends on the height of the text.
    EXPECT_EQ(PlaceOf(box.GetObject()).substr(0, 2), "5 ");
    Object& copy = Instantiate(box.GetObject(), canvas);
    program.Frames(1);
    EXPECT_EQ(PlaceOf(copy), PlaceOf(box.GetObject()));
}

TEST(Canvas, PaintsAnewOnlyWhatChanged)
{
    test::Program program;
    Object& object = program.Add(R"(
UI + Canvas
    A + Rect Anchors="top left" Width=100 Height=100 + Image Colour=#FF0000
    B + Rect Anchors="top right" Width=100 Height=100 + Image Colour=#00FF00
)");
    Canvas& canvas = *object.Get<Canvas>();
    program.Frames(2);
    // Taken after two frames, when the first painting is done, so that later changes of the
    // version come from the test.
    const uint64_t version = canvas.Paint().Version;
    program.Frames(3);
    EXPECT_EQ(canvas.Paint().Version, version);

    object.FindChild("A")->Get<Image>()->SetColour({0, 0, 1, 1});
    program.Frames(1);
    EXPECT_NE(canvas.Paint().Version, version);
    // Each image has four vertices, in the order of the siblings: 0 to 3 are A, 4 to 7 are B.
    EXPECT_EQ(canvas.Paint().Vertices[0].Colour, (Pixel{0, 0, 255, 255}));
    EXPECT_EQ(canvas.Paint().Vertices[4].Colour, (Pixel{0, 255, 0, 255}));

    object.FindChild("B")->SetSiblingIndex(0);
    program.Frames(1);
    // B now comes first among the siblings and is painted first, so its green has moved from
    // vertex 4 to vertex 0.
    EXPECT_EQ(canvas.Paint().Vertices[0].Colour, (Pixel{0, 255, 0, 255}));
    object.FindChild("B")->Transform().SetLocalScale(glm::vec3(0.5f));
    program.Frames(1);
    // Vertices 0 and 1 are the ends of a horizontal edge of B: 100 wide, scaled by a half.
    EXPECT_FLOAT_EQ(canvas.Paint().Vertices[1].Position.x - canvas.Paint().Vertices[0].Position.x, 50);
}

// Whatever moves, changes, comes into sight or leaves it: what is painted is what a new canvas would paint.
TEST(Canvas, PaintsInPiecesWhatItPaintsAtOnce)
{
    // Three boxes of 120 make 360 in a window of 300, so there is always something to scroll out
    // of the mask. The popup lies over them as a later sibling and takes its height from its text.
    constexpr const char* kScreen = R"(
UI + Canvas
    View + Rect Anchors="top left" Width=300 Height=300 + Mask
        Content + Rect Anchors=top + Column Gap=0
            A + Rect Height=120 + Image Colour=#FF0000
                Text + Label Text=abc
            B + Rect Height=120 + Image Colour=#00FF00 Corner=12
                Text + Label Text=defg
            C + Rect Height=120 + Image Colour=#0000FF
                Text + Label Text=hi
    Popup + Rect Width=200 + Column + Image + Group
        Text + Label Text="Behind all"
)";
    test::Program program;
    Object& object = program.Add(kScreen);
    const auto rect = [&](const char* path) -> Rect& { return Rect::Of(*object.FindChild(path)); };
    const auto write = [&](const char* path, const char* text) {
        object.FindChild(path)->Get<Label>()->SetText(text);
    };
    // The steps build on each other and must keep their order. The first scrolls by 130, which
    // puts A, 120 high, wholly out of sight; the third brings half of it back. The popup's text is
    // changed while its alpha is 0, so the longer text has to be there when it is shown again.
    const std::function<void()> steps[] = {
        [&] {
            rect("View/Content").SetPosition({0, 130});
        },
        [&] { write("View/Content/C/Text", "changed within the mask"); },
        [&] {
            rect("View/Content").SetPosition({0, 60});
        },
        [&] { write("View/Content/A/Text", "a"); },
        [&] {
            rect("Popup").SetPosition({0, 24});
        },
        [&] { object.FindChild("Popup")->Get<Group>()->SetAlpha(0); },
        [&] { write("Popup/Text", "Longer than it was before, so that the popup grows"); },
        [&] { object.FindChild("Popup")->Get<Group>()->SetAlpha(0.5f); },
        [&] {
            rect("View/Content/B").SetSize({Rect::kFit, 30});
        },
        [&] {
            rect("View").SetSize({200, 100});
        },
        [&] {
            rect("View/Content").SetPosition({0, 0});
        },
    };
    // Turns a list into text that can be compared: the clip of each batch, then places and alpha
    // in the order of drawing. Corners at exactly 0,0 are skipped because unused room is parked
    // there, and its amount may differ between the two ways of painting.
    const auto seen = [](const PaintList& list) { // without the room that is kept
        std::string text;
        for (const PaintBatch& batch : list.Batches) {
            text += fmt::format("\nwithin {:.1f} {:.1f}: ", batch.Clip.x, batch.Clip.y);
            for (uint32_t i = batch.First; i < batch.First + batch.Count; ++i) {
                const PaintVertex& corner = list.Vertices[list.Indices[i]];
                if (corner.Position != glm::vec2(0))
                    text += fmt::format(
                        "{:.1f},{:.1f} {} ", corner.Position.x, corner.Position.y, corner.Colour.A);
            }
        }
        return text;
    };
    program.Frames(2);
    for (size_t i = 0; i < std::size(steps); ++i) {
        SCOPED_TRACE(i);
        steps[i]();
        program.Frames(1);
        const std::string inPieces = seen(object.Get<Canvas>()->Paint());
        // Off and on again makes the canvas paint everything at once in the next frame, which is
        // the standard the piecewise result is held to.
        object.SetActive(false);
        object.SetActive(true);
        program.Frames(1);
        EXPECT_EQ(inPieces, seen(object.Get<Canvas>()->Paint()));
    }
}

// A text is painted in the place of what it was before, whatever its length.
TEST(Canvas, ChangedTextsLeaveNothingBehind)
{
    test::Program program;
    Object& object = program.Add("UI + Canvas\n  Text + Label Text=abcd\n  Behind + Label Text=xy");
    // Bound once and read after every frame, so Paint has to return a reference to a list that
    // lives as long as the canvas.
    const PaintList& list = object.Get<Canvas>()->Paint();
    for (const char* const text : {"abcd", "a", "", "abc", "abcdefgh", "ab"}) {
        SCOPED_TRACE(text);
        object.GetBelow<Label>()->SetText(text);
        program.Frames(1);
        size_t glyphs = 0;
        // Six indices make one glyph, and the first and third are corners on opposite sides. A
        // quad that is no longer used has no width and is not counted. The 2 added below are the
        // glyphs of "xy", which must survive every change, even to the empty text.
        for (size_t i = 0; i < list.Indices.size(); i += 6) {
            const PaintVertex &low = list.Vertices[list.Indices[i]],
                              &high = list.Vertices[list.Indices[i + 2]];
            glyphs += high.Position.x > low.Position.x;
        }
        EXPECT_EQ(glyphs, std::string_view(text).size() + 2);
    }
}

// All controls on every shape of screen: nothing fails, and all that is shown lies on the screen.
TEST(Canvas, GalleryStaysWhole)
{
    // The screen is shared by all tests, so its size is put back at the end.
    const glm::vec2 before = Screen::Current().Size;
    for (const glm::vec2 size :
        {glm::vec2(960, 720), glm::vec2(1280, 720), glm::vec2(1680, 720), glm::vec2(2560, 1080)}) {
        SCOPED_TRACE(size.x);
        // Has to be set before the program is built and the scene loaded, so that both start with
        // this shape.
        Screen::Current().Size = size;
        test::Program program;
        Object& gallery = program.Runtime.LoadScene(*Prefab::Load("scenes/controls"));
        program.Frames(2);
        // The world height is the same on every screen and the width follows from the shape: at
        // 960 x 720 half the width is 4/3 of half the height. The origin is the middle, hence the
        // comparison with absolute values.
        const glm::vec2 half = glm::vec2(size.x / size.y, 1) * Canvas::kWorldHeight / 2.0f;
        for (const Graphic* graphic : gallery.GetAllBelow<Graphic>()) {
            if (graphic->GetObject().Path().find("/Window/") != std::string::npos)
                continue; // masked
            for (const glm::vec3& corner : graphic->Rect().WorldCorners()) {
                EXPECT_LE(std::abs(corner.x), half.x + 0.01f) << graphic->GetObject().Path();
                EXPECT_LE(std::abs(corner.y), half.y + 0.01f) << graphic->GetObject().Path();
            }
        }
    }
    Screen::Current().Size = before;
}

TEST(Canvas, ThousandOpeningsLeaveNothing)
{
    test::Program program;
    Object& canvas = program.Add("UI + Canvas");
    const Ref<Prefab> screen = Prefab::Load("scenes/controls");
    // One round: a frame with the copy alive, so that it is laid out and painted, and a frame
    // after Destroy to clear it away.
    const auto open = [&] {
        Object& copy = Instantiate(*screen->Template().FindChild("UI/Body"), canvas);
        program.Frames(1);
        copy.Destroy();
        program.Frames(1);
    };
    const auto countLiving = [] { return HandleBase::All().size(); };
    // The first opening fills what is made once and then kept, so it must come before the counts
    // are taken.
    open();
    const size_t living = countLiving();
    const size_t painted = PaintedEntry::All().size();
    const size_t bytes = mallinfo2().uordblks;
    for (int i = 0; i < 1000; ++i)
        open();
    EXPECT_EQ(countLiving(), living);
    EXPECT_EQ(PaintedEntry::All().size(), painted);
    // 1000 rounds may add up to 100,000 bytes, so even 100 bytes left behind by each would fail.
    EXPECT_LT(mallinfo2().uordblks, bytes + 100'000);
}

}
