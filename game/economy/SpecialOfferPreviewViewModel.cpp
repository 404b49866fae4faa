/*
 * Shows a special offer as a preview, or hides itself when there is none. Show keeps the offer,
 * writes its texts and its price, and switches between the default and the special objects. The
 * click methods do not act on the offer but send it up from this object, so Show has to come
 * before them.
 */
#include "economy/SpecialOfferPreviewViewModel.h"

#include "core/Localization.h"
#include "core/StringUtils.h"
#include "feedback/Icons.h"
#include "ui/Pieces.h"

namespace economy {

using core::Loca;

const engine::Table SpecialOfferPreviewViewModel::kTable =
    engine::Describe<SpecialOfferPreviewViewModel, engine::Component>("SpecialOfferPreviewViewModel",
        {
            {"Title", &SpecialOfferPreviewViewModel::_title},
            {"Description", &SpecialOfferPreviewViewModel::_description},
            {"PriceTextDefault", &SpecialOfferPreviewViewModel::_priceTextDefault},
            {"PriceTextSpecial", &SpecialOfferPreviewViewModel::_priceTextSpecial},
            {"CurrencyIcons", &SpecialOfferPreviewViewModel::_currencyIcons},
            {"defaultObjects", &SpecialOfferPreviewViewModel::_defaultObjects},
            {"specialObjects", &SpecialOfferPreviewViewModel::_specialObjects},
        },
        {{"OnClick", &SpecialOfferPreviewViewModel::OnClick},
            {"OnBuyClicked", &SpecialOfferPreviewViewModel::OnBuyClicked}});

void SpecialOfferPreviewViewModel::Show(
    const engine::Ref<VOSpecialOffer>& offer, const engine::Ref<VOSpecialOfferTemplate>& kind)
{
    _offer = offer;
    GetObject().SetActive(static_cast<bool>(offer));
    // `kind` is read below this point, so it may be null without an offer but has to come with
    // one.
    if (!offer)
        return;
    // An offer with the id "spring" takes its texts from "offer_spring_title" and
    // "offer_spring_description".
    _title->SetText(Loca::Get("offer_" + offer->Id.Value() + "_title"));
    _description->SetText(Loca::Get("offer_" + offer->Id.Value() + "_description"));
    const std::string price = Loca::Get(
        "payment_offer_text_offer", {{"offer", core::StringUtils::FormatNumber(kind->BasePrice.Amount)}});
    _priceTextDefault->SetText(price);
    _priceTextSpecial->SetText(price);
    for (const engine::Handle<engine::Image>& icon : _currencyIcons)
        ui::SetIcon(icon, feedback::Icons::GetIconForCurrency(kind->BasePrice.Currency));
    // The two sets get opposite values, so a view that is filled again for another kind of offer
    // leaves nothing of the old set visible.
    const bool isFeatured = kind->FeatureType != triggers::FeaturedType::None;
    for (const engine::Handle<engine::Object>& part : _defaultObjects)
        part->SetActive(!isFeatured);
    for (const engine::Handle<engine::Object>& part : _specialObjects)
        part->SetActive(isFeatured);
}

// The receiver is named by a plain string, so the compiler does not notice if its name changes.
void SpecialOfferPreviewViewModel::OnClick() { GetObject().SendUpwards("OnOfferClicked", _offer); }

void SpecialOfferPreviewViewModel::OnBuyClicked() { GetObject().SendUpwards("BuySpecialOffer", _offer); }

}
