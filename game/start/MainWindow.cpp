#include "club/PlayerManager.h"
#include "club/TeamManager.h"
#include "core/Localization.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Control.h"
#include "engine/draw/Renderer.h"
#include "feedback/popups/PopupMessages.h"
#include "match_flow/GameManager.h"
#include "online/RelayConnectionManager.h"
#include "park/office/IncomeProvider.h"
#include "triggers/UnlockManager.h"
#include "ui/Destinations.h"

namespace start {
namespace {

using namespace ui;

// The club's hub: from here the player gets everywhere.
class MainWindow final : public BaseWindow {
public:
    void OnShopClicked() { Open("ShopWindow"); }
    void OnFriendsClicked() { Open("FriendsWindow"); }
    void OnLeagueClicked() { Open("LeagueWindow"); }
    void OnAchievementsClicked()
    {
        OpenWindow(*_bus.Service(), "AchievementWindow", {}, WindowMode::ShowOverlay);
    }
    void OnTeamClicked() { Open("TeamWindow"); }
    void OnManagementClicked()
    {
        OpenIfUnlocked("ManagementWindow", triggers::UnlockableFeature::ManagementUI);
    }
    void OnTournamentClicked()
    {
        OpenWindow(*_bus.Service(), "TournamentWindow", {}, WindowMode::ShowOverlay);
    }
    void OnSearchMatch() { Open("MatchSelectionWindow"); }
    void OnPacksClicked() { OpenIfUnlocked("BoosterWindow", triggers::UnlockableFeature::Booster); }

    // A match against the computer.
    void OnStart()
    {
        if (!_teamManager->ValidateActiveTeam()) {
            ShowPopup(core::Loca::Get("popup_team_not_enough_players_text"),
                core::Loca::Get("popup_team_not_enough_players_title"));
            return;
        }
        if (_playerManager->PlayerLimitReached()) {
            _playerManager->HandleTeamLimit(WindowType());
            return;
        }
        _buttonTraining->SetInteractable(false); // a second press would start a second match
        const auto gameTemplate = _gameManager->FirstTemplate(match_flow::GameType::Offline);
        _gameManager->ShowMatchMakingWindow(gameTemplate, match_flow::Opposition::Offline);
        _gameManager->SearchMatch(gameTemplate, match_flow::Opposition::Offline);
    }

    void CollectMoney() { _incomeProvider->CollectIncome(); }

    static const engine::Table kTable;

private:
    void Init() override
    {
        BaseWindow::Init();
        MayNotClose = CloseRestriction::HardwareButton;
        _buttonTraining->SetInteractable(true);
        // However the player has come here, the grounds' clocks run again.
        if (_connection.Ensured())
            _connection->DisconnectService();
        SetBackdrop(GetObject().GetAbove<engine::Canvas>()->PaintOrder());
    }

    void DeInit() override
    {
        SetBackdrop({});
        BaseWindow::DeInit();
    }

    // Crowd and footballer never stand still behind this window. Without a graphics card, two processors
    // would draw them for as long as it is open.
    static void SetBackdrop(std::optional<int> order)
    {
        if (engine::Renderer* const renderer = engine::Renderer::Find(); renderer && renderer->IsSoftware())
            renderer->SetBackdrop(order);
    }

    void OpenIfUnlocked(const std::string& window, triggers::UnlockableFeature feature)
    {
        if (_unlocks->Require(feature))
            Open(window);
    }

    void Open(const std::string& window) { OpenWindow(*_bus.Service(), window); }

    engine::Handle<engine::Button> _buttonTraining;
    core::EnsuredService<triggers::IUnlockManager> _unlocks;
    core::EnsuredService<club::IPlayerManager> _playerManager;
    core::EnsuredService<club::ITeamManager> _teamManager;
    core::EnsuredService<match_flow::IGameManager> _gameManager;
    core::EnsuredService<online::IRelayConnectionManager> _connection;
    core::EnsuredService<park::IIncomeProvider> _incomeProvider;
};

const engine::Table MainWindow::kTable = engine::Describe<MainWindow, BaseWindow>("MainWindow",
    {
        {"ButtonTraining", &MainWindow::_buttonTraining},
    },
    {
        {"OnStart", &MainWindow::OnStart},
        {"OnPacksClicked", &MainWindow::OnPacksClicked},
        {"OnLeagueClicked", &MainWindow::OnLeagueClicked},
        {"OnAchievementsClicked", &MainWindow::OnAchievementsClicked},
        {"OnTeamClicked", &MainWindow::OnTeamClicked},
        {"OnManagementClicked", &MainWindow::OnManagementClicked},
        {"OnTournamentClicked", &MainWindow::OnTournamentClicked},
        {"OnSearchMatch", &MainWindow::OnSearchMatch},
        {"OnFriendsClicked", &MainWindow::OnFriendsClicked},
        {"OnShopClicked", &MainWindow::OnShopClicked},
        {"CollectMoney", &MainWindow::CollectMoney},
    });

}
}
