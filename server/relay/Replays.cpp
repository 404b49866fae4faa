#include "engine/base/Json.h"
#include "model/match_flow/VOReplay.h"
#include "model/net/WebMessagePostData.h"
#include "model/online/RulesVersion.h"
#include "server/Method.h"
#include "server/relay/EventOrder.h"
#include "server/relay/StoredMatch.h"

#include <string>
#include <vector>

// What a club may see of the stored matches.
namespace server {
namespace {

using match_flow::VOReplay;

// Only a decided match counts as played. The events of a running one hold the plan that the relay keeps back.
const std::string kOfClub = "SELECT record, state, since FROM online_matches JOIN online_states ON game = id "
                            "WHERE (home = ?1 OR away = ?1) AND played = 1 AND rules = ?2 ";

// Older matches may hold more than one may today. A reply takes memory until it is read.
const std::string kIsSmall = "AND (SELECT sum(length(CAST(content AS BLOB))) FROM online_events "
                             "WHERE game = online_matches.id) <= ?4";

StoredMatch MatchIn(const Database::Rows& row)
{
    return {.Record = engine::FromJson<engine::Ref<match_flow::VOGame>>(row.Text(0)),
        .State = engine::FromJson<MatchState>(row.Text(1))};
}

VOReplay ReplayFor(const core::MongoId& club, const StoredMatch& match, const Database::Rows& row)
{
    return {*match.RecordFor(match.SideOf(club).value()), row.Integer(2), {}};
}

const Method kGetReplayListForUser("relay.getReplayListForUser", Method::Repeated::Anew, [](Call& call) {
    const core::MongoId club = call.LoadClub().User->Id;
    Database::Rows rows = call.Store.Tables().Find(kOfClub + "ORDER BY number DESC LIMIT ?3",
        {club.Value(), online::kRulesVersion, match_flow::kReplaysOfClub});
    std::vector<VOReplay> replays;
    while (rows.Next())
        replays.push_back(ReplayFor(club, MatchIn(rows), rows));
    return net::JsonOf(replays);
});

// An error would end the game, so whatever is not the club's to see is answered with null.
const Method kGetReplayById("relay.getReplayById", Method::Repeated::Anew, [](Call& call) {
    const core::MongoId club = call.LoadClub().User->Id;
    Database& tables = call.Store.Tables();
    Database::Rows rows = tables.Find(kOfClub + "AND id = ?3 " + kIsSmall,
        {club.Value(), online::kRulesVersion, call.Parameters[0].AsText(""), int64_t{2 * kMostContent}});
    if (!rows.Next())
        return engine::JsonText{"null"};
    const StoredMatch match = MatchIn(rows);
    VOReplay replay = ReplayFor(club, match, rows);
    replay.Events = match.Events(tables);
    return net::JsonOf(replay);
});

}
}
