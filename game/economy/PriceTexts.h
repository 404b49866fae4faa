#pragma once

#include "core/StringUtils.h"
#include "engine/base/Text.h"
#include "model/economy/Price.h"

#include <string>

namespace economy {

// Returns the currency's picture and the amount as rich text.
inline std::string StringWithIcon(const VOPrice& price)
{
    return "<sprite name=\"currency_" + engine::ToLower(engine::NameOf(price.Currency)) + "\"> "
        + core::StringUtils::FormatNumber(price.Amount);
}

}
