/*
 * Draws the gizmo of one cell with and without its cross, has the marks shaped into a mesh for a
 * camera, and compares vertex counts and corner positions.
 */
#include "world/CellExtensions.h"

#include "engine/draw/Camera.h"
#include "engine/overlay/Marks.h"
#include "support/Program.h"

#include <gtest/gtest.h>

#include <array>
#include <cmath>
#include <set>

namespace world {

TEST(CellExtensions, AGizmoOutlinesTheCellAtItsHeight)
{
    test::Program program;
    engine::Object& eye = program.Add(R"(Eye at="3 9 7" + Camera + MarksRenderer)");
    const auto draw = [&](bool xed) {
        // A frame between the two drawings clears the earlier marks, otherwise the second mesh
        // would hold both.
        program.Frames(1);
        DrawGizmo(Cell::GetCell(3, 7, 2), {}, xed);
        engine::Mesh mesh;
        eye.GetBelow<engine::MarksRenderer>()->Shape(*eye.GetBelow<engine::Camera>(), mesh);
        return mesh;
    };
    const engine::Mesh outline = draw(false), crossed = draw(true);
    // Four sides against four sides and two diagonals: the counts stand as 4 to 6.
    EXPECT_EQ(crossed.Vertices.size() * 4, outline.Vertices.size() * 6);

    std::set<std::array<long, 3>> corners;
    // Vertices lie close to the corners, and rounding folds them together.
    for (const auto& vertex : crossed.Vertices)
        corners.insert(
            {std::lround(vertex.Position.x), std::lround(vertex.Position.y), std::lround(vertex.Position.z)});
    EXPECT_EQ(corners, (std::set<std::array<long, 3>>{{3, 2, 7}, {3, 2, 8}, {4, 2, 7}, {4, 2, 8}}));
}

}
