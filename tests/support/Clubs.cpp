/*
 * Makes clubs and match reports for tests of rules, and moves a club's clock and level. The clock
 * is the club's own Now, which Wait moves on, so a test decides itself how much time has passed.
 */
#include "support/Clubs.h"

#include "engine/base/Files.h"
#include "model/app/LevelChanges.h"
#include "model/club/TeamRules.h"
#include "server/Club.h"
#include "server/GameData.h"

namespace test {

model::Club NewClub()
{
    // The templates are loaded at the first call and shared by later ones; the club is made anew.
    static const server::GameData data(engine::content::Folder().parent_path() / "data");
    model::Club club = server::NewClub(data);
    // No time has passed since the first footballer's last refill, so waits count from there.
    club.Now = Footballer(club, 0).LastStaminaRefill;
    return club;
}

match_flow::CreateOfflineGameResultCommand ReportOf(
    const model::Club& club, const core::MongoId& gameTemplate, int goals, int opponentGoals)
{
    using match_flow::Result;
    const Result winner = goals == opponentGoals ? Result::Draw
        : goals > opponentGoals                  ? Result::HomeWin
                                                 : Result::AwayWin;
    match_flow::CreateOfflineGameResultCommand report{
        .GameTemplateId = gameTemplate,
        .Outcome = {.GameId = core::MongoId::CreateNew(), .Winner = winner, .UserGoals = goals},
        .IsHomeTeam = true,
        .OpponentGoals = opponentGoals,
    };
    for (const auto& player : club::GetTeamPlayers(club))
        report.PlayerIds.push_back(player->Id);
    return report;
}

void Wait(model::Club& club, int64_t seconds) { club.Now = core::EpochTime(club.Now.ToLong() + seconds); }

void RaiseLevel(model::Club& club) { app::GrantXp(club, static_cast<int>(app::LevelOf(club).NextLevelXp)); }

}
