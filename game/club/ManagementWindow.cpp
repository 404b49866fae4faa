#include "app/account/UserManager.h"
#include "club/look/EmblemViewModel.h"
#include "core/Localization.h"
#include "economy/PaymentManager.h"
#include "feedback/popups/PopupMessages.h"
#include "model/app/AccountChanges.h"
#include "model/app/LevelChanges.h"
#include "model/club/VOUserLeagueInfo.h"
#include "model/park/EmployeeRules.h"
#include "park/office/EmployeeViews.h"
#include "tasks/TaskWindow.h"
#include "ui/Destinations.h"
#include "ui/Pieces.h"
#include "ui/lists/ListProvider.h"
#include "ui/text/LocalizedLabel.h"
#include "ui/widgets/ProgressBar.h"

namespace club {
namespace {

using core::Loca;

// The club's office: its emblem, name, level and league, who works for it, and its tasks.
class ManagementWindow final : public ui::BaseWindow, public ui::ILocaTokenProvider {
public:
    core::LocaTokens LocaTokens() const override
    {
        const app::UserLevel level = app::LevelOf(_changes->Club());
        return {{"current_level", level.Level}, {"levelup_games_left", level.NextLevelXp - level.Xp},
            {"next_level", level.Level + 1}};
    }

    static const engine::Table kTable;

private:
    void Init() override
    {
        BaseWindow::Init();
        On<app::UserNameChangedMessage>([this](auto&) { ShowClub(); });
        On<app::XpChanged>([this](auto&) { ShowClub(); });
        ShowClub();
        StartTimer(1);
    }

    // The staff's time counts down, and a place is vacant when it is over.
    void OnTimerTick() override { RefreshEmployeeSlots(); }

    void ShowClub()
    {
        const model::Club& club = _changes->Club();
        _emblem->SetEmblem(club.User->Emblem);
        _userName->SetText(engine::WithoutMarkup(club.User->Username));
        _leagueName->SetText(Loca::Get(club.User->LeagueInfo->CurrentLeague.Value() + "_name"));

        const app::UserLevel level = app::LevelOf(club);
        const int64_t earned = level.Xp - level.CurrentLevelXp,
                      needed = level.NextLevelXp - level.CurrentLevelXp;
        _levelText->SetText(Loca::Get("level_bar_text", {{"level", level.Level}}));
        _xpText->SetText(
            level.MaxLevelReached ? "" : Loca::Get("level_bar_xp", {{"xp", ui::Fraction(earned, needed)}}));
        if (level.MaxLevelReached)
            ui::SetAmount(_levelProgressBar, 1, 1);
        else
            ui::SetAmount(_levelProgressBar, std::min(earned, needed), needed);
    }

    void RefreshEmployeeSlots()
    {
        _employeeSlotList->Show<park::EmployeeSlotViewModel>(engine::AllOf<park::EmployeeType>(),
            [](auto& slot, park::EmployeeType type) { slot.Show(type); });
    }

    void OnAddEmployee(park::EmployeeType type)
    {
        const auto data = engine::MakeRef<park::BuyEmployeeNotificationData>();
        data->Type = type;
        data->OnChosen = [self = engine::Handle(this)](const park::VOEmployeeTemplate& employee) {
            core::EnsuredService<economy::IPaymentManager>()->ExecuteRequest(
                park::BuyEmployeeRequest{.TemplateId = employee.Id});
            if (self)
                self->RefreshEmployeeSlots();
        };
        _bus->Publish(feedback::ShowPopupMessage({this}, {"BuyEmployeeNotification", {}, data}));
    }

    void AcceptTask() { tasks::OpenTaskWindow(*_bus.Service()); }
    void OnTaskClicked(const tasks::TaskRef& task) { tasks::OpenTaskWindow(*_bus.Service(), task); }

    void EditEmblem()
    {
        ui::OpenWindow(*_bus.Service(), "EmblemEditorWindow", {}, ui::WindowMode::ShowOverlay);
    }

    void EditUserName()
    {
        core::EnsuredService<app::IUserManager>()->EditUserName(app::IUserManager::Abort::Allowed);
    }

    engine::Handle<EmblemViewModel> _emblem;
    engine::Handle<engine::Label> _userName, _leagueName, _levelText, _xpText;
    engine::Handle<ui::ProgressBar> _levelProgressBar;
    engine::Handle<ui::ListConfig> _employeeSlotList;
    core::EnsuredService<net::IChanges> _changes;
};

const engine::Table ManagementWindow::kTable =
    engine::Describe<ManagementWindow, ui::BaseWindow>("ManagementWindow",
        {
            {"Emblem", &ManagementWindow::_emblem},
            {"UserName", &ManagementWindow::_userName},
            {"LeagueName", &ManagementWindow::_leagueName},
            {"LevelText", &ManagementWindow::_levelText},
            {"XpText", &ManagementWindow::_xpText},
            {"LevelProgressBar", &ManagementWindow::_levelProgressBar},
            {"EmployeeSlotList", &ManagementWindow::_employeeSlotList},
        },
        {
            {"OnAddEmployee", &ManagementWindow::OnAddEmployee},
            {"AcceptTask", &ManagementWindow::AcceptTask},
            {"OnTaskClicked", &ManagementWindow::OnTaskClicked},
            {"EditEmblem", &ManagementWindow::EditEmblem},
            {"EditUserName", &ManagementWindow::EditUserName},
        });

}
}
