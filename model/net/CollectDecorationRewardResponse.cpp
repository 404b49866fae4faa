#include "model/net/CollectDecorationRewardResponse.h"

#include "engine/base/Table.h"

namespace net {

const engine::Table CollectDecorationRewardResponse::kTable =
    engine::Describe<CollectDecorationRewardResponse>("CollectDecorationRewardResponse",
        {
            {"NextChargeTime", &CollectDecorationRewardResponse::NextChargeTime},
        });

}
