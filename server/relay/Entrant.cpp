#include "server/relay/Entrant.h"

#include "model/club/LeagueRules.h"
#include "model/club/TeamRules.h"
#include "model/match_flow/ResultChanges.h"
#include "model/online/RulesVersion.h"
#include "server/GameData.h"
#include "server/Store.h"

#include <algorithm>
#include <random>
#include <set>

namespace server {
namespace {

using match_flow::GameType;

// Returns an empty text when nothing keeps the club from such a match.
std::string ObstacleOf(const Club& club, const engine::Ref<match_flow::VOGameTemplate>& kind)
{
    if (!kind || kind->Type == GameType::Offline)
        return "no such match is played online";
    const auto isFit = [&](const auto& player) {
        return club::ObstacleOf(club, *player) == club::Obstacle::None;
    };
    if (!club::IsLineupComplete(club) || !std::ranges::all_of(club::GetTeamPlayers(club), isFit))
        return "the club has no six fit footballers";
    if (economy::CheckPrice(club, kind->Price) != economy::PaymentFailure::None)
        return "the club cannot pay the stake";
    const auto league = engine::RefCast<club::VOLeagueTemplate>(kind);
    if (league && !club::HasMatchLeft(club, *league))
        return "the club has no match left in this league";
    // A result whose kind of match no longer exists cannot be collected.
    const auto waits = [&](const auto& result) {
        return !result->IsOfflineGame && !result->IsCollected
            && core::FindById(club.Templates->Games, result->GameTemplateId);
    };
    if (std::ranges::any_of(club.Results, waits))
        return "the club has not collected its last result";
    return {};
}

}

Entrant EntrantOf(Store& store, const GameData& data, const core::MongoId& id,
    const core::MongoId& templateId, Entering entering)
{
    std::optional<Club> club = store.Load(id.Value());
    if (!club)
        return {.Obstacle = "the club does not exist"};
    club->Templates = data.Templates();
    club->Now = core::EpochTime::NOW();
    engine::Ref<match_flow::VOGameTemplate> kind = core::FindById(club->Templates->Games, templateId);
    if (entering == Entering::OwnLeague && kind && kind->Type == GameType::League)
        kind = club::GetUserLeagueTemplate(*club);
    if (const std::string obstacle = ObstacleOf(*club, kind); !obstacle.empty())
        return {.Obstacle = obstacle};
    const match_flow::VOElo elo = match_flow::RatingOf(*club, kind->Id);
    return {.Template = kind,
        .Team = club::GameTeamOf(*club),
        .Rating = {elo.Rating, elo.RatingVolatility, elo.RatingDeviation}};
}

bool HaveSameRules(const match_flow::VOGameTemplate& one, const match_flow::VOGameTemplate& other)
{
    return one.Id == other.Id
        || (one.Type == GameType::League && other.Type == GameType::League
            && one.RequiredGoals == other.RequiredGoals && one.GameTime == other.GameTime
            && one.TurnTime == other.TurnTime);
}

bool CanMeet(const Entrant& home, const Entrant& away)
{
    if (!home.Obstacle.empty() || !away.Obstacle.empty() || !HaveSameRules(*home.Template, *away.Template))
        return false;
    std::set<core::MongoId> ids;
    const auto isNew = [&](const engine::Ref<club::VOPlayer>& player) {
        return ids.insert(player->Id).second;
    };
    return std::ranges::all_of(home.Team->Players, isNew) && std::ranges::all_of(away.Team->Players, isNew);
}

StoredMatch MatchBetween(const Entrant& home, const Entrant& away, const std::string& room)
{
    StoredMatch match{.Room = room,
        .Rules = std::string(online::kRulesVersion),
        .Record = engine::MakeRef<match_flow::VOGame>(match_flow::VOGame{
            .Id = core::MongoId::CreateNew(),
            .GameTemplateId = home.Template->Id,
            .Teams = {home.Team, away.Team},
            .RandomSeed = static_cast<int>(std::random_device()() >> 1),
        })};
    for (const Entrant* side : {&home, &away})
        match.State.Sides.push_back({.TemplateId = side->Template->Id, .Rating = side->Rating});
    return match;
}

}
