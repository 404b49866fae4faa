#include "core/SceneObjectUtil.h"

#include "engine/draw/LineRenderer.h"
#include "support/Program.h"

#include <gtest/gtest.h>

namespace core {
namespace {

TEST(SceneObjectUtil, FindsByTagAndByPartsOfANameInTheOrderOfTheScene)
{
    test::Program program;
    engine::Object& stand = program.Add(R"(Stand
    Row at="1 0 0"
        Seat_Left inactive tag=Reserved at="0 2 0"
    Row_Upper
        Seat at="0 0 3")");
    const auto nameOf = [](const engine::Object* found) { return found ? found->Name : ""; };
    EXPECT_EQ(nameOf(SceneObjectUtil::GetByTag(stand, "Reserved")), "Seat_Left");
    EXPECT_FALSE(SceneObjectUtil::GetByTag(stand, "Free"));
    EXPECT_EQ(nameOf(SceneObjectUtil::GetByName(stand, "Seat", false)), "Seat");
    EXPECT_EQ(nameOf(SceneObjectUtil::GetByName(stand, "Seat", true)), "Seat_Left");
    EXPECT_EQ(nameOf(SceneObjectUtil::GetByName(stand, "Row_Upper_Left", true)), "Row");

    std::vector<engine::Object*> found;
    SceneObjectUtil::CollectChildrenContainingName(stand, "ea", found);
    ASSERT_EQ(found.size(), 2U);
    EXPECT_EQ(SceneObjectUtil::GetPositionLocalToRoot(*found[0], stand), glm::vec3(1, 2, 0));
    EXPECT_EQ(SceneObjectUtil::GetPositionLocalToRoot(*found[1], stand), glm::vec3(0, 0, 3));
}

TEST(SceneObjectUtil, SomethingIsVisibleWhileACameraHasItInView)
{
    test::Program program;
    engine::Object& eye = program.Add("Eye + Camera");
    engine::Object& goal = program.Add(R"(Goal at="0 0 10"
    Net < models/goal)");
    EXPECT_TRUE(SceneObjectUtil::IsRendererVisibleRecursive(goal));
    eye.Transform().SetLocalAngles({0, 180, 0});
    EXPECT_FALSE(SceneObjectUtil::IsRendererVisibleRecursive(goal));
    eye.Transform().SetLocalAngles({0, 0, 0});
    goal.SetLayer("UI");
    EXPECT_FALSE(SceneObjectUtil::IsRendererVisibleRecursive(goal));

    engine::Object& line = program.Add("Line at=\"0 0 10\" + LineRenderer");
    EXPECT_FALSE(SceneObjectUtil::IsRendererVisibleRecursive(line)) << "it has no points";
    line.Get<engine::LineRenderer>()->Points = {{-1, 0, 0}, {1, 0, 0}};
    EXPECT_TRUE(SceneObjectUtil::IsRendererVisibleRecursive(line));
    eye.Transform().SetLocalAngles({0, 180, 0});
    EXPECT_FALSE(SceneObjectUtil::IsRendererVisibleRecursive(line));
}

}
}
