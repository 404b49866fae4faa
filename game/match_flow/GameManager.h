#pragma once

#include "core/MessageBus.h"
#include "core/Services.h"
#include "engine/base/Enum.h"
#include "engine/base/Ref.h"
#include "model/match_flow/GameType.h"

#include <memory>
#include <vector>

namespace club {
struct VOGameTeam;
}
namespace match {
class Game;
class IGameKI;
}
namespace net {
class IChanges;
}

namespace match_flow {

class Replay;
struct VOGame;
struct VOGameTemplate;

// Whom a match is played against: somebody else or the computer.
NAMED_ENUM(Opposition, Online, Offline)

// A match has been made and waits for StartGame.
struct OpponentFoundMessage : core::MessageBase {
    engine::Ref<club::VOGameTeam> OpponentTeam;
};

// Asks the player whether he gives up the current match.
struct AskToConcedeMessage : core::MessageBase { };

// Owns the match in progress and gives it its fixed steps.
class IGameManager : public core::IService {
public:
    bool DebuggingOfflineOverride = false; // For developers: every search gets the computer at once.

    virtual const std::vector<engine::Ref<VOGameTemplate>>& GameTemplates() const = 0;
    engine::Ref<VOGameTemplate> FirstTemplate(GameType type) const; // Empty when there is none.

    virtual void ShowMatchMakingWindow(
        const engine::Ref<VOGameTemplate>& gameTemplate, Opposition against) = 0;
    // Makes a match of that kind the current one: against the computer at once, online when the search ends.
    virtual void SearchMatch(const engine::Ref<VOGameTemplate>& gameTemplate, Opposition against) = 0;
    // Makes the lesson the current match and starts it. Without a training to borrow, the main window opens.
    virtual void StartTutorial() = 0;
    // Makes a replay of that record the current match. Returns an empty one where SetGame would refuse.
    virtual engine::Ref<Replay> CreateReplayGame(const VOGame& record) = 0;
    // Ends the search and the connection, and forgets a match that has not started.
    virtual void AbortSearchingMatch() = 0;
    // Fetches the record of the match in the relay's room and makes it the current match, once for each room.
    virtual void RetrieveGame() = 0;
    // Makes the match of that record the current one, in place of any other. A record that cannot be played
    // is reported, and the player returns to the menu.
    virtual void SetGame(const engine::Ref<VOGame>& record, const engine::Ref<match::IGameKI>& opponent) = 0;

    // Returns an empty one before a match is made and after its whistle.
    virtual engine::Ref<match::Game> GetCurrentGame() const = 0;
    // These do nothing without a current match.
    virtual void StartGame() = 0;
    virtual void EndOwnTurn() = 0;
    virtual void ConcedeGame() = 0;
    // Writes the turns so far to last_match.json, because the program ends.
    virtual void SaveGame() const = 0;
};

std::unique_ptr<IGameManager> MakeGameManager(core::Service<core::IMessageBus>, core::Service<net::IChanges>);

}
