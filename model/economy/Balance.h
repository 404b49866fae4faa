#pragma once

#include "engine/base/Values.h"
#include "model/economy/Currency.h"

#include <cstdint>
#include <map>

namespace economy {

// What a club owns of each currency. Read it with BalanceOf and change it with ChangeBalance.
struct Balance {
    static constexpr int64_t kMost = 4'294'967'295;

    std::map<Currency, int64_t> Amounts; // Each lies between 0 and kMost; one that is missing is 0.

    bool operator==(const Balance&) const = default;
};

}

// In JSON a balance is {"balance_Default": 1000, ...}; reading does without the prefix too.
template <>
struct engine::Form<economy::Balance> {
    static bool Read(const JsonValue& json, economy::Balance& balance);
    static void Write(JsonWriter& json, const economy::Balance& balance);
};
