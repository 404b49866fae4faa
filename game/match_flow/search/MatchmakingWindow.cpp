#include "club/TeamManager.h"
#include "core/Localization.h"
#include "engine/canvas/Control.h"
#include "engine/movement/Tween.h"
#include "feedback/PriceDisplayConfig.h"
#include "feedback/popups/PopupMessages.h"
#include "feedback/sound/SoundManager.h"
#include "feedback/sound/Sounds.h"
#include "match_flow/GameManager.h"
#include "match_flow/SimpleGameTeamViewModel.h"
#include "match_flow/search/MatchmakingWindowAction.h"
#include "model/match_flow/VOGameTemplate.h"
#include "model/triggers/RewardActions.h"
#include "triggers/ActionViewModel.h"
#include "ui/BaseWindow.h"
#include "ui/lists/ListProvider.h"

#include <fmt/format.h>

#include <utility>

namespace match_flow {
namespace {

using core::Loca;

constexpr int kCountDown = 3; // seconds
constexpr int kDots = 3;

// Shows the search for an opponent, then the opponent and the count-down to the match.
class MatchmakingWindow final : public ui::WindowFor<MatchmakingWindowAction> {
public:
    void OnCloseClicked() override
    {
        if (!IsOpen() || !_abortButton->IsInteractable())
            return;
        _games->AbortSearchingMatch();
        BaseWindow::OnCloseClicked();
    }

    static const engine::Table kTable;

private:
    void Init() override
    {
        BaseWindow::Init();
        MayNotClose = ui::CloseRestriction::HardwareButton;
        On<OpponentFoundMessage>([this](auto& message) { OnOpponentFound(message.OpponentTeam); });

        _localPlayer->SetTeam(_teamManager->GetGameTeam());
        _opponent->SetTeam({});
        _unknownOpponent->SetActive(true);
        _abortButton->SetInteractable(true);
        _opponentStake->GetObject().SetActive(false);
        _secondsText->SetColour(_clockColour);
        if (_windowAction)
            ShowMatch(*_windowAction->Template);
        _searchTimer = 0;
        StartTimer(1);
        _dots = StartRoutine(ShowDots());
        _music->SetSoundLoop("lr_matchmarking_loop", 0.5F);

        // A popup has led the player away, and he is back.
        if (_windowAction && std::exchange(_shownAction, _windowAction) == _windowAction)
            _games->SearchMatch(
                _windowAction->Template, _windowAction->Offline ? Opposition::Offline : Opposition::Online);
    }

    // No search goes on behind another window. A match that has begun brings its own sound.
    void DeInit() override
    {
        if (!std::exchange(_hasStarted, false) && _games.Ensured() && _music.Ensured()) {
            _games->AbortSearchingMatch();
            _music->SetSoundLoop("lr_menu_loop", 1);
            // The popups that have waited for a rematch may come now.
            _bus->Publish(
                feedback::SetPopupManagerFlagMessage{this, feedback::PopupFlag::ShowDuringMatch, false});
        }
        BaseWindow::DeInit();
    }

    void ShowMatch(const VOGameTemplate& match)
    {
        _nameText->SetText(Loca::Get(match.NameKey()));
        _rulesText->SetText(Loca::Get(match.RulesKey()));
        std::vector<triggers::VOActionWithChance> money = match.WinRewards;
        std::erase_if(money,
            [](auto& reward) { return !engine::RefCast<triggers::GrantBalanceAction>(reward.Action); });
        _winRewardList->Show<triggers::ActionViewModel>(
            money, [](auto& row, auto& reward) { row.Show(reward); });
        _winRewardTitle->SetActive(!money.empty());
        for (const engine::Handle<ui::ListConfig>& stake : {_homeStake, _opponentStake}) {
            stake->Show<feedback::PriceDisplayConfig>(
                match.Price.Totals(), [](auto& row, auto& part) { row.SetPrice(part); });
        }
        _homeStake->GetObject().SetActive(match.Price.Sum() > 0);
    }

    void OnTimerTick() override
    {
        _secondsText->SetText(fmt::format("{:02}:{:02}", _searchTimer / 60, _searchTimer % 60));
        ++_searchTimer;
    }

    // The dots that are not shown keep their room, so that the words stand still.
    engine::Routine ShowDots()
    {
        const std::string status = Loca::Get("matchmaking_window_status_text");
        for (int dots = 0;; dots = (dots + 1) % (kDots + 1)) {
            _statusText->SetText(status + std::string(dots, '.') + "<color=#00000000>"
                + std::string(kDots - dots, '.') + "</color>");
            co_await engine::Seconds(0.5);
        }
    }

    void OnOpponentFound(const engine::Ref<club::VOGameTeam>& team)
    {
        _dots.Stop();
        StopTimer();
        _unknownOpponent->SetActive(false);
        _opponent->SetTeam(team);
        _opponentStake->GetObject().SetActive(_homeStake->GetObject().IsActiveSelf());
        _statusText->SetText(Loca::Get("matchmaking_window_starting_game"));
        _abortButton->SetInteractable(false);
        _secondsText->SetColour(_countDownColour);
        StartRoutine(CountDown());
    }

    engine::Routine CountDown()
    {
        for (int left = kCountDown; left >= 0; --left) {
            ShowSecond(left);
            co_await engine::Seconds(1);
        }
        _hasStarted = true;
        _games->StartGame();
    }

    void ShowSecond(int left)
    {
        _secondsText->SetText(std::to_string(left));
        engine::Tween::PunchScale(_secondsText->GetObject(), {0.25F, 0.25F, 0}, 0.4F);
        feedback::Sounds::PlaySound("count");
    }

    engine::Handle<engine::Label> _statusText, _secondsText, _nameText, _rulesText;
    engine::Colour _clockColour, _countDownColour;
    engine::Handle<ui::ListConfig> _winRewardList, _homeStake, _opponentStake;
    engine::Handle<SimpleGameTeamViewModel> _localPlayer, _opponent;
    engine::Handle<engine::Object> _winRewardTitle, _unknownOpponent;
    engine::Handle<engine::Button> _abortButton;

    engine::Ref<MatchmakingWindowAction> _shownAction;
    int _searchTimer = 0; // seconds
    bool _hasStarted = false;
    engine::RoutineHandle _dots;
    core::EnsuredService<IGameManager> _games;
    core::EnsuredService<club::ITeamManager> _teamManager;
    core::EnsuredService<feedback::IMusicManager> _music;
};

const engine::Table MatchmakingWindow::kTable =
    engine::Describe<MatchmakingWindow, ui::BaseWindow>("MatchmakingWindow",
        {
            {"StatusText", &MatchmakingWindow::_statusText},
            {"SecondsText", &MatchmakingWindow::_secondsText},
            {"ClockColour", &MatchmakingWindow::_clockColour},
            {"CountDownColour", &MatchmakingWindow::_countDownColour},
            {"NameText", &MatchmakingWindow::_nameText},
            {"RulesText", &MatchmakingWindow::_rulesText},
            {"WinRewardTitle", &MatchmakingWindow::_winRewardTitle},
            {"WinRewardList", &MatchmakingWindow::_winRewardList},
            {"LocalPlayer", &MatchmakingWindow::_localPlayer},
            {"Opponent", &MatchmakingWindow::_opponent},
            {"UnknownOpponent", &MatchmakingWindow::_unknownOpponent},
            {"AbortButton", &MatchmakingWindow::_abortButton},
            {"HomeStake", &MatchmakingWindow::_homeStake},
            {"OpponentStake", &MatchmakingWindow::_opponentStake},
        });

}
}
