/*
 * Checks rays and trigger boxes against small scenes written as text, with distances that can be
 * worked out by hand. The ray cases share one scene and differ in ray and layers. The trigger test
 * moves one collider about and collects what the zone reports in a string, so that the order of
 * reports is checked too.
 */
#include "engine/scene/Collider.h"

#include "support/Program.h"

#include <glm/geometric.hpp>
#include <gtest/gtest.h>

namespace engine {
namespace {

TEST(Collider, RaysMeetTheNearestOnTheirLayers)
{
    test::Program program;
    // The sphere's front is at 5 - 1 = 4. The box has sides of 2 after scaling, and turned by 45
    // degrees it points a corner at the origin, sqrt(2) before its centre. The inactive box would
    // be nearest if it counted.
    program.Add("Scene\n"
                "    Near at=\"0 0 5\" layer=Players\n"
                "        + SphereCollider Radius=1\n"
                "    Far at=\"0 0 10\" turned=\"0 45 0\" scale=\"2 2 2\"\n"
                "        + BoxCollider\n"
                "    Off at=\"0 0 2\" inactive\n"
                "        + BoxCollider\n");
    // An empty list of layers means no restriction. At x = 1.3 the ray passes the sphere of radius
    // 1 but meets the box, whose corners reach to about 1.414; at 1.5 it misses both.
    const struct {
        const char* name;
        Ray ray;
        std::vector<std::string> layers;
        const char* met;
        float distance;
    } cases[] = {
        {"nearest", {{0, 0, 0}, {0, 0, 1}}, {}, "Near", 4},
        {"only that layer", {{0, 0, 0}, {0, 0, 1}}, {"Default"}, "Far", 10 - std::sqrt(2.f)},
        {"corner of the turned box", {{1.3f, 0, 0}, {0, 0, 1}}, {}, "Far", 10 - (std::sqrt(2.f) - 1.3f)},
        {"beside all", {{1.5f, 0, 0}, {0, 0, 1}}, {}, nullptr, 0},
        {"away", {{0, 0, 0}, {0, 0, -1}}, {}, nullptr, 0},
        {"along a side, outside", {{0, 1.01f, 0}, {0, 0, 1}}, {}, nullptr, 0},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        const std::optional<RayHit> hit = Raycast(c.ray, c.layers);
        // Must stop the test on a mismatch, since the hit is dereferenced below.
        ASSERT_EQ(hit.has_value(), c.met != nullptr);
        if (!hit)
            continue;
        EXPECT_EQ(hit->Met->GetObject().Name, c.met);
        EXPECT_NEAR(hit->Distance, c.distance, 1e-4f);
    }
    // A level ray and one climbing away find no ground. The last one falls from height 2 to a
    // ground at height 1.
    EXPECT_FALSE(MeetGround({{0, 1, 0}, {0, 0, 1}}));
    EXPECT_FALSE(MeetGround({{0, 1, 0}, {0, 1, 0}}));
    EXPECT_EQ(MeetGround({{3, 2, 0}, {0, -1, 0}}, 1), glm::vec3(3, 1, 0));
}

TEST(TriggerBox, TellsWhoEntersAndLeaves)
{
    test::Program program;
    Object& scene = program.Add("Scene\n"
                                "    Zone\n"
                                "        + TriggerBox Size=\"2 2 2\"\n"
                                "    Man at=\"5 0 0\"\n"
                                "        + BoxCollider\n");
    Object& man = *scene.FindChild("Man");
    TriggerBox& zone = *scene.GetBelow<TriggerBox>();
    std::string told;
    const Subscription entered =
        zone.Entered.Subscribe([&](Collider& who) { told += "+" + who.GetObject().Name; });
    // A collider that leaves by being destroyed arrives as null, hence the pointer here and the
    // reference above.
    const Subscription left = zone.Left.Subscribe([&](Collider* who) { told += who ? "-" : "gone"; });

    program.Frames(2);
    EXPECT_EQ(told, "");
    // The zone ends at x = 1 and the man reaches 0.5 to each side: at 1.4 his edge is at 0.9,
    // inside, and at 1.6 it is at 1.1, outside.
    man.Transform().SetPosition({1.4f, 0, 0});
    program.Frames(2);
    EXPECT_EQ(told, "+Man");
    man.Transform().SetPosition({1.6f, 0, 0});
    program.Frames(2);
    EXPECT_EQ(told, "+Man-");
    // Half the diagonal is about 0.707, so the corner is at 0.893.
    man.Transform().SetLocalAngles({0, 45, 0}); // now a corner reaches in
    program.Frames(2);
    EXPECT_EQ(told, "+Man-+Man");
    man.Destroy();
    program.Frames(2);
    EXPECT_EQ(told, "+Man-+Mangone");
}

}
}
