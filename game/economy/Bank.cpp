#include "economy/Bank.h"

#include "triggers/UnlockManager.h"
#include "ui/Destinations.h"

namespace economy {
namespace {

constexpr const char* kBank = "BankWindow";
constexpr const char* kPremiumShop = "PremiumShopWindow";

void Open(core::IMessageBus& bus, const char* window, const engine::Ref<ui::BaseWindowAction>& action)
{
    const core::EnsuredService<ui::INavigator> navigator;
    const std::string shown =
        navigator.Ensured() && navigator->CurrentNavigate() ? navigator->CurrentNavigate()->ScreenType : "";
    const bool isWithin = shown == kBank || shown == kPremiumShop;
    ui::Navigate destination{&bus, window, ui::NavigateAction::Show,
        ui::WindowMode::ShowOverlay | ui::WindowMode::ShowBalance, action};
    destination.KeepWindowAction = !isWithin;
    destination.Animate = !isWithin; // The two windows look like tabs of one.
    bus.Publish(destination);
}

}

bool OpenBank(core::IMessageBus& bus, BankMode mode)
{
    if (!core::EnsuredService<triggers::IUnlockManager>()->Require(triggers::UnlockableFeature::Bank))
        return false;
    const auto action = engine::MakeRef<BankWindowAction>();
    action->Mode = mode;
    Open(bus, kBank, action);
    return true;
}

void OpenPaymentWindow(core::IMessageBus& bus) { Open(bus, kPremiumShop, {}); }

}
