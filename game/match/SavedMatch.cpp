#include "match/SavedMatch.h"

#include "engine/base/Json.h"
#include "engine/base/Table.h"
#include "match/actions/ActionLists.h"
#include "model/match_flow/VOGame.h"

namespace match {
namespace {

class RecordedSide final : public IGameKI {
public:
    explicit RecordedSide(std::vector<TurnRecord> turns)
        : _turns(std::move(turns))
    {
    }

    Actions CreateOpponentActions(Game& game, const GameTeam& side) override
    {
        if (game.History().size() >= _turns.size())
            return {};
        const TurnRecord& turn = _turns[game.History().size()];
        game.Pitch().Random.SkipTo(turn.DrawsAtStart);
        return ReadActions(game, side.IsHomeTeam ? turn.HomeActions : turn.AwayActions);
    }

private:
    std::vector<TurnRecord> _turns;
};

}

const engine::Table TurnRecord::kTable = engine::Describe<TurnRecord>("TurnRecord",
    {
        {"home", &TurnRecord::HomeActions},
        {"away", &TurnRecord::AwayActions},
        {"draws_at_start", &TurnRecord::DrawsAtStart},
        {"steps", &TurnRecord::Steps},
        {"draws", &TurnRecord::Draws},
        {"hash", &TurnRecord::Hash},
    });

const engine::Table SavedMatch::kTable = engine::Describe<SavedMatch>("SavedMatch",
    {
        {"user_id", &SavedMatch::UserId},
        {"game", &SavedMatch::Record},
        {"turns", &SavedMatch::Turns},
    });

std::string WriteMatch(const Game& game)
{
    return engine::ToJson(SavedMatch{game.UserTeam().UserId(), game.Record(), game.History()});
}

SavedMatch ReadMatch(std::string_view text)
{
    SavedMatch saved = engine::FromJson<SavedMatch>(text);
    if (!saved.Record)
        throw engine::JsonError("the text is no saved match");
    saved.Record->IsOffline = true;
    return saved;
}

engine::Ref<IGameKI> MakeRecordedSide(std::vector<TurnRecord> turns)
{
    return engine::MakeRef<RecordedSide>(std::move(turns));
}

}
