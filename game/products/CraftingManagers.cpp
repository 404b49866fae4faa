/*
 * Turns parts into the product they make, and craftable items into dust. ConvertProduct compares
 * the club's parts with the required amount: too few leads to an offer to pay for the rest, enough
 * for one conversion to a simple message, and more to a popup with a pager. Conversions and
 * completed purchases both end in Celebrate. MillCraftable likewise tells one item from several.
 * The popups answer later through callbacks that hold `this`, so the managers must outlive them.
 */
#include "products/CraftingManagers.h"

#include "core/Localization.h"
#include "economy/PaymentManager.h"
#include "feedback/effects/EffectsHelper.h"
#include "feedback/popups/PopupMessages.h"
#include "feedback/sound/Sounds.h"
#include "model/products/CraftingChanges.h"
#include "model/products/WarehouseRules.h"
#include "products/AmountNotifications.h"
#include "products/ProductUtils.h"

namespace products {
namespace {

using core::Loca;
using economy::PaymentFailure;

class ProductConverterManager final : public IProductConverterManager {
public:
    ProductConverterManager(core::Service<core::IMessageBus> bus, core::Service<net::IChanges> changes,
        core::Service<economy::IPaymentManager> payments)
        : _bus(bus)
        , _changes(changes)
        , _payments(payments)
    {
    }

    void ConvertProduct(const engine::Ref<VOProductTemplate>& part) override
    {
        // This has to be published before any new popup, or it would close that one instead.
        _bus->Publish(feedback::CloseCurrentPopupMessage{this, false});
        const int count = GetProductCount(_changes->Club(), part->Id);
        const int required = part->ConvertibleInfo->RequiredAmount;
        // Past this check count / required is at least 1. The division drops the remainder: 25
        // parts with 10 required offer 2 conversions and leave 5 over. RequiredAmount must be
        // above zero, as it is the divisor.
        if (count < required)
            return CompleteConvertible(part, required - count);

        const std::string title = Loca::Get("convert_product_popup_title");
        const core::LocaTokens tokens{{"amount", count / required}, {"name", NameOfResult(*part)}};
        if (count / required == 1) {
            return _bus->Publish(feedback::ShowTextMessage(this,
                Loca::Get("convert_product_popup_content", tokens), title, IconOfResult(*part),
                {{{Loca::Get("alert_button_ok"), [this, part](auto&) { Convert(*part, 1); }}}}));
        }
        const auto data = engine::MakeRef<AmountNotificationData>();
        data->Title = title;
        data->Content = Loca::Get("convert_products_popup_content", tokens);
        data->Product = part;
        data->MaxAmount = data->StartAmount = count / required;
        // The callback holds its own reference to the part, because the popup is answered after
        // this method has returned.
        data->OnConfirmed = [this, part](int factor) { Convert(*part, factor); };
        _bus->Publish(feedback::ShowPopupMessage(this, {"ConvertManyNotification", {}, data}));
    }

private:
    std::string NameOfResult(const VOProductTemplate& part) const
    {
        return ProductUtils::GetTranslation(part.ConvertibleInfo->Result);
    }

    std::string IconOfResult(const VOProductTemplate& part) const
    {
        // The club's data must contain the result of the part, since it is dereferenced here.
        return ProductUtils::GetProductImageName(*FindResultOf(_changes->Club(), part));
    }

    // `factor` counts conversions and not parts; it lies between 1 and count / required.
    void Convert(const VOProductTemplate& part, int factor)
    {
        _changes->Make(ConvertProductCommand{.ProductId = part.Id, .Factor = factor});
        Celebrate(part);
    }

    void CompleteConvertible(const engine::Ref<VOProductTemplate>& part, int missingCount)
    {
        const model::Club& club = _changes->Club();
        const std::optional<economy::VOPrice> dust = CalcPrice(club, *part, PayWith::Dust);
        const std::optional<economy::VOPrice> gems = CalcPrice(club, *part, PayWith::Premium);
        // A price that does not exist counts as one that cannot be paid.
        const auto isAffordable = [&](const auto& price) {
            return price && CheckPrice(club, *price) == PaymentFailure::None;
        };
        // With neither price payable, the failure is about dust if there is a dust price, and
        // otherwise about gems. A part with no price at all is reported as Invalid.
        if (!isAffordable(dust) && !isAffordable(gems)) {
            const std::optional<economy::VOPrice> asked = dust ? dust : gems;
            return asked ? _payments->ShowFailMessage(CheckPrice(club, *asked), *asked)
                         : _payments->ShowFailMessage(PaymentFailure::Invalid, {});
        }

        // Dust is preferred whenever it suffices. If it does not, the check above has already
        // shown that gems do.
        const CompleteConvertibleRequest request{.ProductId = part->Id, .UsePremium = !isAffordable(dust)};
        // The premium texts need a dust price that the club cannot pay: at a price of 50 with 20
        // in hand, gems are offered with those texts. A part without a dust price is paid with
        // gems too, but under the ordinary texts.
        const std::string key = request.UsePremium && dust ? "complete_parts_premium" : "complete_parts";
        // `required` is the dust price here and not the number of parts, and it is 0 when there is
        // none.
        const core::LocaTokens tokens{
            {"missing", missingCount}, {"required", dust ? dust->Amount : 0}, {"name", NameOfResult(*part)}};
        _payments->ShowConfirmationPopup(request,
            {Loca::Get(key + "_title"), Loca::Get(key + "_text", tokens), IconOfResult(*part)},
            [this, part](auto&) { Celebrate(*part); });
    }

    void Celebrate(const VOProductTemplate& part)
    {
        using namespace feedback;
        const engine::Ref<VOProductTemplate> result = FindResultOf(_changes->Club(), part);
        // A result that is itself convertible is a part again, so it flies to the parts instead of
        // the warehouse.
        const auto store = result->Has(ProductCategory::convertible) ? EffectsHelper::Store::Parts
                                                                     : EffectsHelper::Store::Warehouse;
        Sounds::PlaySound(Sounds::UPGRADE);
        EffectsHelper::PlayDropProduct(
            *_bus, ProductUtils::GetProductImageSprite(*result), store, kScreenMiddle, Drop::Yes);
        EffectsHelper::PlayParticles(*_bus, "XPSparcleEffect_Explosion", kScreenMiddle);
        if (result->IsPlayer()) { // No list of this screen will show him.
            _bus->Publish(ShowTextMessage(this, Loca::Get("convert_product_joins_text"),
                Loca::Get("convert_product_joins", {{"name", NameOfResult(part)}}), IconOfResult(part)));
        }
    }

    core::Service<core::IMessageBus> _bus;
    core::Service<net::IChanges> _changes;
    core::Service<economy::IPaymentManager> _payments;
};

class CraftingManager final : public ICraftingManager {
public:
    CraftingManager(core::Service<core::IMessageBus> bus, core::Service<net::IChanges> changes)
        : _bus(bus)
        , _changes(changes)
        , _discarded(bus->Subscribe<ProductsDiscardedMessage>(
              [](auto&) { feedback::Sounds::PlaySound("trashcan"); }))
    {
    }

    void MillCraftable(const engine::Ref<VOProductTemplate>& craftable, int amount) override
    {
        _bus->Publish(feedback::CloseCurrentPopupMessage{this, false});
        // The product must have crafting info, as value() throws without it. The gain is for one
        // item; the popup with the pager multiplies it.
        const economy::VOPrice gain{economy::Currency::Dust, craftable->CraftingInfo.value().DustGain};
        const std::string title = Loca::Get("popup_mill_craftable_title");
        // Both ways of asking share this step: the question passes 1, the pager the number chosen.
        const auto mill = [this, craftable](int chosen) {
            _changes->Make(MillCraftableCommand{.ProductId = craftable->Id, .Amount = chosen});
        };
        // `amount` is the most that may be milled. With 1 there is nothing to choose, so a yes or
        // no question is enough; with 4 the pager runs from 1 to 4 and starts at 4.
        if (amount == 1) {
            return _bus->Publish(feedback::ShowTextMessageYesNo(
                this, Loca::Get("popup_mill_craftable_content"), title,
                ProductUtils::GetProductImageName(*craftable), [mill](auto&) { mill(1); }, {gain},
                feedback::PopupFlag::Default, feedback::Question::Loss));
        }
        const auto data = engine::MakeRef<AmountNotificationData>();
        data->Title = title;
        data->Content = Loca::Get("popup_mill_craftables_content");
        data->Product = craftable;
        data->MaxAmount = data->StartAmount = amount;
        data->Gain = gain;
        data->OnConfirmed = mill;
        _bus->Publish(feedback::ShowPopupMessage(this, {"MillCraftableNotification", {}, data}));
    }

private:
    core::Service<core::IMessageBus> _bus;
    core::Service<net::IChanges> _changes;
    // Held as a member so that the sound for discarded products lasts as long as the manager.
    engine::Subscription _discarded;
};

}

std::unique_ptr<IProductConverterManager> MakeProductConverterManager(core::Service<core::IMessageBus> bus,
    core::Service<net::IChanges> changes, core::Service<economy::IPaymentManager> payments)
{
    return std::make_unique<ProductConverterManager>(bus, changes, payments);
}

std::unique_ptr<ICraftingManager> MakeCraftingManager(
    core::Service<core::IMessageBus> bus, core::Service<net::IChanges> changes)
{
    return std::make_unique<CraftingManager>(bus, changes);
}

}
