#include "park/office/IncomeProvider.h"

#include "app/reminders/Reminder.h"
#include "core/InitializableService.h"
#include "core/Localization.h"
#include "core/StringUtils.h"
#include "economy/BalanceWidget.h"
#include "economy/PaymentManager.h"
#include "feedback/effects/VisualEffects.h"
#include "feedback/popups/PopupMessages.h"
#include "model/app/Settings.h"
#include "model/park/IncomeRules.h"
#include "net/ClubChangedMessage.h"

namespace park {
namespace {

using core::Loca;

class IncomeManager final : public IIncomeProvider, public core::InitializableService {
public:
    IncomeManager(core::Service<core::IMessageBus> bus, core::Service<net::IChanges> changes,
        core::Service<economy::IPaymentManager> payments)
        : _bus(bus)
        , _changes(changes)
        , _payments(payments)
    {
    }

    void CollectIncome() override
    {
        if (GetCurrentMoney(_changes->Club()) < 1)
            return;
        const auto data = engine::MakeRef<CollectIncomeNotificationData>();
        data->CollectedMoney =
            _changes->Make(CollectIncomeCommand(), net::IChanges::Send::WithTheOthers, {}, net::LogRefusal)
                .CollectedMoney;
        const auto next = GetNextUpgrade(_changes->Club());
        data->UpgradeAvailable = IsUpgradeAvailable(_changes->Club());
        data->NextUpgradeLevel = next ? next->MinLevel : 0;
        _bus->Publish(feedback::ShowPopupMessage(
            this, {"CollectIncomeNotification", {{Loca::Get("alert_button_ok")}}, data}));
        economy::CollectMoney(
            *_bus, economy::Currency::Default, data->CollectedMoney, feedback::kScreenMiddle);
    }

    void UpgradeIncome() override
    {
        if (!IsUpgradeAvailable(_changes->Club()))
            return;
        const std::string bonus = core::StringUtils::FormatNumber(GetNextUpgrade(_changes->Club())->Bonus);
        _payments->ShowConfirmationPopup(UpgradeIncomeRequest(),
            {Loca::Get("upgrade_income_title"), Loca::Get("upgrade_income_text", {{"amount", bonus}})});
    }

private:
    void InitializeSelf() override
    {
        On<core::AllInitializedMessage>([this](auto&) { SchedulePushNotification(); });
        On<net::ClubChangedMessage>([this](auto&) { SchedulePushNotification(); });
        IsInitializedSelf = true;
    }

    void SchedulePushNotification()
    {
        const model::Club& club = _changes->Club();
        const int64_t seconds = SecondsUntilFull(club).value_or(0);
        const bool isWanted = club.User->Settings->NotificationIncomeFullEnabled && seconds > 0;
        _reminder.Set(isWanted ? core::EpochTime(club.Now.ToLong() + seconds) : core::EpochTime());
    }

    core::Service<core::IMessageBus> _bus;
    core::Service<net::IChanges> _changes;
    core::Service<economy::IPaymentManager> _payments;
    app::Reminder _reminder{app::PushNotificationType::IncomeFull, "push_notification_income_full"};
};

}

std::unique_ptr<IIncomeProvider> MakeIncomeManager(core::Service<core::IMessageBus> bus,
    core::Service<net::IChanges> changes, core::Service<economy::IPaymentManager> payments)
{
    return std::make_unique<IncomeManager>(bus, changes, payments);
}

}
