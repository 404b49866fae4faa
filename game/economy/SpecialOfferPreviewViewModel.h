#pragma once

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "model/economy/OfferChanges.h"

#include <vector>

namespace economy {

// The small card of an offer, as styles/OfferPreview. It sends "OnOfferClicked" and "BuySpecialOffer" upwards
// with its offer, which the popup of the offers answers.
class SpecialOfferPreviewViewModel final : public engine::Component {
public:
    // Without an offer the card is hidden. Its template decides between the plain and the featured look.
    void Show(const engine::Ref<VOSpecialOffer>& offer, const engine::Ref<VOSpecialOfferTemplate>& kind);

    static const engine::Table kTable;

private:
    void OnClick();
    void OnBuyClicked();

    engine::Handle<engine::Label> _title, _description, _priceTextDefault, _priceTextSpecial;
    std::vector<engine::Handle<engine::Image>> _currencyIcons;
    std::vector<engine::Handle<engine::Object>> _defaultObjects, _specialObjects;
    engine::Ref<VOSpecialOffer> _offer;
};

}
