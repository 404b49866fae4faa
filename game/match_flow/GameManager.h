#pragma once

#include "core/Services.h"
#include "engine/base/Enum.h"
#include "engine/base/Ref.h"
#include "model/core/MongoId.h"

#include <vector>

namespace match_flow {

NAMED_ENUM(GameType, Offline, QuickMatch, League)

// A kind of match that can be played.
class IGameTemplate {
public:
    virtual ~IGameTemplate() = default;
    virtual core::MongoId Id() const = 0;
    virtual GameType Type() const = 0;
};

class IGame; // a match

// Whom a match is played against: somebody else, the computer, or nobody who minds.
NAMED_ENUM(Opposition, Online, Offline, Tutorial)

// Finds, starts and ends the player's matches.
class IGameManager : public core::IService {
public:
    virtual const std::vector<engine::Ref<IGameTemplate>>& GameTemplates() const = 0;
    virtual void ShowMatchMakingWindow(
        const engine::Ref<IGameTemplate>& gameTemplate, Opposition against) = 0;
    virtual void SearchMatch(const engine::Ref<IGameTemplate>& gameTemplate, Opposition against) = 0;
    virtual engine::Ref<IGame> GetCurrentGame() const = 0; // empty when none is played

    // Empty when there is none.
    engine::Ref<IGameTemplate> FirstTemplate(GameType type) const
    {
        for (const engine::Ref<IGameTemplate>& gameTemplate : GameTemplates()) {
            if (gameTemplate->Type() == type)
                return gameTemplate;
        }
        return {};
    }
};

}
