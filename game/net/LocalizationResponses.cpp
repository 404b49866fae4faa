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
