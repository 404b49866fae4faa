#include "economy/BalanceWidget.h"

#include "app/account/UserMessages.h"
#include "core/Initializer.h"
#include "core/StringUtils.h"
#include "economy/Bank.h"
#include "engine/base/Text.h"
#include "engine/canvas/Label.h"
#include "engine/movement/Tween.h"
#include "engine/scene/Object.h"
#include "feedback/Icons.h"
#include "feedback/effects/EffectsHelper.h"
#include "feedback/sound/Sounds.h"
#include "net/Changes.h"
#include "ui/ViewModelBehavior.h"

#include <algorithm>
#include <array>

namespace economy {
namespace {

constexpr float kCounting = 1; // seconds

// What the club has to spend. The amounts count to each new value and lead to where one gets more.
class BalanceWidget final : public ui::ViewModelBehavior {
public:
    static inline engine::Handle<BalanceWidget> Instance; // the one that was shown last

    int Flying = 0; // how often money is on its way here

    glm::vec3 DropLocation(Currency currency) const
    {
        const auto icon = currency == Currency::Premium ? _premiumIcon
            : currency == Currency::Booster_point       ? _boosterPointIcon
                                                        : _defaultIcon;
        return icon->Transform().Position();
    }

    // Leaves money out of the count while it flies; a negative amount gives it back.
    void Withhold(Currency currency, int64_t amount)
    {
        if (Counter* const counter = CounterOf(currency)) {
            counter->Withheld += amount;
            Count(*counter);
        }
    }

    void ShowGoldExchangeWindow() { OpenBank(*_bus.Service(), BankMode::ExchangeGold); }
    void ShowBoosterExchangeWindow() { OpenBank(*_bus.Service(), BankMode::ExchangeBoosterPoints); }
    void ShowPaymentWindow() { OpenPaymentWindow(*_bus.Service()); }

    static const engine::Table kTable;

private:
    struct Counter {
        economy::Currency Currency{};
        engine::Handle<engine::Label> Label;
        int64_t Shown = 0;
        int64_t Withheld = 0;
        engine::Tween Counting;
    };

    void OnAwake() override
    {
        _counters = {Counter{Currency::Default, _currencyDefault},
            Counter{Currency::Premium, _currencyPremium},
            Counter{Currency::Booster_point, _currencyBoosterPoint}};
    }

    void Init() override
    {
        ViewModelBehavior::Init();
        Instance = this;
        On<app::UserDataReceivedMessage>([this](auto&) { ShowAtOnce(); });
        // The mark between the thousands comes with the texts, which may be later than the record.
        On<core::AllInitializedMessage>([this](auto&) { ShowAtOnce(); });
        On<CurrencyChangedMessage>([this](auto& message) {
            if (Counter* const counter = CounterOf(message.Currency))
                Count(*counter);
        });
        ShowAtOnce();
    }

    Counter* CounterOf(Currency currency)
    {
        const auto found = std::ranges::find(_counters, currency, &Counter::Currency);
        return found == _counters.end() ? nullptr : &*found;
    }

    int64_t TargetOf(const Counter& counter) const
    {
        if (!_changes.Ensured() || !_changes->Club().User)
            return 0;
        return std::max<int64_t>(0, BalanceOf(_changes->Club(), counter.Currency) - counter.Withheld);
    }

    void ShowAtOnce()
    {
        for (Counter& counter : _counters) {
            counter.Counting.Cancel();
            Show(counter, TargetOf(counter));
        }
    }

    void Count(Counter& counter)
    {
        counter.Counting.Cancel();
        const int64_t target = TargetOf(counter);
        if (target == counter.Shown)
            return;
        counter.Counting = engine::Tween::Value(GetObject(), static_cast<double>(counter.Shown),
            static_cast<double>(target), kCounting, [&counter](double value) {
                Show(counter, engine::ToInt64(value));
            }).With(engine::Ease::SineInOut);
    }

    static void Show(Counter& counter, int64_t amount)
    {
        counter.Shown = amount;
        counter.Label->SetText(core::StringUtils::FormatNumber(amount));
    }

    engine::Handle<engine::Label> _currencyDefault, _currencyPremium, _currencyBoosterPoint;
    engine::Handle<engine::Object> _defaultIcon, _premiumIcon, _boosterPointIcon;
    std::array<Counter, 3> _counters;
    core::EnsuredService<net::IChanges> _changes;
};

const engine::Table BalanceWidget::kTable =
    engine::Describe<BalanceWidget, ui::ViewModelBehavior>("BalanceWidget",
        {
            {"CurrencyDefault", &BalanceWidget::_currencyDefault},
            {"CurrencyPremium", &BalanceWidget::_currencyPremium},
            {"CurrencyBoosterPoint", &BalanceWidget::_currencyBoosterPoint},
            {"DefaultIcon", &BalanceWidget::_defaultIcon},
            {"PremiumIcon", &BalanceWidget::_premiumIcon},
            {"BoosterPointIcon", &BalanceWidget::_boosterPointIcon},
        },
        {
            {"ShowGoldExchangeWindow", &BalanceWidget::ShowGoldExchangeWindow},
            {"ShowBoosterExchangeWindow", &BalanceWidget::ShowBoosterExchangeWindow},
            {"ShowPaymentWindow", &BalanceWidget::ShowPaymentWindow},
        });

void Fly(core::IMessageBus& bus, Currency currency, int64_t amount, const glm::vec3& from,
    feedback::OnEffectDone landed)
{
    const engine::Handle<BalanceWidget> target = BalanceWidget::Instance;
    if (target)
        ++target->Flying;
    feedback::EffectsHelper::PlayMove(
        bus, feedback::Icons::GetIconForCurrency(currency), engine::ToInt32(static_cast<double>(amount)),
        from, GetDropLocationForCurrency(currency),
        [&bus, target, landed = std::move(landed)] {
            if (landed)
                landed();
            if (!target)
                return;
            --target->Flying;
            bus.Publish(MoneyLandedMessage{&bus});
        },
        feedback::EffectsHelper::kDroppedResource, feedback::Drop::Yes);
}

}

glm::vec3 GetDropLocationForCurrency(Currency currency)
{
    return BalanceWidget::Instance ? BalanceWidget::Instance->DropLocation(currency)
                                   : feedback::kScreenMiddle;
}

bool IsMoneyFlying() { return BalanceWidget::Instance && BalanceWidget::Instance->Flying > 0; }

void PlayMoneyEffect(core::IMessageBus& bus, Currency currency, int64_t amount, const glm::vec3& from)
{
    Fly(bus, currency, amount, from, {});
}

void PlayPaymentEffect(core::IMessageBus& bus, Currency currency, int64_t amount, const glm::vec3& to)
{
    feedback::EffectsHelper::PlayMove(bus, feedback::Icons::GetIconForCurrency(currency),
        engine::ToInt32(static_cast<double>(amount)), GetDropLocationForCurrency(currency), to);
}

void WithholdMoney(Currency currency, int64_t amount)
{
    if (BalanceWidget::Instance)
        BalanceWidget::Instance->Withhold(currency, amount);
}

void CollectMoney(core::IMessageBus& bus, Currency currency, int64_t amount, const glm::vec3& from)
{
    if (!BalanceWidget::Instance)
        return;
    WithholdMoney(currency, amount);
    Fly(bus, currency, amount, from, [currency, amount] {
        feedback::Sounds::PlaySound("coin");
        WithholdMoney(currency, -amount);
    });
}

}
