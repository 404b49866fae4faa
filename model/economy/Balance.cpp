#include "model/economy/Balance.h"

#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"

#include <algorithm>

namespace engine {
namespace {

const std::string kPrefix = "balance_";

}

bool Form<economy::Balance>::Read(const JsonValue& json, economy::Balance& balance)
{
    balance = {};
    json.ForEachMember([&](std::string_view key, JsonValue value) {
        const auto currency = ParseEnum<economy::Currency>(ReplaceAll(std::string(key), kPrefix, ""));
        if (!currency) {
            Log(LogKind::Warning, "The balance has an unknown currency: " + std::string(key));
            return;
        }
        int64_t amount = 0;
        if (value)
            ReadJson(value, amount);
        balance.Amounts[*currency] = std::clamp<int64_t>(amount, 0, economy::Balance::kMost);
    });
    return json.IsNull() || json.GetKind() == JsonValue::Kind::Object;
}

void Form<economy::Balance>::Write(JsonWriter& json, const economy::Balance& balance)
{
    json.BeginObject();
    for (const auto& [currency, amount] : balance.Amounts)
        json.Key(kPrefix + NameOf(currency)).Integer(amount);
    json.EndObject();
}

}
