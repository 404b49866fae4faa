#include "server/relay/StoredMatch.h"

#include "engine/base/Clock.h"
#include "engine/base/Json.h"
#include "engine/base/Table.h"
#include "server/Store.h"

namespace server {
namespace {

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
    });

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
    const auto record = engine::MakeRef<match_flow::VOGame>(*Record);
    record->GameTemplateId = State.Sides.at(side).TemplateId;
    return record;
}

void StoredMatch::Insert(Database& tables) const
{
    tables.Run("INSERT INTO online_matches (id, room, home, away, rules, since, record, decided) "
               "VALUES (?, ?, ?, ?, ?, ?, ?, 0)",
        {Record->Id.Value(), Room, ClubOf(0).Value(), ClubOf(1).Value(), Rules,
            engine::Clock::Current().UnixMilliseconds() / 1000, engine::ToJson(Record)});
    SaveState(tables);
}

void StoredMatch::SaveState(Database& tables) const
{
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
        events.push_back({static_cast<online::EventCode>(rows.Integer(1)), static_cast<int>(rows.Integer(2)),
            {rows.Text(3)}, side + 1, ClubOf(side)});
    }
    return events;
}

void StoredMatch::MarkDecided(Database& tables) const
{
    tables.Run("UPDATE online_matches SET decided = 1 WHERE id = ?", {Record->Id.Value()});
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
    Database::Rows rows =
        tables.Find("SELECT iif(home = ?1, away, home) FROM online_matches "
                    "WHERE (home = ?1 OR away = ?1) AND decided = 1 ORDER BY number DESC LIMIT 1",
            {club.Value()});
    return rows.Next() ? rows.Text(0) : std::string();
}

}
