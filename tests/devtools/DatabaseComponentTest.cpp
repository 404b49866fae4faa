/*
 * Checks the snapping of objects to a grid and the records that placed objects give of themselves.
 * Small layouts are written as text and built in a bare program, without a game. Records are
 * fetched through IDatabaseComponent and cast to their own kind, and the marks are measured by the
 * corners of the mesh that IconMarksRenderer fills.
 */
#include "devtools/editor/DatabaseComponent.h"

#include "engine/base/Json.h"
#include "engine/draw/Camera.h"
#include "engine/overlay/Marks.h"
#include "support/Developer.h"

#include <gtest/gtest.h>

namespace devtools {
namespace {

TEST(SnappableObject, GoesToWholeCellsAndHalfHeightsAndTiesToTheEvenOne)
{
    test::Program program;
    engine::Object& object = program.Add("Thing + SnappableObject");
    // Heights snap in steps of a half: 0.25 is half a step and goes to 0, while 0.75 is one and a
    // half steps and goes to two, which is 1. Likewise 2.5 goes to 2 but 3.5 to 4.
    const std::pair<glm::vec3, glm::vec3> cases[] = {
        {{2.6f, 0.74f, -3.2f}, {3, 0.5f, -3}}, {{2.5f, 0.25f, 3.5f}, {2, 0, 4}}, {{0, 0.75f, 0}, {0, 1, 0}}};
    for (const auto& [from, to] : cases) {
        object.Transform().SetPosition(from);
        object.Send("Snap");
        EXPECT_EQ(object.Transform().Position(), to);
    }
}

TEST(DatabaseComponent, DescribesItsObjectAndMarksItWhileTheViewIsShown)
{
    test::Program program;
    engine::Object& layout = program.Add(R"(Layout at="1 0 0" + DebugView + Camera
    Fence at="3 1 7" scale="2 1 1" + DatabaseComponent Identifier=fence Type=barricade
            ContainedItems=[{Identifier=plank Amount=3}]
        Model turned="0 90 0"
    Pen + EnclosureDatabaseComponent Identifier=pen AnimalId=goat AnimalAmount=2 NeedFoodDelta=5
)");
    const std::vector<IDatabaseComponent*> placed = layout.GetAllBelow<IDatabaseComponent>();
    const auto fence = engine::RefCast<DBInfo>(placed[0]->GetDBInfo());
    // The layout's own offset counts, so x is 1 + 3 = 4. The record's second number is the world's
    // z and its third the height.
    EXPECT_EQ(glm::ivec3(fence->cell_x, fence->cell_y, fence->cell_z), glm::ivec3(4, 7, 1));
    // The fence itself is not turned; the angle is that of its Model child.
    EXPECT_NEAR(fence->rotation, 90, 0.1);
    EXPECT_EQ(fence->scale, 2);
    EXPECT_EQ(fence->items.at(0).Amount, 3);
    const auto pen = engine::RefCast<EnclosureDBInfo>(placed[1]->GetDBInfo());
    EXPECT_EQ(std::tuple(pen->rotation, pen->animal_id, pen->food, pen->care), std::tuple(0.f, "goat", 5, 0));

    test::Hand hand(program);
    test::Developer(program, hand).OpenPage("Index");
    engine::Mesh icons;
    program.Runtime.FindFirst<engine::IconMarksRenderer>()->Shape(*layout.Get<engine::Camera>(), icons);
    // A mark has four corners, so this stands for three marks.
    EXPECT_EQ(icons.Vertices.size(), 3U * 4);
}

}
}
