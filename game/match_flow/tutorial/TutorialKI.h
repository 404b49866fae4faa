#pragma once

#include "match/IGameKI.h"

namespace match_flow {

// The opponent of the lesson, whose runs are always the same and always come too late.
class TutorialKI final : public match::IGameKI {
public:
    match::Actions CreateOpponentActions(match::Game& game, const match::GameTeam& side) override;
};

}
