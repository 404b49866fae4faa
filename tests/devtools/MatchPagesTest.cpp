/*
 * Drives matches and a local game by hand and checks what the developer pages and debug messages
 * tell about them. The first two tests change a position or kick the ball, let the match go on,
 * and compare what is reported with what was done. The third adds two navigation areas, has their
 * marks shaped into a mesh and counts the colours in it.
 */
#include "engine/draw/Camera.h"
#include "engine/overlay/Marks.h"
#include "engine/physics/FixedForms.h"
#include "match/GenerateKey.h"
#include "match/actions/DebugBallInputMessage.h"
#include "match_flow/MatchByHand.h"
#include "park/InstanceManager.h"
#include "park/paths/PathManager.h"
#include "support/Developer.h"

#include <gtest/gtest.h>

namespace devtools {
namespace {

using test::Developer;

TEST(MatchPages, TheAwaySideIsNumberedFirstAndAKeyFollowsTheSmallestMove)
{
    test::MatchByHand game;
    game.Add("Tools + DebugView");
    game.Start(test::MatchByHand::Seat::Home);
    Developer(game, game.Hand).OpenPage("Fixed-point Physics");
    match::FixedPointPositionModule& keeper = game.Own(0).Transform();
    // The local side sits at home, yet its first footballer has number 6, so the lower numbers
    // belong to the other side.
    const std::string key = Developer::LabelAfter("Player 6 Position: ");
    EXPECT_EQ(key, match::GenerateKey(keeper.Position()));
    // One raw unit is the smallest step of the fixed-point type. A key made from rounded
    // coordinates would stay the same here.
    keeper.SetPosition(keeper.Position() + engine::FixedVector2{engine::Fixed::FromRaw(1), 0});
    game.Frames(1);
    EXPECT_NE(Developer::LabelAfter("Player 6 Position: "), key);
}

TEST(MatchPages, EachTurnTellsItsFirstKick)
{
    test::MatchByHand game;
    game.Start();
    std::vector<bool> hadKick;
    const engine::Subscription hearing =
        game.Get<core::IMessageBus>()->Subscribe<match::DebugBallInputMessage>(
            [&](auto& message) { hadKick.push_back(static_cast<bool>(message.Input)); });
    // Nobody has kicked in this turn, so its message carries an empty Input and gives the false.
    // The drag below gives the true.
    game.Match->EndOwnTurn();
    game.WaitForPlanning();
    game.GiveBall(game.Own(3), {41, 36});
    game.DragBall(game.Own(3), {44, 33});
    game.Hand.Up();
    game.Match->EndOwnTurn();
    EXPECT_EQ(hadKick, (std::vector{false, true}));
}

TEST(MatchPages, ThePathsAreRedWhereTheyEnd)
{
    test::LocalGame game(test::MakePatientTransport, test::LocalGame::Run::Development);
    test::Hand hand(game);
    game.Get<park::IInstanceManager>()->Current().PathManager->AddNavRects(
        {engine::MakeRef<park::NavRect>(4, 7, 3, 2, true), engine::MakeRef<park::NavRect>(4, 5, 3, 2, true)});
    Developer(game, hand).OpenPage("PathNetwork");
    engine::Mesh marks;
    game.Runtime.FindFirst<engine::MarksRenderer>()->Shape(*game.Runtime.FindFirst<engine::Camera>(), marks);
    const auto red =
        std::ranges::count_if(marks.Vertices, [](auto& vertex) { return vertex.Colour.R == 255; });
    // Six edges are red. Two edges and two arrows of three lines are green.
    EXPECT_GT(red, 0);
    // Fourteen lines are drawn, six of them red and eight green. Comparing the products leaves
    // open how many vertices a line has: with four, 24 * 14 equals 56 * 6. An empty mesh would
    // pass as well, hence the check above.
    EXPECT_EQ(red * 14, std::ssize(marks.Vertices) * 6);
}

}
}
