#include "app/account/UserManager.h"
#include "club/LeagueManager.h"
#include "club/PlayerManager.h"
#include "club/TeamManager.h"
#include "club/league/LeagueViewModel.h"
#include "club/look/AvatarView.h"
#include "economy/PaymentManager.h"
#include "economy/PriceTexts.h"
#include "feedback/popups/BaseNotification.h"
#include "match_flow/result/GameRewardWindow.h"
#include "match_flow/search/MatchSearch.h"
#include "model/match_flow/ResultChanges.h"
#include "triggers/RewardList.h"
#include "ui/BaseWindow.h"
#include "ui/text/LocalizedLabel.h"
#include "ui/widgets/ButtonWithGraphic.h"

#include <algorithm>
#include <utility>

namespace club {
namespace {

using core::Loca;
using enum LeagueThresholdType;

constexpr auto kGolden = triggers::ActionViewModel::Look::Golden;

// Returns what a run earns that ends so: the rewards of that threshold and of all below it.
triggers::VisualizableActions RewardsFrom(const VOLeagueTemplate& league, LeagueThresholdType outcome)
{
    triggers::Actions rewards;
    for (const LeagueThresholdType type : {Champion, Promotion, Hold, Relegation}) {
        if (const VOLeagueThreshold* const threshold = type >= outcome ? ThresholdOf(league, type) : nullptr)
            rewards.insert(rewards.end(), threshold->Rewards.begin(), threshold->Rewards.end());
    }
    return match_flow::CombineRewards(rewards);
}

// Returns the league with that number, which is empty when there is none.
engine::Ref<VOLeagueTemplate> LeagueNumbered(const ILeagueManager& leagues, int number)
{
    for (const engine::Ref<VOLeagueTemplate>& league : leagues.Templates()) {
        if (league->League == number)
            return league;
    }
    return {};
}

struct LeagueEndedNotificationData : feedback::BaseNotificationData {
    std::string ButtonText;
    triggers::VisualizableActions Rewards;
    feedback::NotificationDelegate OnClose;
};

struct LeagueResultNotificationData : LeagueEndedNotificationData {
    engine::Ref<VOLeagueTemplate> CurrentLeague;
    LeagueThresholdType ThresholdType{};
    std::string TextKey;
};

// The club has won its league. Every way out of the popup ends the run and gives the rewards.
class LeagueEndedNotification final : public feedback::AbstractNotification<LeagueEndedNotificationData> {
public:
    static const engine::Table kTable;

private:
    void ProcessData(const LeagueEndedNotificationData& data) override
    {
        _onClose = data.OnClose;
        _button->SetText(data.ButtonText);
        triggers::ShowRewards(*_actionSwipeConfig, data.Rewards, kGolden);
    }

    engine::Handle<ui::ButtonWithGraphic> _button;
    engine::Handle<ui::SwipeListConfig> _actionSwipeConfig;
};

const engine::Table LeagueEndedNotification::kTable =
    engine::Describe<LeagueEndedNotification, feedback::BaseNotification>("LeagueEndedNotification",
        {
            {"Button", &LeagueEndedNotification::_button},
            {"ActionSwipeConfig", &LeagueEndedNotification::_actionSwipeConfig},
        });

// The run is over without the title. The popup shows what it has earned, and then the league that follows.
class LeagueResultNotification final : public feedback::AbstractNotification<LeagueResultNotificationData> {
public:
    void ShowNextLeagueInfo()
    {
        const engine::Ref<VOLeagueTemplate> following = std::exchange(_following, nullptr);
        if (!following) {
            Close();
            return;
        }
        const VOLeagueThreshold* const title = ThresholdOf(*following, Champion);
        Show("popup_league_next_result_text_" + KeyOf(_outcome), *following,
            "popup_league_result_reward_text_" + KeyOf(_outcome),
            title ? triggers::Visualizable(title->Rewards) : triggers::VisualizableActions());
    }

    static const engine::Table kTable;

private:
    void ProcessData(const LeagueResultNotificationData& data) override
    {
        _onClose = data.OnClose;
        _outcome = data.ThresholdType;
        const int step = (_outcome == Relegation) - (_outcome == Promotion);
        _following = LeagueNumbered(*_leagueManager.Service(), data.CurrentLeague->League + step);
        _light->SetActive(_outcome != Relegation);
        Show(data.TextKey, *data.CurrentLeague, "popup_league_result_reward_text", data.Rewards);
    }

    void Show(const std::string& textKey, const VOLeagueTemplate& league, const std::string& rewardKey,
        const triggers::VisualizableActions& rewards)
    {
        _frame->SetText(Loca::Get(textKey, {{"league", Loca::Get(league.NameKey())}}));
        _rewardLabel->SetText(Loca::Get(rewardKey));
        _rewardLabel->GetObject().SetActive(!rewards.empty());
        triggers::ShowRewards(*_actionSwipeConfig, rewards, kGolden);
    }

    // A prefab can only add behind what it includes, but the figure belongs before the texts.
    void OnAwake() override
    {
        AbstractNotification::OnAwake();
        _avatarView->GetObject().Parent()->SetSiblingIndex(0);
    }

    void Init() override
    {
        AbstractNotification::Init();
        const auto squad = _playerManager->GetUserPlayers();
        const auto first = std::ranges::find_if(
            squad, [](const auto& player) { return player->PlayerType == PlayerType::Player; });
        _avatarView->Show(first == squad.end() ? nullptr : (*first)->Avatar);
    }

    void LateInit() override
    {
        AbstractNotification::LateInit();
        _avatarView->Play(_outcome == Promotion ? "cheer_var03"
                : _outcome == Hold              ? "cheer_var04"
                                                : "angry_var01");
    }

    engine::Handle<engine::Label> _rewardLabel;
    engine::Handle<ui::SwipeListConfig> _actionSwipeConfig;
    engine::Handle<AvatarView> _avatarView;
    engine::Handle<engine::Object> _light;
    core::EnsuredService<ILeagueManager> _leagueManager;
    core::EnsuredService<IPlayerManager> _playerManager;
    LeagueThresholdType _outcome{};
    engine::Ref<VOLeagueTemplate> _following; // until it has been shown
};

const engine::Table LeagueResultNotification::kTable =
    engine::Describe<LeagueResultNotification, feedback::BaseNotification>("LeagueResultNotification",
        {
            {"RewardLabel", &LeagueResultNotification::_rewardLabel},
            {"ActionSwipeConfig", &LeagueResultNotification::_actionSwipeConfig},
            {"AvatarView", &LeagueResultNotification::_avatarView},
            {"Light", &LeagueResultNotification::_light},
        },
        {{"ShowNextLeagueInfo", &LeagueResultNotification::ShowNextLeagueInfo}});

// The club's run of league matches and the way to the next one. A run that is decided ends here.
class LeagueWindow final : public ui::BaseWindow, public ui::ILocaTokenProvider {
public:
    void OnStartClicked()
    {
        const engine::Ref<VOLeagueTemplate> league = _leagueManager->GetUserLeagueTemplate();
        if (_leagueManager->UserLeagueInfo()->PlayedGames >= league->MaxGames)
            return;
        if (const auto failure = economy::CheckPrice(_changes->Club(), league->Price);
            failure != economy::PaymentFailure::None) {
            _payments->ShowFailMessage(failure, league->Price);
            return;
        }
        const auto start = [leagues = _leagueManager.Service()] { leagues->SearchMatch(); };
        if (!_teamManager->ValidateTeamForMatch(ITeamManager::Popup::Show, start))
            start();
    }

    core::LocaTokens LocaTokens() const override
    {
        const VOLeagueTemplate& league = *_leagueManager->GetUserLeagueTemplate();
        const VOUserLeagueInfo& run = *_leagueManager->UserLeagueInfo();
        const auto lower = LeagueNumbered(*_leagueManager.Service(), league.League + 1);
        const auto points = [&](LeagueThresholdType type, const char* none) {
            const VOLeagueThreshold* const threshold = ThresholdOf(league, type);
            return threshold ? std::to_string(threshold->Points) : none;
        };
        return {{"current_league_name", Loca::Get(league.NameKey())},
            {"lower_league_name", lower ? Loca::Get(lower->NameKey()) : "NO LOWER LEAGUE"},
            {"champion_points", points(Champion, "")},
            {"promotion_points", points(Promotion, "NO PROMOTION POINTS")},
            {"hold_points", points(Hold, "NO HOLD POINTS")},
            {"relegation_points", points(Relegation, " NO RELEGATION POINTS")},
            {"games_left", league.MaxGames - run.PlayedGames}, {"current_points", run.Points},
            {"victory_points", kPointsForWin}, {"draw_points", kPointsForDraw}};
    }

    static const engine::Table kTable;

private:
    void Init() override
    {
        BaseWindow::Init();
        if (_playerManager->PlayerLimitReached())
            _playerManager->HandleTeamLimit(WindowType());
        _userManager->EnsureName(*this);
        _search->PrepareSearchMatch();
        On<match_flow::GameRewardsGrantedMessage>([this](auto&) { Refresh(); }); // A result may come late.
        Refresh();
    }

    void DeInit() override
    {
        if (_search.Ensured())
            _search->UnPrepareSearchMatch();
        BaseWindow::DeInit();
    }

    void Refresh()
    {
        const engine::Ref<VOLeagueTemplate> league = _leagueManager->GetUserLeagueTemplate();
        const VOUserLeagueInfo& run = *_leagueManager->UserLeagueInfo();
        const std::string price =
            league->Price.Sum() > 0 ? " " + economy::StringWithIcons(league->Price) : "";
        _buttonStart->SetText(Loca::Get("league_button_start_game", {{"price", price}}));
        _buttonStart->SetInteractable(run.PlayedGames < league->MaxGames);
        _leagueViewModel->SetData(*league, run);
        if (const std::optional<LeagueThresholdType> outcome = _leagueManager->Outcome())
            ShowOutcome(league, *outcome);
    }

    void ShowOutcome(const engine::Ref<VOLeagueTemplate>& league, LeagueThresholdType outcome)
    {
        const auto data = engine::MakeRef<LeagueResultNotificationData>();
        data->CurrentLeague = league;
        data->ThresholdType = outcome;
        data->Rewards = RewardsFrom(*league, outcome);
        data->OnClose = [window = engine::Handle(this),
                            fly = triggers::FlyWhenClosed(*_bus.Service(), data->Rewards)](
                            feedback::INotification& popup) {
            if (window && window->EndLeague())
                fly(popup);
        };
        if (outcome == Champion) {
            data->Title = Loca::Get("popup_league_ended_champion_title");
            data->Content =
                Loca::Get("popup_league_ended_champion_text", {{"league", Loca::Get(league->NameKey())}});
            data->ButtonText = Loca::Get("popup_league_ended_champion_button_text");
        } else {
            const bool staysAtTop =
                outcome == Promotion && !LeagueNumbered(*_leagueManager.Service(), league->League - 1);
            const std::string ending = staysAtTop ? "top" : KeyOf(outcome);
            data->Title = Loca::Get("popup_league_result_title_" + ending);
            data->TextKey = "popup_league_result_text_" + ending;
        }
        const char* const popup =
            outcome == Champion ? "LeagueEndedNotification" : "LeagueResultNotification";
        _bus->Publish(feedback::ShowPopupMessage(this, {popup, {}, data}));
    }

    // Returns false when the run has been ended already.
    bool EndLeague()
    {
        if (!_leagueManager->Outcome())
            return false;
        _leagueManager->EndLeague();
        Refresh();
        return true;
    }

    engine::Handle<ui::ButtonWithGraphic> _buttonStart;
    engine::Handle<LeagueViewModel> _leagueViewModel;
    core::EnsuredService<ILeagueManager> _leagueManager;
    core::EnsuredService<match_flow::IMatchSearch> _search;
    core::EnsuredService<ITeamManager> _teamManager;
    core::EnsuredService<IPlayerManager> _playerManager;
    core::EnsuredService<app::IUserManager> _userManager;
    core::EnsuredService<economy::IPaymentManager> _payments;
    core::EnsuredService<net::IChanges> _changes;
};

const engine::Table LeagueWindow::kTable = engine::Describe<LeagueWindow, ui::BaseWindow>("LeagueWindow",
    {{"ButtonStart", &LeagueWindow::_buttonStart}, {"LeagueViewModel", &LeagueWindow::_leagueViewModel}},
    {{"OnStartClicked", &LeagueWindow::OnStartClicked}});

}
}
