#include "net/LocalizationResponses.h"

#include "engine/base/Table.h"

namespace net {

const engine::Table GetLocalizationResponse::kTable =
    engine::Describe<GetLocalizationResponse>("GetLocalizationResponse",
        {
            {"hash", &GetLocalizationResponse::hash},
            {"value", &GetLocalizationResponse::value},
        });

const engine::Table GetLocalizationTableResponse::kTable =
    engine::Describe<GetLocalizationTableResponse>("GetLocalizationTableResponse",
        {
            {"Loca", &GetLocalizationTableResponse::Loca},
        });

}

bool engine::Form<net::AnnoyingIosHashtable>::Read(const JsonValue& json, net::AnnoyingIosHashtable& table)
{
    table.Texts.clear();
    json.ForEachMember([&](std::string_view key, JsonValue text) {
        table.Texts[std::string(key)] = text.AsText(text.ToText());
    });
    return true;
}
