#include "core/DateUtils.h"
#include "core/Localization.h"
#include "economy/Bank.h"
#include "economy/OfferTexts.h"
#include "economy/PremiumPaymentManager.h"
#include "engine/base/Text.h"
#include "engine/canvas/Toggle.h"
#include "feedback/popups/BaseNotification.h"
#include "model/triggers/RewardActions.h"
#include "net/Changes.h"
#include "triggers/RewardList.h"
#include "ui/Pieces.h"

#include <algorithm>

// The screens for what sponsors pay and for timed packages. Nothing on them can be bought.
namespace economy {
namespace {

using core::Loca;
using triggers::ActionViewModel;
using triggers::VisualizableActions;

std::string TextKey(const VOPaymentConfig& entry, const char* ending)
{
    return engine::ReplaceAll(entry.PackageId, ".", "_") + ending;
}

std::string IconOf(const engine::Ref<VOPaymentConfig>& entry, const char* otherwise)
{
    return !entry || entry->IconName.empty() ? otherwise : entry->IconName;
}

// Returns the rewards with an amount of premium currency before them, if that is more than nothing.
VisualizableActions WithPremium(int amount, VisualizableActions rewards)
{
    const auto premium = engine::MakeRef<triggers::GrantBalanceAction>();
    premium->Currency = Currency::Premium;
    premium->Amount = amount;
    if (amount > 0)
        rewards.insert(rewards.begin(), premium);
    return rewards;
}

// Tells the player what he has been paid.
class PaymentSuccessfulNotification final
    : public feedback::AbstractNotification<PaymentSuccessfulNotificationData> {
public:
    static const engine::Table kTable;

private:
    void ProcessData(const PaymentSuccessfulNotificationData& data) override
    {
        const VOUserPayment& payment = *data.PaymentData;
        const VisualizableActions rewards =
            WithPremium(payment.Amount, triggers::Visualizable(payment.Rewards));
        _frame->SetIcon(IconOf(_changes->Club().Templates->Payments->GetPaymentConfig(payment.PackageId),
            "top_offer_chest_simple"));
        triggers::ShowRewards(*_rewards, rewards, ActionViewModel::Look::Plain);
        _onClose = triggers::FlyWhenClosed(*_bus.Service(), rewards);
    }

    engine::Handle<ui::SwipeListConfig> _rewards;
    core::EnsuredService<net::IChanges> _changes;
};

// The card of one amount of premium currency, with all that comes with it.
class PaymentItemViewModel final : public engine::Component {
public:
    void Show(const engine::Ref<VOPaymentConfig>& entry)
    {
        const model::Club& club = _changes->Club();
        const VisualizableActions rewards =
            triggers::SortedForDisplay(club.Templates->Payments->RewardsOf(*entry, club.Now));
        _actionList->Show<ActionViewModel>(
            WithPremium(entry->Value, rewards), [](auto& row, auto& reward) { row.Show(reward); });
        _title->SetText(Loca::Get(TextKey(*entry, "_name")));
        _description->SetText(Loca::Get(TextKey(*entry, "_desc"), {{"amount", entry->Value}}));
        ui::SetIcon(_icon, IconOf(entry, "top_offer_chest_simple"));
        _bestPriceFlag->SetActive(entry->IsBestPrice);
        _bonusFlag->SetActive(entry->BonusValue > 0);
        _bonusText->SetText("+" + std::to_string(entry->BonusValue) + "%");
    }

    static const engine::Table kTable;

private:
    engine::Handle<engine::Label> _title, _description, _bonusText;
    engine::Handle<engine::Image> _icon;
    engine::Handle<engine::Object> _bestPriceFlag, _bonusFlag;
    engine::Handle<ui::ListConfig> _actionList;
    core::EnsuredService<net::IChanges> _changes;
};

// Shows where premium currency comes from. It looks like the third tab of the bank.
class PremiumShopWindow final : public ui::BaseWindow {
public:
    void SwitchToGold(bool isOn) { SwitchToBank(isOn, BankMode::ExchangeGold); }
    void SwitchToBoosterPoints(bool isOn) { SwitchToBank(isOn, BankMode::ExchangeBoosterPoints); }

    static const engine::Table kTable;

private:
    void Init() override
    {
        BaseWindow::Init();
        _premiumToggle->SetOn(true);
        _paymentItemSwipeList->Show<PaymentItemViewModel>(
            _manager->GetPaymentConfigs(PaymentItemCategory::common),
            [](auto& card, auto& entry) { card.Show(entry); });
    }

    void LateInit() override
    {
        BaseWindow::LateInit();
        _paymentItemSwipeList->JumpToItem(_paymentItemSwipeList->Count() - 1);
    }

    void SwitchToBank(bool isOn, BankMode mode)
    {
        if (isOn && !OpenBank(*_bus.Service(), mode))
            _premiumToggle->SetOn(true);
    }

    engine::Handle<ui::SwipeListConfig> _paymentItemSwipeList;
    engine::Handle<engine::Toggle> _premiumToggle;
    core::EnsuredService<IPremiumPaymentManager> _manager;
};

// Returns the record of the package while it is open to the club, else an empty one.
engine::Ref<VOPaymentPackage> FindUnlocked(net::IChanges& changes, const VOPaymentConfig& entry)
{
    return core::FindById(changes.Club().User->UnlockedPaymentPackages, entry.PackageId);
}

// Returns the time that a package has left. When there is none, it ends the package and returns nothing.
std::optional<std::string> CountDown(net::IChanges& changes, const VOPaymentConfig& entry)
{
    const engine::Ref<VOPaymentPackage> package = FindUnlocked(changes, entry);
    if (!package)
        return std::nullopt;
    if (const core::EpochTime& end = package->PackageExpirationTime; end && end.GetRemainingSeconds() > 0)
        return core::DateUtils::timeSpanString(static_cast<double>(end.GetRemainingSeconds()));
    changes.Make(PaymentPackageExpiredCommand{entry.PackageId});
    return std::nullopt;
}

struct PremiumPackagesNotificationData : feedback::BaseNotificationData {
    engine::Ref<VOPaymentConfig> PackageConfig;
};

void OpenAsNotification(core::IMessageBus& bus, const engine::Ref<VOPaymentConfig>& entry)
{
    const auto data = engine::MakeRef<PremiumPackagesNotificationData>();
    data->Title = Loca::Get(TextKey(*entry, "_name"));
    data->Content = Loca::Get(TextKey(*entry, "_description"));
    data->PackageConfig = entry;
    bus.Publish(feedback::ShowPopupMessage(&bus, {"PremiumPackagesNotification", {}, data}));
}

// Shows one timed package, and closes when its time is up.
class PremiumPackagesNotification final
    : public feedback::AbstractNotification<PremiumPackagesNotificationData> {
public:
    static const engine::Table kTable;

private:
    void ProcessData(const PremiumPackagesNotificationData& data) override
    {
        _package = data.PackageConfig;
        const engine::Ref<VOPaymentPackage> unlocked = FindUnlocked(*_changes.Service(), *_package);
        _frame->SetIcon(IconOf(_package, "icon_starter_package_large"));
        triggers::ShowRewards(
            *_rewards, triggers::Visualizable(_package->Actions), ActionViewModel::Look::Golden);
        ShowOptionalText(*_signText, *_sign, TextKey(*_package, "_sign_text"));
        _originalPriceText->SetText(Loca::Get("payment_package_original_price_text",
            {{"originalPrice", unlocked ? unlocked->OriginalPrice : 0}}));
    }

    void LateInit() override
    {
        BaseNotification::LateInit();
        StartTimer(1);
    }

    void OnTimerTick() override
    {
        if (const std::optional<std::string> time = CountDown(*_changes.Service(), *_package))
            _time->SetText(Loca::Get("special_offer_time_text", {{"time", *time}}));
        else
            Close();
    }

    engine::Handle<ui::SwipeListConfig> _rewards;
    engine::Handle<engine::Label> _time, _originalPriceText, _signText;
    engine::Handle<engine::Object> _sign;
    engine::Ref<VOPaymentConfig> _package;
    core::EnsuredService<net::IChanges> _changes;
};

// The button of a timed package.
class PaymentPackageViewModel final : public ui::ViewModelBehavior {
public:
    void Show(const engine::Ref<VOPaymentConfig>& package)
    {
        _package = package;
        ui::SetIcon(_icon, IconOf(package, "icon_starter_package"));
    }

    void Open() { OpenAsNotification(*_bus.Service(), _package); }

    static const engine::Table kTable;

private:
    // The timer starts late: its first tick may end the package, and the list must be complete by then.
    void LateInit() override { StartTimer(1); }

    void OnTimerTick() override
    {
        const engine::Ref<VOPaymentConfig> package = _package;
        _time->SetText(CountDown(*_changes.Service(), *package).value_or(""));
    }

    engine::Handle<engine::Image> _icon;
    engine::Handle<engine::Label> _time;
    engine::Ref<VOPaymentConfig> _package;
    core::EnsuredService<net::IChanges> _changes;
};

// Lists a button for each package that is open, and shows a package that opens meanwhile.
class PaymentPackagePreviewWidget final : public ui::ViewModelBehavior {
public:
    static const engine::Table kTable;

private:
    void Init() override
    {
        ViewModelBehavior::Init();
        On<UnlockedPaymentPackagesChangedMessage>([this](auto& message) {
            if (message.NewPackage)
                OpenAsNotification(*_bus.Service(), message.NewPackage);
            Refresh();
        });
        Refresh();
    }

    void Refresh()
    {
        if (_manager.Ensured())
            _packageList->Show<PaymentPackageViewModel>(_manager->GetUnlockedPaymentPackageConfigs(),
                [](auto& button, auto& package) { button.Show(package); });
    }

    engine::Handle<ui::ListConfig> _packageList;
    core::EnsuredService<IPremiumPaymentManager> _manager;
};

const engine::Table PaymentSuccessfulNotification::kTable =
    engine::Describe<PaymentSuccessfulNotification, feedback::BaseNotification>(
        "PaymentSuccessfulNotification", {{"Rewards", &PaymentSuccessfulNotification::_rewards}});

const engine::Table PaymentItemViewModel::kTable =
    engine::Describe<PaymentItemViewModel, engine::Component>("PaymentItemViewModel",
        {
            {"Title", &PaymentItemViewModel::_title},
            {"Description", &PaymentItemViewModel::_description},
            {"Icon", &PaymentItemViewModel::_icon},
            {"BestPriceFlag", &PaymentItemViewModel::_bestPriceFlag},
            {"BonusFlag", &PaymentItemViewModel::_bonusFlag},
            {"BonusText", &PaymentItemViewModel::_bonusText},
            {"ActionList", &PaymentItemViewModel::_actionList},
        });

const engine::Table PremiumShopWindow::kTable =
    engine::Describe<PremiumShopWindow, ui::BaseWindow>("PremiumShopWindow",
        {{"PaymentItemSwipeList", &PremiumShopWindow::_paymentItemSwipeList},
            {"PremiumToggle", &PremiumShopWindow::_premiumToggle}},
        {{"SwitchToGold", &PremiumShopWindow::SwitchToGold},
            {"SwitchToBoosterPoints", &PremiumShopWindow::SwitchToBoosterPoints}});

const engine::Table PremiumPackagesNotification::kTable =
    engine::Describe<PremiumPackagesNotification, feedback::BaseNotification>("PremiumPackagesNotification",
        {
            {"Rewards", &PremiumPackagesNotification::_rewards},
            {"Time", &PremiumPackagesNotification::_time},
            {"OriginalPriceText", &PremiumPackagesNotification::_originalPriceText},
            {"Sign", &PremiumPackagesNotification::_sign},
            {"SignText", &PremiumPackagesNotification::_signText},
        });

const engine::Table PaymentPackageViewModel::kTable =
    engine::Describe<PaymentPackageViewModel, ui::ViewModelBehavior>("PaymentPackageViewModel",
        {{"Icon", &PaymentPackageViewModel::_icon}, {"Time", &PaymentPackageViewModel::_time}},
        {{"Open", &PaymentPackageViewModel::Open}});

const engine::Table PaymentPackagePreviewWidget::kTable =
    engine::Describe<PaymentPackagePreviewWidget, ui::ViewModelBehavior>(
        "PaymentPackagePreviewWidget", {{"PackageList", &PaymentPackagePreviewWidget::_packageList}});

}
}
