#pragma once

#include "feedback/PriceDisplayConfig.h"

namespace model {
struct Club;
}

namespace economy {

// Shows the first amount of money of a price. A price that has none shows its first product.
void ShowPrice(feedback::PriceDisplayConfig& display, const model::Club& club, const Price& price);

// Shows one or two amounts, each with the icon of coins or else of gems, as styles/CurrencyLabel. A prefab
// may leave out the icons.
class CurrencyLabel final : public engine::Component {
public:
    void SetPrice(const VOPrice& price);
    void SetSecondPrice(const VOPrice& price);

    static const engine::Table kTable;

private:
    engine::Handle<engine::Label> _value, _secondValue;
    engine::Handle<engine::Object> _iconDefault, _iconPremium, _secondIconDefault, _secondIconPremium;
};

}
