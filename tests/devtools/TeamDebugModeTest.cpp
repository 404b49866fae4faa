#include "devtools/TeamDebugMode.h"

#include "engine/canvas/Label.h"
#include "engine/overlay/Overlay.h"
#include "match/opponent/GameKI.h"
#include "match_flow/MatchByHand.h"
#include "match_flow/planning/PlayerStatSlotAssigner.h"
#include "model/club/TeamRules.h"
#include "ui/LoadingScreenMessages.h"

#include <gtest/gtest.h>

namespace devtools {
namespace {

TEST(TeamDebugMode, SetsTheStatsOfTheBallHolderOnlyToAPossibleNumber)
{
    test::MatchByHand game;
    TeamDebugMode mode;
    mode.StatLevel = "7";
    mode.SetStats(); // There is no match yet.
    EXPECT_FALSE(mode.Computer());

    const auto computer = engine::MakeRef<match::GameKI>(3, 1);
    game.Start(test::MatchByHand::Seat::Home, computer);
    EXPECT_EQ(mode.Computer(), computer.Get());
    game.GiveBall(game.Own(3), {0, 0});
    club::VOPlayer& holder = *game.Own(3).Data().Player;
    holder.StatLimits = {{club::PlayerStat::Pace, 5}, {club::PlayerStat::Stamina, 9}};
    for (const char* const level : {"7", "", "5x", "-1", "11", "99999999999"}) {
        mode.StatLevel = level;
        mode.SetStats();
        for (const auto& [stat, limit] : holder.StatLimits)
            EXPECT_EQ(holder.Stats.at(stat), 7) << level;
    }
}

TEST(TeamDebugMode, ItsPanelComesOnlyInADevelopmentRunAndDrawsOverAMatch)
{
    test::MatchByHand game;
    game.Start(test::MatchByHand::Seat::Home, engine::MakeRef<match::GameKI>(3, 1));
    const auto scene = engine::Prefab::Load("scenes/team_tools");
    for (const bool isDevelopment : {false, true}) {
        app::Launch::Current.IsDevelopment = isDevelopment;
        engine::Instantiate(*scene->Template().FindChild("Tools"), game.Runtime.Root());
        game.Get<core::IMessageBus>()->Publish(ui::LoadingScreenHiddenMessage{{this}});
        ASSERT_EQ(engine::Overlay::Find() != nullptr, isDevelopment);
    }
    game.Hand.Click(game.Control("Buttons/Players"));
    game.Runtime.FindFirst<match_flow::PlayerStatSlotAssigner>()->SetEnableDebugVisualization(true);
    game.Frames(10);
    EXPECT_EQ(game.Runtime.FindObject("DebugSlots")->GetAllBelow<engine::Label>().size(), 12U * 8);
    game.Picture("team_tools");
    game.Hand.Press(engine::Key::F2);
    EXPECT_FALSE(engine::Overlay::Find()->IsShown());
}

TEST(TeamDebugMode, ExperienceGoesToTheLineupOnBothSides)
{
    test::LocalGame game(test::MakePatientTransport, test::LocalGame::Run::Development);
    const auto before = engine::DeepClone(game.Club().User);
    TeamDebugMode().GrantTeamXp();
    for (size_t i = 0; i < before->Players.size(); ++i) {
        const club::VOPlayer& player = *game.Club().User->Players[i];
        const bool plays = club::GetTeamSlot(game.Club(), player.Id) != nullptr;
        EXPECT_EQ(player.Xp > before->Players[i]->Xp, plays);
        EXPECT_EQ(player.Level > before->Players[i]->Level, plays);
    }
    game.ExpectSameOnServer();
}

}
}
