/*
 * Keeps online matches in SQLite tables, from the first insert to the verdict and for a while
 * after it. A match is spread over three tables: the row with its record, a small state, and one
 * row for each event. Insert writes the first two, SaveState and AddEvent add to a running match,
 * and MarkDecided closes it and prunes what both clubs have outgrown. AllUndecided rebuilds the
 * open matches from row and state, while Events reads the events on demand.
 */
#include "server/relay/StoredMatch.h"

#include "engine/base/Clock.h"
#include "engine/base/Json.h"
#include "engine/base/Table.h"
#include "model/match_flow/VOReplay.h"
#include "model/online/TurnPlans.h"
#include "server/Store.h"

#include <fmt/format.h>

namespace server {
namespace {

// The statements build on each other: the last one needs the table of the first, and its DEFAULT 0
// gives a value to rows that are already there. SQLite numbers a new row one above the largest
// number present, so a greater number means a newer match or event. Because of the trigger,
// deleting the row of a match is enough to clear its state and events too.
const Schema kMatches("online_matches",
    {
        "CREATE TABLE online_matches (number INTEGER PRIMARY KEY, id TEXT UNIQUE, room TEXT, home TEXT, "
        "away TEXT, rules TEXT, since INTEGER, record TEXT, decided INTEGER)",
        "CREATE INDEX online_matches_at_home ON online_matches (home)",
        "CREATE INDEX online_matches_away ON online_matches (away)",
        // The state changes with every acknowledgement, so it lies apart from the large record.
        "CREATE TABLE online_states (game TEXT PRIMARY KEY, state TEXT) WITHOUT ROWID",
        "CREATE TABLE online_events (number INTEGER PRIMARY KEY, game TEXT, side INTEGER, code INTEGER, "
        "id INTEGER, content TEXT)",
        "CREATE INDEX online_events_of_game ON online_events (game)",
        "CREATE TRIGGER online_match_goes_whole AFTER DELETE ON online_matches BEGIN "
        "DELETE FROM online_states WHERE game = old.id; DELETE FROM online_events WHERE game = old.id; END",
        // It is set at the verdict of a match that has had an executed turn.
        "ALTER TABLE online_matches ADD COLUMN played INTEGER DEFAULT 0",
    });

// Returns the condition under which the club in that column has no more use for the match `old`. A played one
// is a replay until enough newer ones follow. Any other only tells the last opponent.
std::string IsOutdatedFor(const char* column)
{
    // A played match is weighed against newer played ones, an unplayed match against every newer
    // decided one, because played is 0 or 1 and is compared with >=. For example, of two unplayed
    // matches 4 and 7 of a club, number 4 finds one newer match and so reaches its limit of 1,
    // while number 7 finds none and stays.
    return fmt::format("(SELECT count(*) FROM online_matches WHERE (home = old.{0} OR away = old.{0}) "
                       "AND decided = 1 AND number > old.number AND played >= old.played) "
                       ">= iif(old.played, {1}, 1)",
        column, match_flow::kReplaysOfClub);
}

// Deletes those matches of two clubs that neither of their sides needs any more.
void Prune(Database& tables, const core::MongoId& one, const core::MongoId& other)
{
    // One row serves two clubs, so both conditions must hold: a match stays while either side
    // still needs it. The numbered parameters let two values fill four places.
    tables.Run("DELETE FROM online_matches WHERE number IN (SELECT number FROM online_matches AS old "
               "WHERE (home IN (?1, ?2) OR away IN (?1, ?2)) AND decided = 1 AND "
            + IsOutdatedFor("home") + " AND " + IsOutdatedFor("away") + ")",
        {one.Value(), other.Value()});
}

}

const engine::Table MatchSide::kTable = engine::Describe<MatchSide>("MatchSide",
    {
        {"template_id", &MatchSide::TemplateId},
        {"rating", &MatchSide::Rating},
        {"acknowledged", &MatchSide::Acknowledged},
        {"reported", &MatchSide::HasReported},
        {"experience", &MatchSide::Experience},
        {"gone", &MatchSide::IsGone},
        {"fell_silent", &MatchSide::FellSilent},
    });

const engine::Table MatchState::kTable = engine::Describe<MatchState>("OnlineMatchState",
    {
        {"sides", &MatchState::Sides},
        {"first_to_forfeit", &MatchState::FirstToForfeit},
        {"first_to_end", &MatchState::FirstToEnd},
    });

std::optional<int> StoredMatch::SideOf(const core::MongoId& club) const
{
    for (const int side : {0, 1}) {
        if (ClubOf(side) == club)
            return side;
    }
    return {};
}

engine::Ref<match_flow::VOGame> StoredMatch::RecordFor(int side) const
{
    // The copy keeps the other template out of Record. A side that State does not hold makes at()
    // throw.
    const auto record = engine::MakeRef<match_flow::VOGame>(*Record);
    record->GameTemplateId = State.Sides.at(side).TemplateId;
    return record;
}

void StoredMatch::Insert(Database& tables) const
{
    // The columns home and away repeat ids from the record, so that queries can find a club
    // without opening the JSON. The time is cut to whole seconds, and played is left to its
    // default of 0.
    tables.Run("INSERT INTO online_matches (id, room, home, away, rules, since, record, decided) "
               "VALUES (?, ?, ?, ?, ?, ?, ?, 0)",
        {Record->Id.Value(), Room, ClubOf(0).Value(), ClubOf(1).Value(), Rules,
            engine::Clock::Current().UnixMilliseconds() / 1000, engine::ToJson(Record)});
    // AllUndecided joins the two tables, so a match without a row for its state would not be read
    // back.
    SaveState(tables);
}

void StoredMatch::SaveState(Database& tables) const
{
    // The match is the primary key here, so a later state takes the place of the earlier one.
    tables.Run(
        "INSERT OR REPLACE INTO online_states VALUES (?, ?)", {Record->Id.Value(), engine::ToJson(State)});
}

void StoredMatch::AddEvent(Database& tables, int side, const online::RelayEventStruct& event) const
{
    tables.Run("INSERT INTO online_events (game, side, code, id, content) VALUES (?, ?, ?, ?, ?)",
        {Record->Id.Value(), side, static_cast<int>(event.EventCode), event.Id, event.Content.Text});
}

std::vector<online::RelayEventStruct> StoredMatch::Events(Database& tables) const
{
    std::vector<online::RelayEventStruct> events;
    Database::Rows rows =
        tables.Find("SELECT side, code, id, content FROM online_events WHERE game = ? ORDER BY number",
            {Record->Id.Value()});
    while (rows.Next()) {
        const auto side = static_cast<int>(rows.Integer(0));
        // The table stores the side as 0 or 1, but the event gets it counted from 1: an event of
        // the away side carries 2 and the id of the away club.
        events.push_back({static_cast<online::EventCode>(rows.Integer(1)), static_cast<int>(rows.Integer(2)),
            {rows.Text(3)}, side + 1, ClubOf(side)});
    }
    return events;
}

void StoredMatch::MarkDecided(Database& tables) const
{
    // The events must be stored before this call, since they decide whether the match counts as
    // played.
    const int played = online::PlansOfTurns(*Record, Events(tables)).empty() ? 0 : 1;
    tables.Run(
        "UPDATE online_matches SET decided = 1, played = ? WHERE id = ?", {played, Record->Id.Value()});
    // The update has to come first: Prune counts decided matches, and this one may be what pushes
    // an older one out.
    Prune(tables, ClubOf(0), ClubOf(1));
}

void StoredMatch::Delete(Database& tables) const
{
    tables.Run("DELETE FROM online_matches WHERE id = ?", {Record->Id.Value()});
}

std::vector<StoredMatch> StoredMatch::AllUndecided(Database& tables)
{
    std::vector<StoredMatch> matches;
    Database::Rows rows = tables.Find("SELECT room, rules, record, state FROM online_matches "
                                      "JOIN online_states ON game = id WHERE decided = 0 ORDER BY number");
    while (rows.Next())
        matches.push_back(
            {rows.Text(0), rows.Text(1), engine::FromJson<engine::Ref<match_flow::VOGame>>(rows.Text(2)),
                engine::FromJson<MatchState>(rows.Text(3))});
    return matches;
}

core::MongoId StoredMatch::LastOpponentOf(Database& tables, const core::MongoId& club)
{
    // The newest decided match of a club has no newer one to count, so even an unplayed one
    // survives Prune at least until the next verdict. Without a row the id is made from an empty
    // string.
    Database::Rows rows =
        tables.Find("SELECT iif(home = ?1, away, home) FROM online_matches "
                    "WHERE (home = ?1 OR away = ?1) AND decided = 1 ORDER BY number DESC LIMIT 1",
            {club.Value()});
    return rows.Next() ? rows.Text(0) : std::string();
}

bool StoredMatch::HaveFinishedOne(Database& tables, const core::MongoId& one, const core::MongoId& other)
{
    // Both lists hold both clubs, so it does not matter who was at home. MarkDecided sets played
    // together with decided, which makes a test for decided needless.
    return tables.Number("SELECT count(*) FROM online_matches WHERE home IN (?1, ?2) AND away IN (?1, ?2) "
                         "AND played = 1",
               {one.Value(), other.Value()})
        > 0;
}

}
