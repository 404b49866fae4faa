/*
 * Checks the path network with real rectangles, spots and entities instead of mocks. A PathNetwork
 * supplies the path manager, the message bus and a count of change notices, and the tests put
 * rectangles and spots into it and then ask for neighbours, places or the nearest spot. The last
 * two tests reach the manager by way of entity modules, where a rectangle is laid, moved or taken
 * up as its entity changes state, is under construction or is disposed of.
 */
#include "park/paths/NavRectEntityModule.h"
#include "park/paths/NavRectsEntityModule.h"
#include "resources/XmlHelper.h"
#include "support/PathNetwork.h"

#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <gtest/gtest.h>

namespace park {
namespace {

using engine::MakeRef;
using test::PathNetwork;
using test::PlainSpot;
using world::Cell;
using world::GameEntityState;

}

TEST(PathManager, RectanglesAreNeighboursAlongAnEdgeAndNearTheOrigin)
{
    // The tile covers cells 0 to 3 on both axes. One shared cell of edge is enough: the 4 by 4
    // rectangle at (-4, 3) meets it in row 3 alone and is still its left neighbour. Touching at a
    // corner (4, 4) or leaving a gap (5, 0) links nothing, and neither does the 8 wide one at x =
    // -8, though it ends at the tile's edge.
    const struct {
        int x, y, size;
        std::optional<NavDirection> side;
    } cases[] = {{4, 0, 4, NavDirection::Right}, {-4, 3, 4, NavDirection::Left},
        {3, -1, 1, NavDirection::Top}, {0, 4, 1, NavDirection::Bottom}, {4, 3, 1, NavDirection::Right},
        {4, 4, 4}, {5, 0, 4}, {-8, 0, 8}};
    for (const auto& c : cases) {
        SCOPED_TRACE(testing::Message() << c.x << " " << c.y);
        PathNetwork net;
        const auto tile = net.Add(0, 0), other = net.Add(c.x, c.y, c.size);
        // An empty side equals no direction, so for the last three cases this expects no neighbour
        // on any side.
        for (const NavDirection side : engine::AllOf<NavDirection>())
            EXPECT_EQ(tile->HasNeighbour(side), side == c.side);
        EXPECT_EQ(other->GetNeighbours().size(), c.side ? 1u : 0u);

        // A removed rectangle is out for good: moving it to where it would touch the tile links
        // nothing, and adding it again throws and leaves the list as it was.
        net.Paths.RemoveNavRect(other);
        other->MoveTo(4, 0);
        EXPECT_TRUE(other->GetNeighbours().empty() && tile->GetNeighbours().empty());
        EXPECT_THROW(net.Paths.AddNavRect(other), engine::Error);
        EXPECT_EQ(net.Paths.GetNavRects().size(), 1u);
    }
}

TEST(PathManager, TellsOfChangesOnlyWhileTheGroundsAreLoaded)
{
    PathNetwork net;
    // The count is at 1 before a rectangle is laid. One add, one move, one batch of two and one
    // batch removal then bring it to 5, so a batch gives a single notice however many rectangles
    // it holds.
    EXPECT_EQ(net.Changes, 1);
    const auto tile = net.Add(0, 0);
    tile->MoveTo(4, 0);
    net.Paths.AddNavRects({MakeRef<NavRect>(0, 0, 1, 1, false), MakeRef<NavRect>(1, 0, 1, 1, false)});
    net.Paths.RemoveNavRects(net.Paths.GetNavRects());
    EXPECT_EQ(net.Changes, 5);
    EXPECT_TRUE(net.Paths.GetNavRects().empty());

    // After Unload the add stays silent and the loading message gives the one notice that makes 6.
    // After DeInitialize the same message no longer reaches the manager.
    net.Paths.Unload();
    net.Add(0, 0);
    net.Bus.Publish(CompleteParkHandledMessage{this});
    EXPECT_EQ(net.Changes, 6);
    net.Paths.DeInitialize();
    net.Bus.Publish(CompleteParkHandledMessage{this});
    EXPECT_EQ(net.Changes, 6);
}

TEST(PathManager, FindsRectanglesByPlace)
{
    PathNetwork net;
    EXPECT_FALSE(net.Paths.GetClosestNavRectToPosition(glm::vec3(0)));
    // The rows are 16 to 19 for the first and 20 to 23 for the second. The park begins at row 21,
    // so the second lies partly inside, and that is enough for it to count as in the park. The
    // third is no strolling area, which is why the call with true leaves it out.
    const auto outside = net.Add(0, 16), border = net.Add(0, 20), passage = net.Add(4, 21, 1, false);
    EXPECT_EQ(net.RectAt(3, 19).Get(), outside.Get());
    EXPECT_FALSE(net.RectAt(4, 19));
    EXPECT_FALSE(net.Paths.GetNavRectContainingCell(Cell::GetCell(3, 19, 1)));
    EXPECT_EQ(net.Paths.GetClosestNavRectToPosition(Cell::GetCell(0, 20, 5)).Get(), outside.Get()); // a tie
    // The answers fit distances to the centres. From (3.9, 22) the border's centre (2, 22) is 1.9
    // away and the passage's (4.5, 21.5) about 0.8, so the passage wins although the point lies
    // beside it. In the tie above, both centres are equally far and the rectangle added first is
    // taken.
    EXPECT_EQ(net.Paths.GetClosestNavRectToPosition(glm::vec3(3.9f, 0, 22)).Get(), passage.Get());
    EXPECT_EQ(net.Paths.GetNavRectsInPark(false), (NavRects{border.Get(), passage.Get()}));
    EXPECT_EQ(net.Paths.GetNavRectsInPark(true), NavRects{border.Get()});
    EXPECT_FALSE(world::InPark(Cell::GetCell(0, 20, 0)));
    EXPECT_TRUE(world::InPark(Cell::GetCell(0, 21, 0)));
    EXPECT_EQ(border->GetClosestPointToPosition({9, 3, 21.5f}), glm::vec3(3, 0, 21));
    EXPECT_EQ(border->GetClosestCellToPosition({1.6f, 0, 99}), Cell::GetCell(2, 23, 0));
}

TEST(PathManager, AStepEndsJustInsideTheNeighbour)
{
    const NavRect tile(8, 8, 4, 4, true);
    // Targets lie one unit beyond the shared edge and keep one unit from its ends: going left over
    // x = 8 gives x = 7 and z from 9 to 11. A rectangle of one cell has no room for that margin,
    // so its centre is the target.
    const struct {
        int x, y, size;
        glm::vec3 least, most;
    } cases[] = {{4, 8, 4, {7, 0, 9}, {7, 0, 11}}, {12, 8, 4, {13, 0, 9}, {13, 0, 11}},
        {8, 4, 4, {9, 0, 7}, {11, 0, 7}}, {8, 12, 4, {9, 0, 13}, {11, 0, 13}},
        {12, 10, 1, {12.5f, 0, 10.5f}, {12.5f, 0, 10.5f}}};
    for (const auto& c : cases) {
        // The target varies from call to call, so 500 draws are boiled down to their extremes. The
        // start values lie outside all the cases, so the first draw replaces both. Summing the two
        // distances also fails a spread that is too narrow.
        glm::vec3 least(99), most(-99);
        for (int i = 0; i < 500; ++i) {
            const glm::vec3 target = tile.GetMoveTargetForRect(NavRect(c.x, c.y, c.size, c.size, true));
            least = glm::min(least, target);
            most = glm::max(most, target);
        }
        EXPECT_LT(glm::distance(least, c.least) + glm::distance(most, c.most), 0.3f) << c.x << " " << c.y;
    }
}

TEST(PathManager, KeepsASpotWhereItWasFiled)
{
    PathNetwork net;
    const auto tile = net.Add(0, 0);
    const auto first = net.AddSpot(2, 3), outside = net.AddSpot(4, 0), second = net.AddSpot(2, 1),
               third = net.AddSpot(0, 3);
    // Registering a spot again must not list it twice. The manager's list runs x = 2, 2, 4, 0,
    // with spots of one column together, while the tile's own list goes by x and then by row.
    net.Paths.RegisterActionSpot(first);
    EXPECT_EQ(net.Paths.GetActionSpots(), (ActionSpotList{first, second, outside, third}));
    EXPECT_EQ(tile->GetActionSpots(), (ActionSpotList{third, second, first}));

    // The spot changes its place before it is unregistered, so it has to be found under the place
    // where it was filed. The second call finds nothing and does no harm. A spot that is
    // registered anew after a move is listed once, now on the tile.
    first->Place = Cell::GetCell(30, 30, 0);
    net.Paths.UnRegisterActionSpot(first);
    net.Paths.UnRegisterActionSpot(first);
    outside->Place = Cell::GetCell(3, 3, 0);
    net.Paths.RegisterActionSpot(outside);
    net.Spots.pop_back(); // The third goes without a word.
    EXPECT_EQ(net.Paths.GetActionSpots(), (ActionSpotList{second, outside}));
    EXPECT_EQ(tile->GetActionSpots(), (ActionSpotList{second, outside}));
}

TEST(PathManager, TheNearestSpotIsSoughtClockwiseRingByRing)
{
    struct DerivedSpot : PlainSpot {
        using PlainSpot::PlainSpot;
    };
    // Indexed by row, then column, with the visitor on the 0. The inner ring runs clockwise from
    // its upper left corner as 1 to 8, the outer one likewise as 9 to 24.
    constexpr int kTurns[5][5] = {
        {9, 10, 11, 12, 13}, {24, 1, 2, 3, 14}, {23, 8, 0, 4, 15}, {22, 7, 6, 5, 16}, {21, 20, 19, 18, 17}};
    PathNetwork net;
    const auto visitor = net.MakeEntity(2, 2);
    // Filling from the last cell to the first keeps the order of filing from giving the right
    // answer by chance. The derived spot on each cell must be passed over: if it matched, a cell
    // would turn up again once its plain spot is occupied.
    for (int i = 24; i >= 0; --i) {
        net.AddSpot<DerivedSpot>(i % 5, i / 5);
        net.AddSpot(i % 5, i / 5);
    }
    const auto nearest = [&](int range) {
        return net.Paths.GetNearestActionSpot<PlainSpot>(*visitor, visitor->Spatial->Cell(), range);
    };
    // The range is exclusive: 1 covers no ring at all and 2 covers the inner one, which is used up
    // after eight turns. The visitor's own cell is never offered, though asking for that cell
    // directly finds its spot.
    EXPECT_FALSE(nearest(1));
    for (int turn = 1; turn <= 24; ++turn) {
        EXPECT_EQ(static_cast<bool>(nearest(2)), turn <= 8);
        const auto spot = nearest(INT32_MAX);
        EXPECT_EQ(kTurns[spot->Place.Y()][spot->Place.X()], turn);
        spot->Occupy();
    }
    EXPECT_FALSE(nearest(INT32_MAX));
    EXPECT_TRUE(net.Paths.GetActionSpot<PlainSpot>(*visitor, 2, 2));
}

TEST(PathManager, ATileTakesItsRectangleAlongWhenItIsPutDown)
{
    PathNetwork net;
    const auto other = net.Add(12, 0);
    const auto tile = net.MakeEntity(0, 0, 4, 4);
    tile->AddModule(MakeRef<NavRectEntityModule>(net.Paths, *tile));
    const auto rect = net.RectAt(3, 3);
    EXPECT_TRUE(rect->StrollingArea);

    // While the tile is being placed its rectangle stays at the old cells. Setting it down at x =
    // 8 moves the same rectangle, which then ends at the edge of the one at 12 and becomes its
    // neighbour.
    tile->SetCurrentState(GameEntityState::Placing);
    tile->Spatial->MoveTo(Cell::GetCell(8, 0, 0));
    EXPECT_EQ(net.RectAt(3, 3), rect);
    tile->SetCurrentState(GameEntityState::Default);
    EXPECT_EQ(other->GetNeighbours(), NavRects{rect});

    tile->Dispose();
    EXPECT_FALSE(rect || other->HasNeighbour(NavDirection::Left));
}

TEST(PathManager, TheWalkableCellsOfAGateTurnWithItAndAreTheEntrance)
{
    const auto def = GameObjectDefinition::Read(resources::MakeXmlGraphSerializerFactory()->CreateSerializer(
        "gameobject",
        R"(<gameobject><walkableCells><rect x="1" y="0" width="1" height="2"/></walkableCells></gameobject>)"));
    PathNetwork net;
    const auto gate = net.MakeEntity(10, 20, 4, 2);
    gate->AddModule(MakeRef<NavRectsEntityModule>(net.Paths, *def, NavRectsEntityModule::Role::Entrance));
    EXPECT_TRUE(net.Paths.GetNavRects().empty());
    bool sawEntrance = false;
    // The callback looks at the entrance at the moment of the notice, so the entrance has to be in
    // place by the last notice after a change and gone by the last one after a removal.
    const auto token =
        net.Paths.RegisterForPathNetworkChanges([&] { sawEntrance = net.Paths.ParkEntrance.IsAlive(); });

    // Each row names the entrance cell first, then the other one. Cell (1, 0) of the 4 by 2 gate
    // at (10, 20) is (11, 20) unturned. At 90 degrees (x, y) becomes (y, 3 - x), here (0, 2),
    // which is (10, 22) on the grounds.
    const int cells[4][4] = {{11, 20, 11, 21}, {10, 22, 11, 22}, {12, 21, 12, 20}, {11, 21, 10, 21}};
    for (int turn = 0; turn < 4; ++turn) {
        SCOPED_TRACE(turn);
        gate->SetCurrentState(GameEntityState::Placing);
        gate->Spatial->SetRotation(static_cast<float>(90 * turn));
        gate->SetCurrentState(GameEntityState::Default);
        const auto [x, y, otherX, otherY] = cells[turn];
        ASSERT_EQ(net.Paths.GetNavRects().size(), 2u);
        EXPECT_TRUE(sawEntrance);
        EXPECT_EQ(net.Paths.ParkEntrance, net.RectAt(x, y));
        EXPECT_FALSE(net.RectAt(otherX, otherY)->StrollingArea);
    }

    const auto work = gate->GetModule<IConstructionStateListener>();
    work->OnConstructionStarted();
    EXPECT_TRUE(net.Paths.GetNavRects().empty() && !sawEntrance);
    work->OnConstructionFinished();
    EXPECT_TRUE(sawEntrance);
    gate->Dispose();
    EXPECT_TRUE(net.Paths.GetNavRects().empty() && !sawEntrance);
}

}
