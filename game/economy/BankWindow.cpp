#include "core/Localization.h"
#include "core/StringUtils.h"
#include "economy/Bank.h"
#include "economy/PaymentManager.h"
#include "economy/PriceTexts.h"
#include "engine/base/Text.h"
#include "engine/canvas/Toggle.h"
#include "feedback/Icons.h"
#include "model/economy/ExchangeChanges.h"
#include "ui/Pieces.h"
#include "ui/widgets/AmountPager.h"

#include <algorithm>

namespace economy {
namespace {

using core::StringUtils;

// Turns premium currency into the default currency or into booster points.
class BankWindow final : public ui::WindowFor<BankWindowAction> {
public:
    void SwitchToDefaultMode(bool isOn)
    {
        if (isOn)
            ChangeMode(BankMode::ExchangeGold);
    }

    void SwitchToBoosterMode(bool isOn)
    {
        if (isOn)
            ChangeMode(BankMode::ExchangeBoosterPoints);
    }

    void SwitchToPremium(bool isOn)
    {
        if (isOn)
            OpenPaymentWindow(*_bus.Service());
    }

    void OnValueChanged()
    {
        const int amount = _pager->CurrentAmount();
        _exchangeToValue->SetText(
            StringUtils::FormatNumber(ExchangeGain(_changes->Club(), Wanted(), amount)));
        _exchangeButton->SetInteractable(amount > 0);
    }

    void OnExchangeButtonClicked()
    {
        const int amount = _pager->CurrentAmount();
        if (_mode == BankMode::ExchangeGold)
            _payments->ShowConfirmationPopup(
                ExchangeDiamondsRequest{.DiamondAmount = amount}, Question("exchange_diamonds"));
        else
            _payments->ShowConfirmationPopup(
                ExchangeBoosterPointsRequest{.DiamondAmount = amount}, Question("exchange_booster_points"));
    }

    static const engine::Table kTable;

private:
    void Init() override
    {
        WindowFor::Init();
        On<BalanceChanged>([this](auto&) { ResetPager(0); });
        OnWindowActionChanged();
    }

    void OnWindowActionChanged() override
    {
        const BankMode mode = _windowAction ? _windowAction->Mode : BankMode::ExchangeGold;
        (mode == BankMode::ExchangeGold ? _defaultToggle : _boosterToggle)->SetOn(true);
        ChangeMode(mode); // A tab that is on already tells nobody.
    }

    Currency Wanted() const
    {
        return _mode == BankMode::ExchangeGold ? Currency::Default : Currency::Booster_point;
    }

    void ChangeMode(BankMode mode)
    {
        _mode = mode;
        ui::SetIcon(_wantedIcon,
            mode == BankMode::ExchangeGold ? "icon_coins" : feedback::Icons::CURRENCY_BOOSTER_POINTS);
        const int premium = SmallestExchange();
        _rate->SetText(StringWithIcon({Currency::Premium, premium}) + "  =  "
            + StringWithIcon({Wanted(), ExchangeGain(_changes->Club(), Wanted(), premium)}));
        ResetPager(premium);
    }

    // Returns for how much premium currency the gain has no fraction.
    int SmallestExchange() const
    {
        constexpr int kMost = 10;
        const model::Club& club = _changes->Club();
        const float rate = ExchangeRate(club, Wanted());
        int premium = 1;
        while (premium < kMost
            && static_cast<float>(ExchangeGain(club, Wanted(), premium))
                != rate * static_cast<float>(premium))
            ++premium;
        return premium;
    }

    void ResetPager(int amount)
    {
        const int most = GetMaxPossibleBuyAmount(_changes->Club(), {Currency::Premium, 1});
        _pager->Init(0, most, std::min(amount, most));
        OnValueChanged();
    }

    Confirmation Question(const std::string& stem) const
    {
        const int amount = _pager->CurrentAmount();
        const std::string gain = StringUtils::FormatNumber(ExchangeGain(_changes->Club(), Wanted(), amount));
        return {core::Loca::Get(stem + "_title"),
            core::Loca::Get(stem + "_content", {{"premiumAmount", amount}, {"defaultAmount", gain}}),
            feedback::Icons::GetIconForCurrency(Wanted())};
    }

    engine::Handle<ui::AmountPager> _pager;
    engine::Handle<engine::Label> _exchangeToValue, _rate;
    engine::Handle<engine::Image> _wantedIcon;
    engine::Handle<engine::Button> _exchangeButton;
    engine::Handle<engine::Toggle> _defaultToggle, _boosterToggle;
    BankMode _mode = BankMode::ExchangeGold;
    core::EnsuredService<net::IChanges> _changes;
    core::EnsuredService<IPaymentManager> _payments;
};

const engine::Table BankWindow::kTable = engine::Describe<BankWindow, ui::BaseWindow>("BankWindow",
    {
        {"DefaultAmountPager", &BankWindow::_pager},
        {"ExchangeToValue", &BankWindow::_exchangeToValue},
        {"Rate", &BankWindow::_rate},
        {"WantedIcon", &BankWindow::_wantedIcon},
        {"ExchangeButton", &BankWindow::_exchangeButton},
        {"DefaultToggle", &BankWindow::_defaultToggle},
        {"BoosterToggle", &BankWindow::_boosterToggle},
    },
    {
        {"SwitchToDefaultMode", &BankWindow::SwitchToDefaultMode},
        {"SwitchToBoosterMode", &BankWindow::SwitchToBoosterMode},
        {"SwitchToPremium", &BankWindow::SwitchToPremium},
        {"OnValueChanged", &BankWindow::OnValueChanged},
        {"OnExchangeButtonClicked", &BankWindow::OnExchangeButtonClicked},
    });

}
}
