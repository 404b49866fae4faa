#pragma once

#include "match/Game.h"
#include "support/TemporaryFolder.h"
#include "support/Visitor.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>

namespace test {

class Rival;

// Two whole games on one server. The host's runs in the test's process beside the server, and the guest's in
// a process of its own. Neither clock gets more than a moment ahead of the other, and the server's follows.
class TwoGames {
public:
    using Script = std::function<void(Rival&)>;

    // Duels and league matches last so many turns at most.
    explicit TwoGames(int turns = 26, LocalGame::Run run = LocalGame::Run::Normal);
    ~TwoGames();

    // Both games run this script from their main windows on. A failure of either fails the test.
    void Play(const Script& script);
    // Starts the guest's game once more afterwards, alone and in the test's process.
    void RestartGuest(const Script& script);

    // These two are for the host's script.
    void StopServer() { _server.reset(); }
    void StartServer();

private:
    friend class Rival;
    struct Shared;

    void Run(int side, const Script& script);
    void KeepPace(int side);
    bool HasOtherEnded(int side);
    [[noreturn]] void EndGuest();

    const LocalGame::Run _run; // of the server and of both games
    TemporaryFolder _folder;
    const std::filesystem::path _dataFolderBefore;
    Shared& _shared; // in memory that both processes see
    std::optional<server::Server> _server;
    int _guest = 0; // his process, as the host knows it
};

// One of the two games. Its replies come a tenth of a second late, unless the script changes the Weather.
class Rival : public Visitor {
public:
    Rival(TwoGames& games, int side);

    // These let frames pass, and throw when that is in vain.
    void Await(const std::function<bool()>& condition, double seconds = 60);
    void Pass(double seconds);
    void Meet(); // until the other's script has come as far
    std::string Swap(const std::string& text); // Meets the other, and returns his text.

    // Both scripts call it with the same function, which the server runs for both clubs.
    void Arrange(const std::function<void(model::Club&)>& arrange);
    void ExpectSameOnServer();

    void Press(const std::string& name); // as soon as it is shown, in the open popup or else in the window
    void DismissPopups();
    engine::Ref<match::Game> AwaitOpponent(); // A scripted side plays this game's half of the match.
    // Ends each turn at once up to the whistle. The function is called before each frame.
    void PlayOn(match::Game& game, const std::function<void()>& meanwhile = {});
    void AwaitResult(); // until the result window has its buttons

    [[noreturn]] void Die(); // The guest's process ends without a word.

    const bool IsHost;
    double Frame; // seconds

private:
    TwoGames& _games;
    const int _side;
    engine::Subscription _pacing;
};

}
