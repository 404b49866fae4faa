#pragma once

#include "core/StringUtils.h"
#include "engine/base/Text.h"
#include "model/economy/Price.h"

#include <string>

namespace economy {

// Returns the key of the currency's name, which is also the name of its picture in texts.
inline std::string GetCurrencyLocaKey(Currency currency)
{
    return "currency_" + engine::ToLower(engine::NameOf(currency));
}

// Returns the currency's picture and the amount as rich text.
inline std::string StringWithIcon(const VOPrice& price)
{
    return "<sprite name=\"" + GetCurrencyLocaKey(price.Currency) + "\"> "
        + core::StringUtils::FormatNumber(price.Amount);
}

// The same for each part of the price, one after the other.
inline std::string StringWithIcons(const Price& price)
{
    std::string text;
    for (const VOPrice& part : price.Totals())
        text += (text.empty() ? "" : " ") + StringWithIcon(part);
    return text;
}

}
