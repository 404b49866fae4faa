/*
 * Checks two pieces of planning geometry without a running match. AssignStatSlots gets a list of
 * possible slots for each panel and returns the index of the chosen slot for each, while ShapeCone
 * turns an aim into coloured corners.
 */
#include "match_flow/planning/PlayerStatLayout.h"
#include "park_view/marks/AimingCone.h"

#include <gtest/gtest.h>

namespace match_flow {
namespace {

using Slots = std::vector<size_t>;

PlayerStatSlot SlotAt(float x, int priority) { return {engine::Box::At({x, 0}, {10, 10}), priority}; }

TEST(StatSlots, TheNeighbourWhoLosesLessGivesWay)
{
    const PlayerStatSlotCollection fussy{SlotAt(0, 9), SlotAt(-50, 1)}, easy{SlotAt(5, 9), SlotAt(50, 8)};
    // The first choices at 0 and 5 overlap, as each box is 10 wide. Moving easy costs 9 - 8 = 1
    // and moving fussy 9 - 1 = 8, so easy moves, whichever of them is listed first.
    EXPECT_EQ(AssignStatSlots({fussy, easy}, {}), (Slots{0, 1}));
    EXPECT_EQ(AssignStatSlots({easy, fussy}, {}), (Slots{1, 0}));
}

TEST(StatSlots, APanelCoversAnObstacleOnlyToSpareAnotherPanel)
{
    const std::vector<engine::Box> obstacles{SlotAt(0, 0).Area};
    const PlayerStatSlotCollection label{SlotAt(0, 9), SlotAt(50, 1)};
    EXPECT_EQ(AssignStatSlots({label}, obstacles), Slots{1});
    // The second panel has only the slot at 55, which overlaps the label's spare one at 50. The
    // label therefore stays on the obstacle at 0.
    EXPECT_EQ(AssignStatSlots({label, {SlotAt(55, 1)}}, obstacles), (Slots{0, 0}));
}

TEST(AimingCone, ReachesBeyondTheTargetAndChangesColourInTheSecondHalfOfTheRange)
{
    const engine::Colour green{0, 1, 0}, yellow{1, 1, 0}, red{1, 0, 0};
    const auto cone = [&](float length) {
        return park_view::ShapeCone(
            {&green, {5, 0, 5}, 0, 2, length, {5, 0, 6}, 12, green, yellow, red, 1.5f, 0.28769f});
    };
    EXPECT_NEAR(cone(4)[2].Place.y, 11, 1e-4f);
    EXPECT_NEAR(cone(4)[2].Place.x - cone(4)[1].Place.x, 3 + 2 * 0.28769f, 1e-3f);
    // Half of the range of 12 is still green, 9 is yellow, 12 is red, and a length beyond the
    // range stays red. Blue is 0 in all three colours and needs no check.
    for (const auto& [length, colour] : {std::pair(6.f, green), {9.f, yellow}, {12.f, red}, {20.f, red}}) {
        EXPECT_FLOAT_EQ(cone(length)[0].Colour.R, colour.R) << length;
        EXPECT_FLOAT_EQ(cone(length)[0].Colour.G, colour.G) << length;
    }
}

}
}
