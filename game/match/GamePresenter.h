#pragma once

#include "core/Localization.h"
#include "core/Services.h"
#include "engine/base/Ref.h"
#include "match/GameExtensions.h"

namespace feedback {
class IMusicManager;
class IScrollingMessageStateProvider;
class ISoundManager;
}
namespace world {
class IInputManager;
}

namespace match {

class BasePlayerDataProvider;
class Game;
struct GameTeam;

// Everything of a match that is only heard or seen: the crowd, the whistle, floating texts and the camera.
// Nothing here decides anything, and each of its services may be missing.
class GamePresenter {
public:
    GamePresenter(Game& game, core::ServiceManager& services);

    void OnArrival(); // The teams are on the pitch.
    void OnKickOff();
    void OnTurnStarted(); // Counts the last three turns down.
    void CancelInput(); // Ends a drag that is under way.
    void FocusBall(bool track);
    void FollowBall(FixedVector2 position); // The crowd is louder while the user's side attacks.

    void OnBallKicked();
    void OnBallStopped();
    void OnPostHit();
    void OnTackleBegins(FixedVector2 place, bool tacklerWins);
    void OnTackleEnds();
    void OnSave(const BasePlayerDataProvider& keeper);
    void OnGoal(const GameTeam& scoringTeam);
    void OnRestart(); // After a goal.
    void OnBallOut();

    void OnOpponentConceded();
    void OnOpponentLeft();
    void OnFinalWhistle();
    void OnDeparture();

    // Both let a text rise over a footballer. A chance goes as soon as the next text comes.
    void ShowText(
        const BasePlayerDataProvider& over, std::string_view key, const core::LocaTokens& tokens = {});
    void ShowChance(const BasePlayerDataProvider& over, std::string_view key, Fixed chance);

private:
    static constexpr const char* kQuietBanner = "FadingText";

    engine::Ref<feedback::IScrollingMessageStateProvider> Float(
        const BasePlayerDataProvider& over, const std::string& text);
    void ShowBanner(std::string_view key, float seconds, const core::LocaTokens& tokens = {},
        const char* look = kQuietBanner);
    void PlaySound(const char* name);
    void Cheer(const GameTeam& luckySide);
    void SetCrowd(const char* snapshot);

    Game& _game;
    core::Service<feedback::ISoundManager> _sounds;
    core::Service<feedback::IMusicManager> _music;
    core::Service<world::IInputManager> _input;
    engine::Ref<feedback::IScrollingMessageStateProvider> _chance; // The one that was shown last.
    std::string_view _crowd;
};

}
