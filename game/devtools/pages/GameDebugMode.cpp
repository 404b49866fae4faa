#include "devtools/pages/RunningGame.h"
#include "devtools/view/AbstractDebugMode.h"
#include "match/Game.h"
#include "match_flow/GameManager.h"

#include <fmt/format.h>

namespace devtools {
namespace {

// Decides a match against the computer, and shows the hash by which two games of one match are compared.
class GameDebugMode final : public AbstractDebugMode {
public:
    GameDebugMode()
        : AbstractDebugMode("Game", "Debug Game", 100)
    {
    }

private:
    void PrintScrollViewContent() override
    {
        PrintMatch();
        const bool isOffline = _gameManager.Ensured() && _gameManager->DebuggingOfflineOverride;
        if (WideButton(
                std::string("Override MM to be offline: ") + TrueOrFalse(isOffline), _gameManager.Ensured()))
            _gameManager->DebuggingOfflineOverride = !isOffline;
    }

    static void PrintMatch()
    {
        const engine::Ref<match::Game> game = RunningMatch();
        if (!game || !game->IsInitialized()) {
            overlay::Label("No match is running.");
            return;
        }
        if (game->IsOffline()) {
            if (WideButton("Score goal", game->TurnActive()))
                LetIn(*game, game->OpponentTeam());
            if (WideButton("Concede goal", game->TurnActive()))
                LetIn(*game, game->UserTeam());
        }
        overlay::Label(fmt::format("Hashcode for Gamestate: {:X}", game->GetEntitiesHashCode()));
    }

    // A goal counts only while a turn is executed.
    static void LetIn(match::Game& game, match::GameTeam& team)
    {
        game.EndOwnTurn();
        game.GoalConceded(team);
    }

    core::EnsuredService<match_flow::IGameManager> _gameManager;
};

const RegisteredPage<GameDebugMode> kPage(PagePlace::Game);

}
}
