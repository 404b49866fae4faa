/*
 * Checks the developer page for teams, during a match and outside one. In the match it switches
 * the computer off, sets the stats of the ball holder and shows the debug slots. Outside it grants
 * experience, and the club is compared with a copy made before. Both tests look at what must stay
 * untouched as well as at what changes.
 */
#include "engine/canvas/Label.h"
#include "match/opponent/GameKI.h"
#include "match_flow/MatchByHand.h"
#include "model/club/TeamRules.h"
#include "support/Developer.h"

#include <gtest/gtest.h>

namespace devtools {
namespace {

TEST(TeamDebugMode, SetsPossibleStatsOnACopyOfTheBallHolder)
{
    test::MatchByHand game;
    app::Launch::Current.IsDevelopment = true;
    game.Add("Tools + DebugView");
    test::Developer developer(game, game.Hand);
    developer.OpenPage("Team");
    // No match has started, so there is no ball holder and the button cannot be used.
    EXPECT_TRUE(developer.IsPale("Set"));

    const auto computer = engine::MakeRef<match::GameKI>(3, 1);
    game.Start(test::MatchByHand::Seat::Home, computer);
    developer.Press("AI Enabled: True");
    EXPECT_TRUE(computer->Disabled());
    game.GiveBall(game.Own(3), {41, 38});
    // Taken before anything is set, so that it still refers to the club's own footballer
    // afterwards.
    const engine::Ref<club::VOPlayer> own = game.Own(3).Data().Player;
    own->StatLimits = {{club::PlayerStat::Pace, 5}, {club::PlayerStat::Stamina, 9}};
    const auto before = own->Stats;
    // Only the first text is accepted. The others are empty, have a letter at the end, are
    // negative or too high, or do not fit into 32 bits. Each must leave the 7 in place. Since the
    // limit for pace is 5, the 7 also shows that a limit does not cap the value.
    for (const char* const level : {"7", "", "5x", "-1", "11", "99999999999"}) {
        developer.Write("Set Player stats to: ", level);
        developer.Press("Set");
        for (const auto& [stat, limit] : own->StatLimits)
            EXPECT_EQ(game.Own(3).Stat(stat), 7) << level;
    }
    // The footballer in the club keeps his stats; only the one on the pitch has changed.
    EXPECT_EQ(own->Stats, before);

    game.Hand.Press(engine::Key::F11);
    game.Hand.Click(game.Control("Buttons/Players"));
    developer.OpenPage("Team");
    developer.Press("Show Debug Stats");
    game.Frames(10);
    EXPECT_EQ(game.Runtime.FindObject("DebugSlots")->GetAllBelow<engine::Label>().size(), 12U * 8);
    game.Picture("debug_team");
}

TEST(TeamDebugMode, ExperienceGoesToTheLineupOnBothSides)
{
    test::LocalGame game(test::MakePatientTransport, test::LocalGame::Run::Development);
    test::Hand hand(game);
    test::Developer developer(game, hand);
    // A deep copy is needed, because the records are shared and the old values would otherwise
    // change along with the new.
    const auto before = engine::DeepClone(game.Club().User);
    developer.OpenPage("Team");
    developer.Press("Grant 1000xp to Team Players");
    for (size_t i = 0; i < before->Players.size(); ++i) {
        const club::VOPlayer& player = *game.Club().User->Players[i];
        const bool plays = club::GetTeamSlot(game.Club(), player.Id) != nullptr;
        // Comparing two truth values checks both directions: whoever has a team slot gains, and
        // whoever has none does not. Experience goes on growing across a new level.
        EXPECT_EQ(player.Xp > before->Players[i]->Xp, plays);
        EXPECT_EQ(player.Level > before->Players[i]->Level, plays);
    }
    game.ExpectSameOnServer();
}

}
}
