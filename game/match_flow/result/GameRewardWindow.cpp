#include "match_flow/result/GameRewardWindow.h"

#include "club/TeamManager.h"
#include "club/look/PlayerPortraitViewModel.h"
#include "core/Localization.h"
#include "economy/BalanceWidget.h"
#include "economy/PriceTexts.h"
#include "engine/canvas/Control.h"
#include "engine/canvas/Group.h"
#include "engine/input/Input.h"
#include "engine/movement/Tween.h"
#include "engine/scene/Runtime.h"
#include "feedback/effects/EffectsHelper.h"
#include "feedback/popups/PopupManager.h"
#include "feedback/popups/PopupMessages.h"
#include "feedback/sound/SoundManager.h"
#include "feedback/sound/Sounds.h"
#include "match/Game.h"
#include "match_flow/Emotes.h"
#include "match_flow/GameManager.h"
#include "match_flow/SimpleGameTeamViewModel.h"
#include "match_flow/replays/Replay.h"
#include "match_flow/result/GameRewardManager.h"
#include "match_flow/result/RematchManager.h"
#include "model/match_flow/VOGameTemplate.h"
#include "model/triggers/RewardActions.h"
#include "net/Changes.h"
#include "online/RelayConnectionManager.h"
#include "triggers/ActionDisplay.h"
#include "triggers/ActionViewModel.h"
#include "ui/lists/ListProvider.h"

#include <algorithm>

namespace match_flow {
namespace {

using core::Loca;
using triggers::IVisualizableAction;

// All in seconds.
constexpr double kOnThePitch = 2.2; // The footballers cheer or grieve before the window covers them.
constexpr float kFade = 0.35F;
constexpr double kBanner = 1;
constexpr double kRewardShown = 0.51;
constexpr double kBetweenIcons = 0.1;
constexpr double kBetweenChecks = 10;

constexpr int kChecks = 3; // After so many the player may go on; the reward comes later by itself.
constexpr int kMostIcons = 15;

double Now() { return engine::Runtime::Current().Time().SinceStart; }

// A footballer and the experience that the match has given him.
class PlayerXpViewModel final : public engine::Component {
public:
    struct Earned {
        engine::Ref<club::VOPlayer> Player;
        int Xp = 0;
        bool IsBest = false;
    };

    void Show(const Earned& earned)
    {
        _portrait->SetAvatar(earned.Player->Avatar);
        _xp->SetText(Loca::Get("game_reward_window_player_xp", {{"xp", earned.Xp}}));
        _best->SetActive(earned.IsBest);
    }

    static const engine::Table kTable;

private:
    engine::Handle<club::PlayerPortraitViewModel> _portrait;
    engine::Handle<engine::Label> _xp;
    engine::Handle<engine::Object> _best;
};

const engine::Table PlayerXpViewModel::kTable =
    engine::Describe<PlayerXpViewModel, engine::Component>("PlayerXpViewModel",
        {
            {"Portrait", &PlayerXpViewModel::_portrait},
            {"Xp", &PlayerXpViewModel::_xp},
            {"Best", &PlayerXpViewModel::_best},
        });

// Tells how a match ended: who won, then the rewards one by one, then the score. The player's club stands on
// the left, whichever side it played. A tap skips the pauses.
class GameRewardWindow final : public ui::WindowFor<GameRewardWindowAction> {
public:
    void Hurry() { _isHurried = true; }
    void OnChatButtonClicked() { _chatList->Open(EmoteType::Endgame); }

    void OnRematchClicked()
    {
        if (!_teamManager->ValidateTeamForMatch(club::ITeamManager::Popup::None))
            return _rematch->Agree();
        HoldPopups(false); // The remedies for the lineup are among them.
        _teamManager->ValidateTeamForMatch(club::ITeamManager::Popup::Show, [self = engine::Handle(this)] {
            if (!self || !self->IsOpen())
                return;
            self->HoldPopups(true); // The others wait for the rematch.
            self->_rematch->Agree();
        });
    }

    // The back key closes the list of emotes, and never the window.
    bool GoBack() override
    {
        const bool isOpen = _chatList->GetObject().IsActive();
        _chatList->OnCloseClicked();
        return isOpen;
    }

    void OnClosed() override
    {
        _connection->DisconnectService();
        const ui::Navigate main{this, "MainWindow", ui::NavigateAction::Show, ui::kMainWindowMode};
        _bus->Publish(_windowAction ? _windowAction->NavigateWhenClosing.value_or(main) : main);
    }

    static const engine::Table kTable;

private:
    void Init() override
    {
        BaseWindow::Init();
        if (!_windowAction)
            return;
        const match::Game& game = *_windowAction->Game;
        On<ShowEmoteMessage>([this](auto& message) { OnEmote(message); });
        // The navigator has just put it back. It leads into other windows, so it waits until this one may
        // close.
        On<feedback::PopupClosedMessage>([this](auto&) {
            if (!HasAny(MayNotClose, ui::CloseRestriction::Message))
                ShowBalance();
        });
        On<feedback::ShowPopupMessage>([this](auto& message) {
            if (message.IsFrom(*_teamManager.Service()))
                _lineupRemedy = message.Config.Data;
        });
        On<GameRewardsGrantedMessage>([this](auto& message) { OnRewardsGranted(message); });
        if (std::exchange(_shownGame, _windowAction->Game.Get()).Get() == &game) {
            StartRoutine(Resume());
            return;
        }
        _gameResult = ReportOf(game).Result();
        _isPending = game.GameTemplate()->Type != GameType::Offline && !ShownReplay();
        _isHurried = ShownReplay() && ShownReplay()->WasLeft();
        _rematchQuestion = nullptr;
        _grantedRewards.clear();
        MayNotClose = ui::CloseRestriction::HardwareButton | ui::CloseRestriction::Message;

        _title->SetText(
            Loca::Get("game_reward_window_title", {{"name", Loca::Get(game.GameTemplate()->NameKey())}}));
        _homeTeam->SetTeam(game.UserTeam().Data);
        _awayTeam->SetTeam(game.OpponentTeam().Data);
        _stage->SetAlpha(0);
        _hurry->SetActive(true);
        _winnerHome->SetActive(false);
        _winnerAway->SetActive(false);
        for (const engine::Handle<engine::Object>& part : _hiddenAtFirst)
            part->SetActive(false);
        StartRoutine(Present());
    }

    const Replay* ShownReplay() const { return Replay::Of(*_windowAction->Game); }

    // While they are held, only popups that are made for a match appear.
    void HoldPopups(bool areHeld)
    {
        _bus->Publish(
            feedback::SetPopupManagerFlagMessage{this, feedback::PopupFlag::ShowDuringMatch, areHeld});
    }

    // The popups that have waited for the match may come now, unless the lesson or a rematch follows. The
    // window of the rematch's search lets them come if no match does.
    void DeInit() override
    {
        if (_bus.Ensured() && _connection.Ensured() && !IsLessonRunning())
            HoldPopups(_connection->ActiveState() == online::ConnectionState::CustomMatchmaking);
        while (!_withheld.empty())
            CountMoney(_withheld.back());
        for (const engine::Ref<feedback::ParticleVisualEffect>& effect : std::exchange(_rewardEffects, {}))
            effect->Remove();
        BaseWindow::DeInit();
    }

    void Update(float) override
    {
        if (_windowAction)
            ShowRematch();
    }

    void ShowRematch()
    {
        const bool isGone = _rematch->IsOpponentGone(), isPossible = _rematch->IsPossible();
        _rematchButton->SetInteractable(isPossible && !_rematch->IsWantedByUser());
        _emoteButton->SetInteractable(!isGone && !ShownReplay());
        _rematchAsked->SetActive(isPossible && _rematch->IsWantedByUser());
        _awayTeam->ToggleActiveState(isGone && !_isPending);

        const feedback::INotification* const popup = _popups->GetActiveNotification();
        if (isGone && popup && (popup->GetData() == _rematchQuestion || popup->GetData() == _lineupRemedy))
            _bus->Publish(feedback::CloseCurrentPopupMessage{this, /*ClearQueue=*/false});
        if (isPossible && _rematch->IsWantedByOpponent() && _buttons->IsActiveSelf() && !_rematchQuestion)
            AskAboutRematch();
    }

    // A no tells the opponent nothing, so the button still accepts afterwards.
    void AskAboutRematch()
    {
        const auto accept = [self = engine::Handle(this)](auto&&...) {
            if (self)
                self->OnRematchClicked();
        };
        const feedback::ShowTextMessageYesNo question(this, Loca::Get("popup_game_rematch_text"),
            Loca::Get("popup_game_rematch_title"), std::string(), accept, {},
            feedback::PopupFlag::ShowDuringMatch);
        _rematchQuestion = question.Config.Data;
        _bus->Publish(question);
    }

    void OnRewardsGranted(const GameRewardsGrantedMessage& message)
    {
        if (message.Reward->GameId != _gameResult.GameId || ShownReplay())
            return;
        _gameResult = *message.Reward;
        _isPending = false;
        if (!_hurry->IsActiveSelf()) { // It comes too late to be handed over.
            if (_unconfirmed->IsActiveSelf())
                ShowWinner();
            return ShowScore();
        }
        _grantedRewards = CombineRewards(message.GrantedRewards);
        for (const engine::Ref<IVisualizableAction>& reward : _grantedRewards) {
            if (const auto money = engine::RefCast<triggers::GrantBalanceAction>(reward)) {
                economy::WithholdMoney(money->Currency, money->Amount);
                _withheld.push_back(money);
            }
        }
    }

    void CountMoney(engine::Ref<triggers::GrantBalanceAction> money)
    {
        if (std::erase(_withheld, money) > 0)
            economy::WithholdMoney(money->Currency, -money->Amount);
    }

    void OnEmote(const ShowEmoteMessage& message)
    {
        (message.LocalPlayer ? _ownBubble : _opponentBubble)->SetEmoteId(message.Id);
        if (message.LocalPlayer && _windowAction->Game->IsOffline())
            Emotes::Answer(*_bus.Service(), EmoteType::Endgame);
    }

    engine::Routine Present()
    {
        co_await Pause(kOnThePitch);
        if (ShownReplay())
            Hurry(); // It has nothing to hand over.
        engine::Tween::Change(_stage->GetObject(), ":Group.Alpha", 1.0F, kFade);
        co_await engine::Seconds(kFade);
        _windowAction->Game->CleanUp();
        _music->SetSoundLoop("lr_menu_loop", 1);
        // Only the server knows who has won an online match.
        const bool isOnline = !_windowAction->Game->IsOffline();
        if (isOnline)
            co_await AwaitResult();
        if (isOnline && _isPending) {
            _unconfirmed->SetActive(true);
        } else {
            ShowWinner();
            co_await Pause(kBanner);
            co_await AwaitResult();
        }
        MayNotClose = ui::CloseRestriction::HardwareButton;
        ShowBalance();
        for (size_t i = 0; i < _grantedRewards.size(); ++i)
            co_await HandOver(_grantedRewards[i]);
        ShowScore();
    }

    // The player is back from a window that the balance has led him to. The navigator sets the mode after
    // Init.
    engine::Routine Resume()
    {
        co_await engine::NextFrame();
        ShowBalance();
        ShowScore();
    }

    // During the tutorial it stays away, because it leads into other windows.
    void ShowBalance()
    {
        if (_changes->Club().User->TutorialFinished)
            _bus->Publish(ui::ChangeWindowOverlayMessage{this, ui::WindowMode::ShowBalance});
    }

    bool IsLessonRunning() const
    {
        const engine::Ref<match::Game> game =
            _gameManager.Ensured() ? _gameManager->GetCurrentGame() : nullptr;
        return game && game->IsTutorial();
    }

    void OfferLessonAgain()
    {
        _bus->Publish(feedback::ShowTextMessageYesNo(
            this, Loca::Get("tutorial_retry_popup_text"), Loca::Get("tutorial_retry_popup_title"),
            "icon_ingame_kick", [games = _gameManager.Service()](auto&) { games->StartTutorial(); }, {},
            feedback::PopupFlag::ShowDuringMatch));
    }

    engine::Routine Pause(double seconds)
    {
        const double end = Now() + seconds;
        co_await engine::Until([&] { return _isHurried || Now() >= end; });
    }

    engine::Routine AwaitResult()
    {
        _waiting->SetActive(_isPending);
        for (int check = 0; check < kChecks && _isPending; ++check) {
            const double end = Now() + kBetweenChecks;
            co_await engine::Until([&] { return !_isPending || Now() >= end; });
            if (_isPending)
                _rewards->CheckGameResults();
        }
        _waiting->SetActive(false);
    }

    void ShowWinner()
    {
        const bool isWon = _gameResult.IsWon();
        _unconfirmed->SetActive(false);
        _winnerHome->SetActive(isWon);
        _winnerAway->SetActive(!isWon && !_gameResult.IsDraw());
        _banner->SetText(Loca::Get(isWon ? "text_win" : _gameResult.IsDraw() ? "text_draw" : "text_lose"));
        _banner->SetColour(isWon ? _winColour : _plainColour);
        Reveal(_banner->GetObject());
        if (isWon)
            feedback::Sounds::PlaySound(feedback::Sounds::WINNER);
    }

    // What flies is painted over the popups, so it waits until none is open.
    engine::Routine HandOver(engine::Ref<IVisualizableAction> reward)
    {
        co_await engine::Until([this] { return !IsPopupOpen(); });
        _reward->Show(reward);
        Reveal(_reward->GetObject());
        _rewardEffects.push_back(
            feedback::EffectsHelper::PlayParticles(*_bus.Service(), "RewardEffect", _reward->IconPosition()));
        co_await Pause(kRewardShown);
        for (int i = 0; i < std::min(reward->Amount, kMostIcons) && !_isHurried; ++i) {
            Fly(reward);
            co_await Pause(kBetweenIcons);
            co_await engine::Until([this] { return !IsPopupOpen(); });
        }
        CountMoney(engine::RefCast<triggers::GrantBalanceAction>(reward));
        co_await Pause(kRewardShown);
    }

    // Money flies to the balance, and all else to the club.
    void Fly(const engine::Ref<IVisualizableAction>& reward)
    {
        const auto money = engine::RefCast<triggers::GrantBalanceAction>(reward);
        const glm::vec3 to = money ? economy::GetDropLocationForCurrency(money->Currency)
                                   : _rewardTarget->Transform().Position();
        feedback::EffectsHelper::PlayMove(*_bus.Service(), triggers::DisplayOf(*reward).Icon, 1,
            _reward->IconPosition(), to, {}, "CollectGlows");
    }

    bool IsPopupOpen() const { return _popups->GetActiveNotification() != nullptr; }

    // Until the server has decided an online match, nobody knows its score, or whether it counts.
    void ShowScore()
    {
        _reward->GetObject().SetActive(false);
        if (!_isPending) {
            _score->SetText(
                std::to_string(_gameResult.ScoredGoals) + " - " + std::to_string(_gameResult.OpponentGoals));
            Reveal(_score->GetObject());
        }
        ShowStake();
        if (!ShownReplay())
            _homeTeam->Advance(_teamManager->GetGameTeam());
        if (_gameResult.IsCollected && !_gameResult.UserLeft)
            ShowExperience();
        _buttons->SetActive(true);
        _hurry->SetActive(false);
        MarkForReturn(_continueButton->GetObject());
        if (!ShownReplay() && !_changes->Club().User->TutorialFinished && !_gameResult.IsWon()
            && !_gameResult.IsDraw())
            OfferLessonAgain();
    }

    // Whoever has not won has lost it, also after a draw.
    void ShowStake()
    {
        const economy::Price& stake = _windowAction->Game->GameTemplate()->Price;
        _stake->GetObject().SetActive(stake.Sum() > 0 && _gameResult.IsCollected);
        _stake->SetText(Loca::Get("game_reward_window_stake", {{"amount", economy::StringWithIcons(stake)}}));
    }

    // Those who did most are marked, unless all did the same.
    void ShowExperience()
    {
        std::vector<PlayerXpViewModel::Earned> all;
        for (const engine::Ref<club::VOPlayer>& player : _windowAction->Game->UserTeam().GetPlayers())
            all.push_back({player, PlayerXpOf(_changes->Club(), _gameResult, player->Id)});
        const auto [least, most] = std::ranges::minmax(all, {}, &PlayerXpViewModel::Earned::Xp);
        for (PlayerXpViewModel::Earned& earned : all)
            earned.IsBest = earned.Xp == most.Xp && most.Xp > least.Xp;
        _playerList->GetObject().SetActive(true);
        _playerList->Show<PlayerXpViewModel>(all, [](auto& view, auto& earned) { view.Show(earned); });
    }

    static void Reveal(engine::Object& part)
    {
        part.SetActive(true);
        engine::Tween::CancelAll(part);
        part.Transform().SetLocalScale({0.6F, 0.6F, 1});
        engine::Tween::Scale(part, {1, 1, 1}, 0.3F).With(engine::Ease::BackOut);
    }

    engine::Handle<engine::Group> _stage;
    std::vector<engine::Handle<engine::Object>> _hiddenAtFirst;
    engine::Handle<engine::Label> _title, _banner, _stake, _score;
    engine::Colour _winColour, _plainColour;
    engine::Handle<SimpleGameTeamViewModel> _homeTeam, _awayTeam;
    engine::Handle<engine::Object> _winnerHome, _winnerAway, _waiting, _rewardTarget, _buttons, _hurry;
    engine::Handle<triggers::ActionViewModel> _reward;
    engine::Handle<ui::ListConfig> _playerList;
    engine::Handle<engine::Button> _emoteButton, _rematchButton, _continueButton;
    engine::Handle<engine::Object> _unconfirmed, _rematchAsked;
    engine::Handle<EmoteListViewModel> _chatList;
    engine::Handle<EmoteBubbleViewModel> _ownBubble, _opponentBubble;

    engine::Handle<match::Game> _shownGame;
    VOGameReward _gameResult; // as this game saw it, until the server's is there
    bool _isPending = false;
    bool _isHurried = false;
    engine::Ref<feedback::INotificationData> _rematchQuestion; // It is asked once.
    engine::Ref<feedback::INotificationData> _lineupRemedy; // the latest offer to make the lineup fit
    triggers::VisualizableActions _grantedRewards;
    std::vector<engine::Ref<triggers::GrantBalanceAction>> _withheld; // The balance does not show these yet.
    std::vector<engine::Ref<feedback::ParticleVisualEffect>> _rewardEffects;
    core::EnsuredService<IGameRewardManager> _rewards;
    core::EnsuredService<IRematchManager> _rematch;
    core::EnsuredService<online::IRelayConnectionManager> _connection;
    core::EnsuredService<feedback::PopupManager> _popups;
    core::EnsuredService<IGameManager> _gameManager;
    core::EnsuredService<club::ITeamManager> _teamManager;
    core::EnsuredService<feedback::IMusicManager> _music;
    core::EnsuredService<net::IChanges> _changes;
};

const engine::Table GameRewardWindow::kTable =
    engine::Describe<GameRewardWindow, ui::BaseWindow>("GameRewardWindow",
        {
            {"Stage", &GameRewardWindow::_stage},
            {"HiddenAtFirst", &GameRewardWindow::_hiddenAtFirst},
            {"Title", &GameRewardWindow::_title},
            {"Banner", &GameRewardWindow::_banner},
            {"WinColour", &GameRewardWindow::_winColour},
            {"PlainColour", &GameRewardWindow::_plainColour},
            {"Stake", &GameRewardWindow::_stake},
            {"Score", &GameRewardWindow::_score},
            {"HomeTeam", &GameRewardWindow::_homeTeam},
            {"AwayTeam", &GameRewardWindow::_awayTeam},
            {"WinnerHome", &GameRewardWindow::_winnerHome},
            {"WinnerAway", &GameRewardWindow::_winnerAway},
            {"Waiting", &GameRewardWindow::_waiting},
            {"Reward", &GameRewardWindow::_reward},
            {"RewardTarget", &GameRewardWindow::_rewardTarget},
            {"PlayerList", &GameRewardWindow::_playerList},
            {"Buttons", &GameRewardWindow::_buttons},
            {"Unconfirmed", &GameRewardWindow::_unconfirmed},
            {"RematchAsked", &GameRewardWindow::_rematchAsked},
            {"EmoteButton", &GameRewardWindow::_emoteButton},
            {"RematchButton", &GameRewardWindow::_rematchButton},
            {"ContinueButton", &GameRewardWindow::_continueButton},
            {"Hurry", &GameRewardWindow::_hurry},
            {"ChatList", &GameRewardWindow::_chatList},
            {"OwnBubble", &GameRewardWindow::_ownBubble},
            {"OpponentBubble", &GameRewardWindow::_opponentBubble},
        },
        {
            {"Hurry", &GameRewardWindow::Hurry},
            {"OnChatButtonClicked", &GameRewardWindow::OnChatButtonClicked},
            {"OnRematchClicked", &GameRewardWindow::OnRematchClicked},
        });

}

triggers::VisualizableActions CombineRewards(const triggers::Actions& rewards)
{
    triggers::VisualizableActions kept;
    for (const engine::Ref<IVisualizableAction>& reward : triggers::Visualizable(rewards)) {
        const auto same =
            std::ranges::find_if(kept, [&](auto& other) { return other->IsEqual(*reward, {"amount"}); });
        if (same == kept.end())
            kept.push_back(engine::DeepClone(reward));
        else
            (*same)->Amount += reward->Amount;
    }
    return kept;
}

}
