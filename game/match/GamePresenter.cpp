#include "match/GamePresenter.h"

#include "feedback/effects/EffectsHelper.h"
#include "feedback/effects/ScrollingMessageStateProvider.h"
#include "feedback/effects/ScrollingMessages.h"
#include "feedback/popups/PopupMessages.h"
#include "feedback/sound/SoundManager.h"
#include "feedback/sound/Sounds.h"
#include "match/Game.h"
#include "match/pieces/BallBehaviourModule.h"
#include "match/pieces/PlayerDataProvider.h"
#include "model/match_flow/VOGameTemplate.h"
#include "park_view/camera/CameraMessages.h"
#include "park_view/entities/MeshRenderModule.h"
#include "park_view/marks/ContextMenuMessages.h"
#include "ui/text/FadingText.h"
#include "world/InputManager.h"

namespace match {
namespace {

using feedback::ISoundManager;
using park_view::ZoomCameraMessage;
using park_view::ZoomType;
using namespace feedback::SoundList;

constexpr float kTackleZoom = 1.8f;
// A text starts above the head of a figure, so that it hides nothing of a duel.
constexpr int kTextHeight = 4;
constexpr float kTextRise = 100; // Canvas units.
constexpr int kTurnsCountedDown = 3;

world::Cell CellAt(FixedVector2 place)
{
    return world::Cell::GetCell(static_cast<int>(place.X.Floor()), static_cast<int>(place.Y.Floor()), 0);
}

// Tells why the match ends, in place of any popup that is open.
void Announce(const Game& game, const std::string& key, const char* icon)
{
    game.Bus().Publish(feedback::CloseCurrentPopupMessage{&game, false});
    game.Bus().Publish(feedback::ShowTextMessage(&game, core::Loca::Get(key + "_text"),
        core::Loca::Get(key + "_title"), icon, feedback::PopupFlag::ShowDuringMatch));
}

}

GamePresenter::GamePresenter(Game& game, core::ServiceManager& services)
    : _game(game)
    , _sounds(services.GetService<ISoundManager>())
    , _music(services.GetService<feedback::IMusicManager>())
    , _input(services.GetService<world::IInputManager>())
{
}

void GamePresenter::OnArrival()
{
    if (_music)
        _music->SetAtmoLoop(BG_STADIUM_AMBIENCE, 0.5f);
    PlaySound(SFX_CROWD_CHEER_SING);
}

void GamePresenter::OnKickOff()
{
    SetCrowd(ISoundManager::SNAPSHOT_DEFAULT);
    PlaySound(SFX_WHISTLE_SHORT);
    if (_music)
        _music->StopMusicLoop();
}

void GamePresenter::OnTurnStarted()
{
    const int turnsLeft = _game.GameTemplate()->GameTime - _game.CurrentTurn() + 1;
    if (turnsLeft == 1)
        ShowBanner("fading_text_game_last_turn_text", 1.5f);
    else if (turnsLeft > 1 && turnsLeft <= kTurnsCountedDown)
        ShowBanner("fading_text_game_last_turns_text", 1.5f, {{"amount", turnsLeft}});
}

void GamePresenter::CancelInput()
{
    if (_input && _input->GetCurrentInputMode() && !_input->IsDefaultInputMode())
        _input->StopInputMode(world::InputModeStop::Cancel);
    _game.Bus().Publish(park_view::HideContextMenuMessage{this});
}

void GamePresenter::FocusBall(bool track)
{
    core::IMessageBus& bus = _game.Bus();
    bus.Publish(ZoomCameraMessage{this, ZoomType::FIXED, 0, true});
    bus.Publish(park_view::LockCameraInputMessage{this, track});
    bus.Publish(park_view::CameraFollowObjectMessage{
        this, track ? park_view::ModelOf(*_game.GetBall()->Owner()) : nullptr});
}

void GamePresenter::FollowBall(FixedVector2 position)
{
    const bool isInAwayHalf = position.Y > Fixed(PitchDimension.Y + PitchDimension.Height / 2);
    const bool attacks = isInAwayHalf == _game.UserTeam().IsHomeTeam;
    SetCrowd(attacks ? ISoundManager::SNAPSHOT_MEDIUM : ISoundManager::SNAPSHOT_DEFAULT);
}

void GamePresenter::OnBallKicked()
{
    if (_sounds)
        _sounds->PlayRandomSound(SFX_KICK_VARIANTS);
}

void GamePresenter::OnBallStopped()
{
    if (_sounds)
        _sounds->PlayRandomSound(SFX_STOP_VARIANTS);
}

void GamePresenter::OnPostHit() { PlaySound(SFX_BALL_POST); }

void GamePresenter::OnTackleBegins(FixedVector2 place, bool tacklerWins)
{
    const world::Cell corner = CellAt(PitchDimension.Min());
    const world::Rectangle2D bounds{corner.X(), corner.Y(), static_cast<int>(PitchDimension.Width),
        static_cast<int>(PitchDimension.Height)};
    _game.Bus().Publish(park_view::FocusMessage{this, CellAt(place), true, false, bounds});
    _game.Bus().Publish(ZoomCameraMessage{this, ZoomType::FIXED, kTackleZoom, true});
    SetCrowd(ISoundManager::SNAPSHOT_MAXIMUM);
    if (tacklerWins)
        PlaySound(SFX_TACKLE_SUCCESS);
    PlaySound(SFX_TACKLE_LOSE); // One of the two always falls.
}

void GamePresenter::OnTackleEnds()
{
    SetCrowd(ISoundManager::SNAPSHOT_DEFAULT);
    _game.Bus().Publish(ZoomCameraMessage{this, ZoomType::REVERT, 0, true});
}

void GamePresenter::OnSave(const BasePlayerDataProvider& keeper)
{
    ShowText(keeper, "scrolling_text_goalkeeper_save");
    PlaySound(SFX_BALL_CATCHED);
    Cheer(keeper.Team());
}

void GamePresenter::OnGoal(const GameTeam& scoringTeam)
{
    PlaySound(SFX_BALL_NET);
    PlaySound(SFX_WHISTLE_MEDIUM);
    Cheer(scoringTeam);
    const bool isOwn = &scoringTeam == &_game.UserTeam();
    ShowBanner("ingame_goal_scored_fading_text", 3, {}, isOwn ? "GoalText" : kQuietBanner);
    if (isOwn)
        feedback::EffectsHelper::PlayParticles(_game.Bus(), "LevelUp3DEffect", feedback::kScreenMiddle);
}

void GamePresenter::OnRestart()
{
    PlaySound(SFX_CROWD_CHEER_SING);
    PlaySound(SFX_WHISTLE_SHORT);
}

void GamePresenter::OnBallOut() { ShowBanner("ingame_ball_out_fading_text", 3); }

void GamePresenter::OnOpponentConceded() { Announce(_game, "popup_opponent_conceded", "icon_surrender_big"); }
void GamePresenter::OnOpponentLeft() { Announce(_game, "other_player_left_room", "icon_error"); }

void GamePresenter::OnFinalWhistle() { PlaySound(SFX_WHISTLE_MEDIUM); }

void GamePresenter::OnDeparture()
{
    _game.Bus().Publish(ToggleGameUIMessage{this, false});
    _game.Bus().Publish(park_view::LockCameraInputMessage{this, false});
    _game.Bus().Publish(park_view::CameraFollowObjectMessage{this, nullptr});
    SetCrowd(ISoundManager::SNAPSHOT_DEFAULT);
    if (_music)
        _music->StopAmbientLoop();
    if (_sounds)
        _sounds->StopSound(SFX_CROWD_CHEER_SING);
}

void GamePresenter::ShowText(
    const BasePlayerDataProvider& over, std::string_view key, const core::LocaTokens& tokens)
{
    if (const auto chance = std::exchange(_chance, nullptr))
        chance->Kill();
    Float(over, core::Loca::Get(key, tokens));
}

void GamePresenter::ShowChance(const BasePlayerDataProvider& over, std::string_view key, Fixed chance)
{
    // The thousandth keeps a half from being shown as 49%.
    const int64_t percent = (chance * 100 + Fixed::Hundredth / 10).Floor();
    _chance = Float(over, core::Loca::Get(key, {{"amount", std::to_string(percent) + "%"}}));
}

engine::Ref<feedback::IScrollingMessageStateProvider> GamePresenter::Float(
    const BasePlayerDataProvider& over, const std::string& text)
{
    const world::Cell aboveHead =
        CellAt(over.Position() + FixedVector2{Fixed(0.5), Fixed(0.5)}).Translated(0, 0, kTextHeight);
    const auto state = engine::MakeRef<feedback::ScrollingMessageStateProvider>(text, aboveHead);
    _game.Bus().Publish(feedback::ShowScrollingMessageMessage{this, text, aboveHead, {}, {0, 12}, {},
        kTextRise, feedback::ShowScrollingMessageMessage::StandardFadingTime, {}, state});
    return state;
}

void GamePresenter::ShowBanner(
    std::string_view key, float seconds, const core::LocaTokens& tokens, const char* look)
{
    _game.Bus().Publish(ui::ShowFadingTextMessage{
        this, core::Loca::Get(key, tokens), seconds, 0.5f, ui::FadingTextSortLayer::Ingame, look});
}

void GamePresenter::PlaySound(const char* name)
{
    if (_sounds)
        _sounds->PlaySound(name);
}

void GamePresenter::Cheer(const GameTeam& luckySide)
{
    PlaySound(&luckySide == &_game.UserTeam() ? SFX_CROWD_CHEER_POSITIVE : SFX_CROWD_CHEER_NEGATIVE);
}

void GamePresenter::SetCrowd(const char* snapshot)
{
    if (_sounds && std::exchange(_crowd, snapshot) != snapshot)
        _sounds->TransitionToSnapshot(snapshot);
}

}
