/*
 * Turns the verdict on an online match into one result for each club. StoreResults lets ResultFor
 * build the result from the view of each side, adds it to the club and saves the club, then closes
 * the match. Verdict::Against supplies the score when a side is at fault.
 */
#include "server/relay/Verdict.h"

#include "model/match_flow/ResultChanges.h"
#include "model/online/RatingRules.h"
#include "server/Store.h"

namespace server {
namespace {

constexpr int kGoalsOfForfeit = 2;

match_flow::VOGameReward ResultFor(int side, const StoredMatch& match, const Verdict& verdict)
{
    using match_flow::Result;
    const MatchSide& own = match.State.Sides[side];
    const MatchSide& other = match.State.Sides[OtherSide(side)];
    // The outcome is told from the home side for both clubs. With side 0 at fault the goals are
    // 0:2, so lead is -2 and both get AwayWin.
    const int lead = verdict.Goals[0] - verdict.Goals[1];
    match_flow::VOGameReward result{
        .Id = core::MongoId::CreateNew(), // A game could forge a result under the id of the match.
        .GameId = match.Record->Id,
        .GameTemplateId = own.TemplateId,
        .Result = lead > 0 ? Result::HomeWin
            : lead < 0     ? Result::AwayWin
                           : Result::Draw,
        .IsHomeTeam = side == 0,
        .BonusPlayerXp = own.Experience,
        .OpponentElo = other.Rating,
        .ScoredGoals = verdict.Goals[side],
        .OpponentGoals = verdict.Goals[OtherSide(side)],
        .UserLeft = verdict.AtFault == side,
    };
    for (const engine::Ref<club::VOPlayer>& player : match.Record->Teams[side]->Players)
        result.UsedPlayerIds.push_back(player->Id);
    // Both ratings date from before the match, so it does not matter which side is handled first.
    result.OwnEloChange = online::RatingChange(own.Rating, other.Rating,
        result.IsDraw()      ? 0.5
            : result.IsWon() ? 1
                             : 0);
    return result;
}

}

Verdict Verdict::Against(int side)
{
    Verdict verdict{.AtFault = side};
    verdict.Goals[OtherSide(side)] = kGoalsOfForfeit;
    return verdict;
}

void StoreResults(Store& store, const StoredMatch& match, const Verdict& verdict)
{
    for (const int side : {0, 1}) {
        // A club that cannot be loaded is passed over, and the other one still gets its result.
        if (std::optional<Club> club = store.Load(match.ClubOf(side).Value())) {
            match_flow::KeepResult(
                *club, engine::MakeRef<match_flow::VOGameReward>(ResultFor(side, match, verdict)));
            store.Save(std::move(*club));
        }
    }
    // This comes last, so the match counts as undecided until both clubs have been handled.
    match.MarkDecided(store.Tables());
}

}
