#include "core/DateUtils.h"
#include "economy/PriceTexts.h"
#include "engine/canvas/Control.h"
#include "engine/canvas/Group.h"
#include "engine/canvas/Image.h"
#include "engine/scene/Runtime.h"
#include "feedback/popups/PopupManager.h"
#include "feedback/popups/PopupMessages.h"
#include "match/Game.h"
#include "match/pictures/FigureOnScreen.h"
#include "match/pieces/PlayerDataProvider.h"
#include "match_flow/Emotes.h"
#include "match_flow/GameManager.h"
#include "match_flow/SimpleGameTeamViewModel.h"
#include "match_flow/planning/PlayerInfoMessages.h"
#include "match_flow/replays/Replay.h"
#include "model/match_flow/VOGameTemplate.h"
#include "ui/text/FadingText.h"
#include "ui/text/LocalizedLabel.h"
#include "world/InputManager.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

namespace match_flow {
namespace {

constexpr int kCountedSeconds = 5; // So many last seconds of a turn are counted over the pitch.

// One side in the score.
class GameTeamViewModel final : public SimpleGameTeamViewModel {
public:
    void SetData(const match::GameTeam& team)
    {
        SetTeam(team.Data);
        _goals->SetText(std::to_string(team.Goals));
    }

    void ShowScored(bool hasScored)
    {
        _scored->SetActive(hasScored);
        _goals->SetColour(hasScored ? _scoredColour : engine::Colour());
    }

    static const engine::Table kTable;

private:
    engine::Handle<engine::Label> _goals;
    engine::Handle<engine::Object> _scored;
    engine::Colour _scoredColour;
};

const engine::Table GameTeamViewModel::kTable =
    engine::Describe<GameTeamViewModel, SimpleGameTeamViewModel>("GameTeamViewModel",
        {
            {"Goals", &GameTeamViewModel::_goals},
            {"Scored", &GameTeamViewModel::_scored},
            {"ScoredColour", &GameTeamViewModel::_scoredColour},
        });

// The controls over a running match. The screen lives as long as the game, hidden between matches.
class GameUI final : public ui::ViewModelBehavior, public ui::ILocaTokenProvider {
public:
    void EndTurnClicked() { _gameManager->EndOwnTurn(); }
    void ShowPlayerInfoClicked() { ShowPlayerInfo(!_playerInfoMark->IsActiveSelf()); }
    void OnChatButtonClicked() { _chatList->Open(EmoteType::Ingame); }
    void HideHelp() { _helpOverlay->SetActive(false); }

    void ShowHelp()
    {
        _helpOverlay->SetActive(true);
        RefreshHelp();
    }

    // The question is about this match, whatever has happened by the time of the answer.
    void OnSurrenderClicked()
    {
        const auto concede = [game = _currentGame, games = _gameManager.Service()](auto&&...) {
            if (game && game.Get() == games->GetCurrentGame().Get())
                games->ConcedeGame();
        };
        const std::string key = _currentGame->IsTutorial() ? "tutorial_leave_popup" : "popup_surrender_game";
        const feedback::ShowTextMessageYesNo question(this, core::Loca::Get(key + "_text"),
            core::Loca::Get(key + "_title"), "icon_surrender_big", concede, {},
            feedback::PopupFlag::ShowDuringMatch, feedback::Question::Loss);
        _surrenderQuestion = question.Config.Data;
        _bus->Publish(question);
    }

    core::LocaTokens LocaTokens() const override
    {
        if (!_currentGame)
            return {};
        const VOGameTemplate& rules = *_currentGame->GameTemplate();
        return {{"turns_left", rules.GameTime - std::max(_currentGame->CurrentTurn(), 1) + 1},
            {"seconds_left", _currentGame->TurnTime() > 0 ? std::to_string(SecondsLeft()) : ""},
            {"goals_needed", rules.RequiredGoals}, {"max_turns", rules.GameTime}};
    }

    static const engine::Table kTable;

private:
    void OnAwake() override
    {
        _toggling =
            _bus->Subscribe<match::ToggleGameUIMessage>([this](auto& message) { Toggle(message.Visible); });
        // The pitch fades in before this screen is shown, and no menu may be opened over it meanwhile.
        _starting = _bus->Subscribe<match::GameStartingMessage>([this](auto&) { ShowMenuButtons(false); });
        GetObject().SetActive(false);
    }

    void Init() override
    {
        AddSubscribtionForCleanup(
            engine::Runtime::Current().OnPhase(engine::Phase::Input, [this] { TakeBackKey(); }));
        On<match::TurnStartedEndedMessage>([this](auto&) { ShowTurn(); });
        On<AskToConcedeMessage>([this](auto&) { OnSurrenderClicked(); });
        On<match::GoalScoredMessage>([this](auto& message) { ShowScore(message.ScoringTeam.Get()); });
        On<match::GameEndedMessage>([this](auto&) {
            ShowTurn();
            ShowScore(nullptr);
            CloseExtras();
            WithdrawSurrenderQuestion();
        });
        On<ShowEmoteMessage>([this](auto& message) {
            (message.LocalPlayer ? _ownBubble : _opponentBubble)->SetEmoteId(message.Id);
            if (message.LocalPlayer && _currentGame && _currentGame->IsOffline() && !_currentGame->IsEnded())
                Emotes::Answer(*_bus.Service(), EmoteType::Ingame);
        });
    }

    void Toggle(bool isVisible)
    {
        _currentGame = isVisible ? _gameManager->GetCurrentGame().Get() : nullptr;
        ShowMenuButtons(!_currentGame);
        GetObject().SetActive(static_cast<bool>(_currentGame));
        CloseExtras();
        if (!_currentGame)
            return;

        for (const engine::Handle<engine::Object>& object : _hiddenInTutorial)
            object->SetActive(!_currentGame->IsTutorial());
        for (const engine::Handle<engine::Object>& object : _hiddenInReplay)
            object->SetActive(!IsReplay());
        _endReplay->SetActive(IsReplay());
        if (IsReplay())
            ShowReplayWord();
        else
            ShowRules();
        ShowScore(nullptr);
        ShowTurn();
    }

    bool IsReplay() const { return Replay::Of(*_currentGame) != nullptr; }

    void ShowReplayWord()
    {
        _infoLabel->SetText(core::Loca::Get("ingame_replay"));
        _infoLabel->GetObject().SetActive(true);
        _firstSteps->SetActive(false);
        _priceLabel->GetObject().SetActive(false);
    }

    void ShowRules()
    {
        const VOGameTemplate& rules = *_currentGame->GameTemplate();
        _infoLabel->SetText(
            core::Loca::Get(rules.RequiredGoals == 1 ? "ingame_aim_one" : "ingame_aim", LocaTokens()));
        _priceLabel->SetText(rules.Price.Sum() > 0
                ? core::Loca::Get("ingame_stake", {{"price", economy::StringWithIcons(rules.Price)}})
                : "");
    }

    void ShowMenuButtons(bool show)
    {
        for (const engine::Handle<engine::Object>& object : _toHide)
            object->SetActive(show);
    }

    // The back key ends a drag, closes a list or the footballers' cards, ends a replay, or asks about giving
    // up. An open popup gets it first.
    void TakeBackKey()
    {
        if (!_currentGame || _currentGame->IsEnded() || _popupManager->GetActiveNotification())
            return;
        if (std::erase_if(
                engine::Input::Current().Keys, [](auto& press) { return press.Key == engine::Key::Back; })
            == 0)
            return;
        if (!_inputManager->IsDefaultInputMode())
            _inputManager->StopInputMode(world::InputModeStop::Cancel);
        else if (_helpOverlay->IsActive() || _chatList->GetObject().IsActive())
            CloseExtras();
        else if (_playerInfoMark->IsActiveSelf())
            ShowPlayerInfo(false);
        else if (IsReplay())
            EndTurnClicked();
        else
            OnSurrenderClicked();
    }

    void CloseExtras()
    {
        _ownBubble->Hide();
        _opponentBubble->Hide();
        _chatList->OnCloseClicked();
        HideHelp();
    }

    // The clock runs on behind the question, so the whistle may come first.
    void WithdrawSurrenderQuestion()
    {
        const feedback::INotification* const popup = _popupManager->GetActiveNotification();
        if (popup && popup->GetData() == _surrenderQuestion)
            _bus->Publish(feedback::CloseCurrentPopupMessage{this, /*ClearQueue=*/false});
    }

    void ShowScore(const match::GameTeam* scoring)
    {
        _ownTeam->SetData(_currentGame->UserTeam());
        _ownTeam->ShowScored(scoring == &_currentGame->UserTeam());
        _opponentTeam->SetData(_currentGame->OpponentTeam());
        _opponentTeam->ShowScored(scoring == &_currentGame->OpponentTeam());
    }

    void ShowTurn()
    {
        const bool isPlanning = _currentGame->TurnActive();
        _buttonGoArea->SetActive(IsReplay() ? !_currentGame->IsEnded() : isPlanning);
        _buttonPlayerInfo->SetInteractable(isPlanning && !_currentGame->IsTutorial());
        _clock->SetActive(_currentGame->TurnTime() > 0);
        ShowPlayerInfo(false);
        if (isPlanning)
            ShowScore(nullptr);

        const int turn = std::max(_currentGame->CurrentTurn(), 1),
                  turns = _currentGame->GameTemplate()->GameTime;
        _totalTimeLabel->SetText(turns > 0 ? fmt::format("{} / {}", turn, turns) : std::to_string(turn));
        _shownSeconds = -1;
    }

    void ShowPlayerInfo(bool show)
    {
        _playerInfoMark->SetActive(show);
        _bus->Publish(ShowPlayerInfoMessage{this, show});
    }

    void Update(float) override
    {
        if (!_currentGame)
            return;
        using match::TurnFlags;
        _waiting->SetActive(_currentGame->HasFlag(TurnFlags::OwnTurnFinished)
            && !_currentGame->HasFlag(TurnFlags::ActionsReceived) && !_currentGame->IsEnded());
        UncoverHolder();
        if (_currentGame->TurnActive())
            ShowAim();
        if (_currentGame->TurnActive() && _currentGame->TurnTime() > 0)
            _timeImage->SetFilled(
                1 - _currentGame->SecondsLeft() / static_cast<float>(_currentGame->TurnTime()));

        const int seconds = SecondsLeft();
        if (std::exchange(_shownSeconds, seconds) == seconds)
            return;
        _turnTimeLabel->SetText(core::DateUtils::timeString(seconds, core::ShowHours::No));
        if (seconds >= 1 && seconds <= kCountedSeconds)
            _bus->Publish(ui::ShowFadingTextMessage{this, std::to_string(seconds), 0.5f, 0.45f});
        if (_helpOverlay->IsActive())
            RefreshHelp();
    }

    // Who throws in from the far touchline may stand behind the score, which then lets him show through.
    void UncoverHolder()
    {
        const auto holder =
            _currentGame->TurnActive() ? _currentGame->GetPlayerWithBallPossession() : nullptr;
        bool isCovered = false;
        if (holder) {
            const glm::vec2 middle = match::FigureOnScreen(*holder).Middle();
            const glm::vec2 corner = engine::Rect::Of(_score->GetObject()).ToScreen({1, 0});
            isCovered = middle.x > 0 && middle.y > 0 && middle.x < corner.x && middle.y < corner.y;
        }
        const float alpha = isCovered ? 0.45f : 1;
        if (alpha == _score->Alpha())
            return;
        _score->SetAlpha(alpha);
        _score->SetCatchesPointer(!isCovered);
    }

    // Until the first plan of a match is made, a line says how to make one.
    void ShowAim()
    {
        const bool isBeginning = _currentGame->CurrentTurn() == 1
            && std::ranges::none_of(_currentGame->GetEntitesForTeam(_currentGame->UserTeam()),
                [](auto& footballer) { return static_cast<bool>(footballer->GetInput()); });
        _firstSteps->SetActive(isBeginning);
        _infoLabel->GetObject().SetActive(!isBeginning);
        _priceLabel->GetObject().SetActive(!isBeginning && !_priceLabel->Text().empty());
    }

    int SecondsLeft() const
    {
        return _currentGame->TurnActive() ? static_cast<int>(std::ceil(_currentGame->SecondsLeft())) : 0;
    }

    void RefreshHelp()
    {
        for (ui::LocalizedLabel* const label : _helpOverlay->GetAllBelow<ui::LocalizedLabel>())
            label->RefreshTranslation();
    }

    std::vector<engine::Handle<engine::Object>> _toHide; // from the start of a match to its clean-up
    std::vector<engine::Handle<engine::Object>> _hiddenInTutorial, _hiddenInReplay;
    engine::Handle<GameTeamViewModel> _ownTeam, _opponentTeam;
    engine::Handle<engine::Label> _totalTimeLabel, _turnTimeLabel, _infoLabel, _priceLabel;
    engine::Handle<engine::Group> _score;
    engine::Handle<engine::Image> _timeImage;
    engine::Handle<engine::Object> _clock, _buttonGoArea, _playerInfoMark, _firstSteps, _waiting,
        _helpOverlay, _endReplay;
    engine::Handle<engine::Control> _buttonPlayerInfo;
    engine::Handle<EmoteListViewModel> _chatList;
    engine::Handle<EmoteBubbleViewModel> _ownBubble, _opponentBubble;
    engine::Handle<feedback::PopupManager> _popupManager;

    core::EnsuredService<IGameManager> _gameManager;
    core::EnsuredService<world::IInputManager> _inputManager;
    engine::Subscription _toggling, _starting;
    engine::Handle<match::Game> _currentGame; // It is null while the screen is hidden.
    engine::Ref<feedback::INotificationData> _surrenderQuestion; // The one that was asked last.
    int _shownSeconds = -1;
};

const engine::Table GameUI::kTable = engine::Describe<GameUI, ui::ViewModelBehavior>("GameUI",
    {
        {"ToHide", &GameUI::_toHide},
        {"HiddenInTutorial", &GameUI::_hiddenInTutorial},
        {"HiddenInReplay", &GameUI::_hiddenInReplay},
        {"EndReplay", &GameUI::_endReplay},
        {"PopupManager", &GameUI::_popupManager},
        {"Score", &GameUI::_score},
        {"OwnTeam", &GameUI::_ownTeam},
        {"OpponentTeam", &GameUI::_opponentTeam},
        {"TotalTimeLabel", &GameUI::_totalTimeLabel},
        {"TurnTimeLabel", &GameUI::_turnTimeLabel},
        {"InfoLabel", &GameUI::_infoLabel},
        {"PriceLabel", &GameUI::_priceLabel},
        {"TimeImage", &GameUI::_timeImage},
        {"Clock", &GameUI::_clock},
        {"ButtonGoArea", &GameUI::_buttonGoArea},
        {"ButtonPlayerInfo", &GameUI::_buttonPlayerInfo},
        {"PlayerInfoMark", &GameUI::_playerInfoMark},
        {"FirstSteps", &GameUI::_firstSteps},
        {"Waiting", &GameUI::_waiting},
        {"HelpOverlay", &GameUI::_helpOverlay},
        {"ChatList", &GameUI::_chatList},
        {"OwnBubble", &GameUI::_ownBubble},
        {"OpponentBubble", &GameUI::_opponentBubble},
    },
    {
        {"EndTurnClicked", &GameUI::EndTurnClicked},
        {"ShowPlayerInfoClicked", &GameUI::ShowPlayerInfoClicked},
        {"OnChatButtonClicked", &GameUI::OnChatButtonClicked},
        {"OnSurrenderClicked", &GameUI::OnSurrenderClicked},
        {"ShowHelp", &GameUI::ShowHelp},
        {"HideHelp", &GameUI::HideHelp},
    });

}
}
