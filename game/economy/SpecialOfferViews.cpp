#include "core/DateUtils.h"
#include "core/Localization.h"
#include "economy/OfferTexts.h"
#include "economy/SpecialOffersManager.h"
#include "engine/movement/Animator.h"
#include "feedback/PriceDisplayConfig.h"
#include "feedback/popups/BaseNotification.h"
#include "net/Changes.h"
#include "triggers/RewardList.h"
#include "ui/Pieces.h"

#include <algorithm>

namespace economy {
namespace {

using core::Loca;

int64_t SecondsLeft(const engine::Ref<VOSpecialOffer>& offer)
{
    return offer->OfferExpirationTime ? offer->OfferExpirationTime.GetRemainingSeconds() : 0;
}

std::string TimeLeft(const engine::Ref<VOSpecialOffer>& offer)
{
    return core::DateUtils::timeSpanString(static_cast<double>(SecondsLeft(offer)));
}

// Returns the offer that ends last. The button shows it, and the popup begins with it.
engine::Ref<VOSpecialOffer> FeaturedOf(const SpecialOffers& offers)
{
    return std::ranges::max(offers, {}, SecondsLeft);
}

// Shows the open offers one at a time, with arrows between them.
class SpecialOffersNotification final : public feedback::AbstractNotification<SpecialOffersNotificationData> {
public:
    void Turn(int pages)
    {
        const int last = static_cast<int>(_offers.size()) - 1;
        _page = std::clamp(_page + pages, 0, last);
        _previous->SetActive(_page > 0);
        _next->SetActive(_page < last);

        const VOSpecialOfferTemplate& kind = *_manager->GetTemplate(Offer()->Id);
        const std::string id = kind.Id.Value();
        _frame->SetIcon("icon_" + id + "_large");
        _frame->SetTitle(Loca::Get("offer_" + id + "_title"));
        _frame->SetText(Loca::Get("offer_" + id + "_description"));
        ShowOptionalText(*_signText, *_sign, "offer_" + id + "_sign_text");
        ShowOptionalText(*_titleUpper, _titleUpper->GetObject(), "offer_" + id + "_desc_title_upper_text");
        ShowOptionalText(*_titleLower, _titleLower->GetObject(), "offer_" + id + "_desc_title_lower_text");
        triggers::ShowRewards(
            *_rewards, triggers::Visualizable(kind.Actions), triggers::ActionViewModel::Look::Golden);
        _price->SetPrice(kind.BasePrice);
        _offerAmount->SetActive(kind.MaxBuyCount >= 1);
        _offerAmountText->SetText(Loca::Get(
            "special_offer_amount_text", {{"bought", Offer()->BuyCount}, {"available", kind.MaxBuyCount}}));
        OnTimerTick();
    }

    // Turns to that offer, if it is one of those that are shown.
    void OnOfferClicked(const engine::Ref<VOSpecialOffer>& offer)
    {
        if (const auto found = std::ranges::find(_offers, offer); found != _offers.end())
            Turn(static_cast<int>(found - _offers.begin()) - _page);
    }

    void OnBuyClicked() { BuySpecialOffer(Offer()); }

    void BuySpecialOffer(const engine::Ref<VOSpecialOffer>& offer)
    {
        if (!IsOpen())
            return;
        _manager->BuySpecialOffer(*offer);
        Close();
    }

    static const engine::Table kTable;

private:
    const engine::Ref<VOSpecialOffer>& Offer() const { return _offers.at(static_cast<size_t>(_page)); }

    void ProcessData(const SpecialOffersNotificationData& data) override
    {
        _offers = data.Offers;
        _page = 0;
        OnOfferClicked(FeaturedOf(_offers));
    }

    void Init() override
    {
        BaseNotification::Init();
        StartTimer(1);
    }

    // The offer may have ended, or have been bought, while this popup waited for its turn.
    void OnTimerTick() override
    {
        _time->SetText(Loca::Get("special_offer_time_text", {{"time", TimeLeft(Offer())}}));
        _priceButton->SetInteractable(static_cast<bool>(FindBuyableOffer(_changes->Club(), Offer()->Id)));
    }

    engine::Handle<ui::SwipeListConfig> _rewards;
    engine::Handle<feedback::PriceDisplayConfig> _price;
    engine::Handle<engine::Button> _priceButton;
    engine::Handle<engine::Label> _time, _offerAmountText, _signText, _titleUpper, _titleLower;
    engine::Handle<engine::Object> _offerAmount, _sign, _previous, _next;
    SpecialOffers _offers;
    int _page = 0;
    core::EnsuredService<ISpecialOffersManager> _manager;
    core::EnsuredService<net::IChanges> _changes;
};

// Shows a button for the offer that ends last, and ends the offers when that one's time is up. It stands on
// the button's parent, because the button is hidden while there are no offers.
class SpecialOffersButton final : public ui::ViewModelBehavior {
public:
    void ShowSpecialOffers() { _manager->Show(); }

    static const engine::Table kTable;

private:
    void Init() override
    {
        ViewModelBehavior::Init();
        On<SpecialOffersChangedMessage>([this](auto&) { Refresh(); });
        StartTimer(1);
    }

    void OnTimerTick() override
    {
        Refresh();
        if (_featured && SecondsLeft(_featured) == 0)
            _manager->ExpireOffers();
    }

    void Refresh()
    {
        const SpecialOffers offers = _manager.Ensured() ? _manager->GetFeaturedOffers() : SpecialOffers();
        _featured = offers.empty() ? nullptr : FeaturedOf(offers);
        _button->SetActive(static_cast<bool>(_featured));
        if (!_featured)
            return;
        ui::SetIcon(_icon, "icon_" + _featured->Id.Value());
        _timeLabel->SetText(TimeLeft(_featured));
        _effect->SetActive(_featured->IsNew);
        _animation->SetBool("IsNew", _featured->IsNew);
    }

    engine::Handle<engine::Object> _button, _effect;
    engine::Handle<engine::Animator> _animation;
    engine::Handle<engine::Image> _icon;
    engine::Handle<engine::Label> _timeLabel;
    engine::Ref<VOSpecialOffer> _featured;
    core::EnsuredService<ISpecialOffersManager> _manager;
};

const engine::Table SpecialOffersNotification::kTable =
    engine::Describe<SpecialOffersNotification, feedback::BaseNotification>("SpecialOffersNotification",
        {
            {"Rewards", &SpecialOffersNotification::_rewards},
            {"Price", &SpecialOffersNotification::_price},
            {"PriceButton", &SpecialOffersNotification::_priceButton},
            {"Time", &SpecialOffersNotification::_time},
            {"OfferAmount", &SpecialOffersNotification::_offerAmount},
            {"OfferAmountText", &SpecialOffersNotification::_offerAmountText},
            {"Sign", &SpecialOffersNotification::_sign},
            {"SignText", &SpecialOffersNotification::_signText},
            {"OfferDescTitleUpper", &SpecialOffersNotification::_titleUpper},
            {"OfferDescTitleLower", &SpecialOffersNotification::_titleLower},
            {"Previous", &SpecialOffersNotification::_previous},
            {"Next", &SpecialOffersNotification::_next},
        },
        {
            {"Turn", &SpecialOffersNotification::Turn},
            {"OnBuyClicked", &SpecialOffersNotification::OnBuyClicked},
            {"OnOfferClicked", &SpecialOffersNotification::OnOfferClicked},
            {"BuySpecialOffer", &SpecialOffersNotification::BuySpecialOffer},
        });

const engine::Table SpecialOffersButton::kTable =
    engine::Describe<SpecialOffersButton, ui::ViewModelBehavior>("SpecialOffersButton",
        {
            {"Button", &SpecialOffersButton::_button},
            {"Animation", &SpecialOffersButton::_animation},
            {"Effect", &SpecialOffersButton::_effect},
            {"Icon", &SpecialOffersButton::_icon},
            {"TimeLabel", &SpecialOffersButton::_timeLabel},
        },
        {{"ShowSpecialOffers", &SpecialOffersButton::ShowSpecialOffers}});

}
}
