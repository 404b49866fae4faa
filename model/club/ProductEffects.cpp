#include "model/club/ProductEffects.h"

#include "model/Club.h"
#include "model/products/VOProductTemplate.h"

#include <algorithm>

namespace club {

void ReceivePlayer(
    model::Club&, const products::VOProductTemplate&, const core::MongoId&, const engine::Ref<VOPlayer>&)
{
    throw engine::Error("footballers as products are not built yet");
}

void ReceiveLook(model::Club&, const products::VOProductTemplate&)
{
    throw engine::Error("looks as products are not built yet");
}

bool OwnsLook(const model::Club& club, const products::VOProductTemplate& product)
{
    const app::GetUserResponse& user = *club.User;
    const auto& owned = product.Colour ? user.UnlockedColours
        : product.AvatarPart           ? user.UnlockedAvatarParts
                                       : user.UnlockedEmblemParts;
    return std::ranges::count(owned, product.Id.Value()) > 0;
}

}
