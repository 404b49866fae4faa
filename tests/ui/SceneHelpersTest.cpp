/*
 * Runs small scenes for a few frames and checks helpers by what comes out: the size of an arrow, a
 * point on a canvas, the colours in a mesh of marks. The scene tests fill a Program, let frames
 * pass so that layout and components catch up, and then read the result. The colour test needs no
 * scene.
 */
#include "engine/canvas/Rect.h"
#include "engine/draw/Screen.h"
#include "engine/overlay/Marks.h"
#include "engine/overlay/Overlay.h"
#include "support/Entities.h"
#include "support/Hand.h"
#include "ui/ColorUtil.h"
#include "ui/over_world/WorldGUIUtils.h"
#include "ui/text/ImageText.h"
#include "world/GameEntityEditorComponent.h"

#include <gtest/gtest.h>

namespace ui {
namespace {

TEST(SceneHelpers, TheSceneOfControlsHasAnArrowThatFollowsItsWidthAndEndsAtEscape)
{
    test::Program program;
    test::Hand hand(program);
    program.Runtime.LoadScene(*engine::Prefab::Load("scenes/controls"));
    program.Frames(3);
    EXPECT_EQ(program.Runtime.FindFirst<ImageText>()->Text->Text(), "Run");
    engine::Object& arrow = *program.Runtime.FindFirst<ImageText>()->GetObject().FindChild("Arrow");
    // At a scale of 2 the body needs half the length in its own units: an arrow 100 wide asks for
    // 42, which then covers 84 and leaves 16.
    arrow.FindChild("Body")->Transform().SetLocalScale({2, 1, 1});
    program.Frames(2);
    EXPECT_FLOAT_EQ(
        engine::Rect::Of(*arrow.FindChild("Body")).Size().x, engine::Rect::Of(arrow).Size().x / 2 - 8);

    EXPECT_FALSE(program.Runtime.IsQuitting());
    hand.Press(engine::Key::Back);
    EXPECT_TRUE(program.Runtime.IsQuitting());
}

TEST(SceneHelpers, ACellIsFoundOnTheCanvasByTheCameraOfTheWorld)
{
    test::Program program;
    engine::Overlay overlay(program.Runtime);
    overlay.Show(true); // Its camera comes first.
    program.Add(R"(Camera at="4 10 7" turned="90 0 0" + Camera)");
    program.Add("Pins + Canvas");
    program.Frames(1);
    // Cell x and y run along world x and z, and the camera looks straight down from x 4, z 7. This
    // cell's corner is right below it, so it falls on the canvas centre whatever its level.
    EXPECT_LT(glm::length(WorldGUIUtils::Cell2UIPosition(world::Cell::GetCell(4, 7, 3), "Pins")), 0.1f);
    EXPECT_GT(WorldGUIUtils::Cell2UIPosition(world::Cell::GetCell(4, 8, 0), "Pins").y, 10);
}

TEST(SceneHelpers, AnEntitysCellsAreOutlinedWithARedAnchor)
{
    test::Program program;
    core::MessageBus bus;
    const auto entity =
        world::MakeEntity(bus, "", world::Cell::GetCell(4, 7, 0), world::CellSet(0, 0, 3, 1, 0, 1));
    engine::Object& object = program.Add(R"(Thing at="0 9 0" + GameEntityEditorComponent + Camera)");
    object.Get<world::GameEntityEditorComponent>()->SetSubject(entity.Get());
    engine::Overlay overlay(program.Runtime);
    overlay.Show(true);
    program.Frames(1);
    engine::Mesh marks;
    program.Runtime.FindFirst<engine::MarksRenderer>()->Shape(*object.Get<engine::Camera>(), marks);
    // Red is told by its lack of green. The entity has 3 cells in a row, so one anchor cell makes
    // a third of the vertices.
    const auto red = std::ranges::count_if(marks.Vertices, [](auto& vertex) { return vertex.Colour.G == 0; });
    EXPECT_GT(red, 0);
    EXPECT_EQ(red * 3, std::ssize(marks.Vertices));
}

TEST(ColorUtil, GoesToDegreesAndBack)
{
    // Hue is in degrees, and greys, which have none, carry -1. For (0.25, 0.5, 0.25) the value is
    // 0.5 and the saturation (0.5 - 0.25) / 0.5 = 0.5.
    const std::pair<engine::Colour, ColorUtil::HSV> cases[] = {{{1, 0, 0}, {0, 1, 1}},
        {{0.25f, 0.5f, 0.25f}, {120, 0.5f, 0.5f}}, {{1, 0, 0.5f}, {330, 1, 1}},
        {{0.4f, 0.4f, 0.4f}, {-1, 0, 0.4f}}, {{0, 0, 0}, {-1, 0, 0}}};
    for (const auto& [colour, hsv] : cases) {
        const ColorUtil::HSV found = ColorUtil::ColorToHSV(colour);
        EXPECT_LT(glm::distance(glm::vec3(found.H, found.S, found.V), glm::vec3(hsv.H, hsv.S, hsv.V)), 0.01f)
            << hsv.H;
        EXPECT_EQ(engine::ToPixel(ColorUtil::ColorFromHSV(hsv.H, hsv.S, hsv.V)).G, engine::ToPixel(colour).G)
            << hsv.H;
    }
    // The amount is added to the value: 0.4 + 0.2 = 0.6, which is 153 of 255. The alpha of 0.2 is
    // not kept but becomes full.
    EXPECT_EQ(engine::ToPixel(ColorUtil::ChangeColorBrightness({0.4f, 0, 0, 0.2f}, 0.2f)),
        (engine::Pixel{153, 0, 0, 255}));
    EXPECT_EQ(ColorUtil::ChangeColorBrightness({0.5f, 0.5f, 0.5f}, 2), engine::Colour());
}

}
}
