#include "engine/draw/Camera.h"

#include "engine/draw/Screen.h"
#include "engine/scene/Object.h"
#include "support/Program.h"

#include <glm/geometric.hpp>
#include <gtest/gtest.h>

namespace engine {
namespace {

TEST(Camera, FindsTheWayFromWorldToScreenAndBack)
{
    test::Program program;
    Screen::Current().Size = {1280, 720};
    const struct {
        const char* name;
        const char* prefab;
        glm::vec3 world;
        glm::vec2 screen; // where it must be seen
    } cases[] = {
        {"ahead", "Eye\n    + Camera\n", {0, 0, 5}, {640, 360}},
        {"up and to the right", "Eye\n    + Camera FieldOfView=90\n", {1, 1, 2}, {820, 180}},
        {"turned round", "Eye turned=\"0 180 0\"\n    + Camera FieldOfView=90\n", {1, 1, -2}, {460, 180}},
        {"parallel", "Eye at=\"1 0 0\"\n    + Camera FieldOfView=0 Height=7.2\n", {2, -1, 30}, {740, 460}},
        {"into a texture", "Eye\n    + Camera FieldOfView=90 TargetWidth=100 TargetHeight=100\n", {1, 0, 1},
            {100, 50}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        const Camera& camera = *program.Add(c.prefab).GetBelow<Camera>();
        const glm::vec3 seen = camera.WorldToScreen(c.world);
        EXPECT_NEAR(seen.x, c.screen.x, 0.01);
        EXPECT_NEAR(seen.y, c.screen.y, 0.01);
        EXPECT_LT(glm::distance(camera.ScreenToWorld(c.screen, seen.z), c.world), 1e-4f);
        const Ray ray = camera.ScreenRay(c.screen);
        EXPECT_LT(glm::length(glm::cross(c.world - ray.Origin, ray.Direction)), 1e-4f);
    }
}

}
}
