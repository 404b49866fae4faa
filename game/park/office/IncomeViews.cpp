#include "core/DateUtils.h"
#include "core/Localization.h"
#include "core/StringUtils.h"
#include "feedback/popups/BaseNotification.h"
#include "model/club/LeagueRules.h"
#include "model/park/IncomeRules.h"
#include "model/park/VOIncome.h"
#include "net/Changes.h"
#include "park/office/IncomeProvider.h"
#include "ui/Pieces.h"
#include "ui/widgets/LevelLockComponent.h"
#include "ui/widgets/ProgressBar.h"

namespace park {
namespace {

using core::Loca;
using core::StringUtils;

core::LocaTokens TimeToken(int64_t seconds)
{
    return {{"time", core::DateUtils::timeSpanString(static_cast<double>(seconds))}};
}

// The cash box on the main screen. It counts each second, and shines once nothing more fits in.
class IncomeInfoComponent final : public ui::ViewModelBehavior {
public:
    void OnCollectClicked() { GetObject().SendUpwards("CollectMoney", engine::Receiver::Required); }
    void OnUpgradeClicked() { _income->UpgradeIncome(); }

    static const engine::Table kTable;

private:
    void Init() override
    {
        ViewModelBehavior::Init();
        On<IncomeChangedMessage>([this](auto&) { OnTimerTick(); });
        StartTimer(1);
    }

    void OnTimerTick() override
    {
        const model::Club& club = _changes->Club();
        const int amount = GetCurrentMoney(club);
        const std::optional<int64_t> seconds = SecondsUntilFull(club);
        _amount->SetText(StringUtils::FormatNumber(amount));
        ui::SetAmount(_incomeProgressBar, amount, club.User->Income->MaxMoney);
        _collectButton->SetInteractable(amount > 0);
        _sparkleEffect->SetActive(seconds == 0);
        _timerText->GetObject().SetActive(seconds.has_value());
        _timerText->SetText(seconds > 0 ? Loca::Get("income_limit_reached_timer", TimeToken(*seconds))
                                        : Loca::Get("income_limit_reached"));
    }

    engine::Handle<engine::Button> _collectButton;
    engine::Handle<ui::ProgressBar> _incomeProgressBar;
    engine::Handle<engine::Label> _amount, _timerText;
    engine::Handle<engine::Object> _sparkleEffect;
    core::EnsuredService<net::IChanges> _changes;
    core::EnsuredService<IIncomeProvider> _income;
};

const engine::Table IncomeInfoComponent::kTable =
    engine::Describe<IncomeInfoComponent, ui::ViewModelBehavior>("IncomeInfoComponent",
        {
            {"CollectButton", &IncomeInfoComponent::_collectButton},
            {"IncomeProgressBar", &IncomeInfoComponent::_incomeProgressBar},
            {"Amount", &IncomeInfoComponent::_amount},
            {"TimerText", &IncomeInfoComponent::_timerText},
            {"SparkleEffect", &IncomeInfoComponent::_sparkleEffect},
        },
        {
            {"OnCollectClicked", &IncomeInfoComponent::OnCollectClicked},
            {"OnUpgradeClicked", &IncomeInfoComponent::OnUpgradeClicked},
        });

// Says what was in the cash box, when it is full again, and how the club can earn more.
class CollectIncomeNotification final : public feedback::AbstractNotification<CollectIncomeNotificationData> {
public:
    void Upgrade()
    {
        if (!IsOpen())
            return;
        Close();
        _income->UpgradeIncome();
    }

    static const engine::Table kTable;

private:
    void ProcessData(const CollectIncomeNotificationData& data) override
    {
        _frame->SetIcon("icon_coins");
        _frame->SetTitle(Loca::Get(
            "income_collected_title", {{"amount", StringUtils::FormatNumber(data.CollectedMoney)}}));
        _levelLock->GetObject().SetActive(data.NextUpgradeLevel > 0 || data.UpgradeAvailable);
        _levelLock->Refresh(data.NextUpgradeLevel,
            data.UpgradeAvailable ? ui::LevelLockState::Unlocked : ui::LevelLockState::Locked, {});
        ShowNextLeague(_changes->Club());
    }

    void ShowNextLeague(const model::Club& club)
    {
        const auto current = ::club::GetUserLeagueTemplate(club);
        engine::Ref<::club::VOLeagueTemplate> next;
        for (const auto& league : ::club::LeaguesOf(*club.Templates)) {
            if (current ? league->League + 1 == current->League : !next || league->League > next->League)
                next = league;
        }
        _nextLeagueInfo->GetObject().Parent()->SetActive(static_cast<bool>(next));
        if (!next)
            return;
        const auto hourly = [](float rate) {
            return StringUtils::FormatNumber(static_cast<int64_t>(rate * 60));
        };
        _nextLeagueInfo->SetText(Loca::Get("current_income_info",
            {{"new_income", hourly(next->IncomeFactor * club.Templates->Constant("income_per_minute"))},
                {"income", hourly(GetCurrentIncomePerMinute(club))},
                {"league", Loca::Get(next->NameKey())}}));
    }

    void Init() override
    {
        AbstractNotification::Init();
        StartTimer(1);
    }

    void OnTimerTick() override
    {
        const std::optional<int64_t> seconds = SecondsUntilFull(_changes->Club());
        _frame->SetText(seconds ? Loca::Get("income_collected_text", TimeToken(*seconds)) : "");
    }

    engine::Handle<engine::Label> _nextLeagueInfo;
    engine::Handle<ui::LevelLockComponent> _levelLock;
    core::EnsuredService<net::IChanges> _changes;
    core::EnsuredService<IIncomeProvider> _income;
};

const engine::Table CollectIncomeNotification::kTable =
    engine::Describe<CollectIncomeNotification, feedback::BaseNotification>("CollectIncomeNotification",
        {
            {"NextLeagueInfo", &CollectIncomeNotification::_nextLeagueInfo},
            {"LevelLock", &CollectIncomeNotification::_levelLock},
        },
        {{"Upgrade", &CollectIncomeNotification::Upgrade}});

}
}
