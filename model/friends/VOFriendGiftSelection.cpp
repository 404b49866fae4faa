#include "model/friends/VOFriendGiftSelection.h"

#include "engine/base/Table.h"

namespace friends {

const engine::Table VOFriendGiftSelection::kTable =
    engine::Describe<VOFriendGiftSelection>("VOFriendGiftSelection",
        {
            {"_id", &VOFriendGiftSelection::Id},
            {"product_ids", &VOFriendGiftSelection::ProductIds},
            {"Level", &VOFriendGiftSelection::Level},
        });

}
