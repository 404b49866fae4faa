#include "model/club/ProductEffects.h"

#include "model/club/ClubMessages.h"
#include "model/club/PlayerGeneration.h"
#include "model/club/PlayerRules.h"
#include "model/economy/BalanceRules.h"
#include "model/products/VOProductTemplate.h"

#include <algorithm>

namespace club {
namespace {

std::vector<std::string>& UnlockedOfItsKind(
    const model::Club& club, const products::VOProductTemplate& product)
{
    if (product.Colour)
        return club.User->UnlockedColours;
    return product.AvatarPart ? club.User->UnlockedAvatarParts : club.User->UnlockedEmblemParts;
}

}

void ReceivePlayer(model::Club& club, const products::VOProductTemplate& product, const core::MongoId& id,
    const engine::Ref<VOPlayer>& drawn)
{
    if (product.PlayerInfo)
        AddUserPlayer(club, drawn ? drawn : CreatePlayer(club, product, id));
    else
        AddUserPlayer(club, CreateSpecialPlayer(club, product, id));
}

void ReceiveLook(model::Club& club, const products::VOProductTemplate& product)
{
    if (!OwnsLook(club, product)) {
        UnlockedOfItsKind(club, product).push_back(product.Id.Value());
        club.Tell(LookUnlockedMessage{&club, product.Id});
    } else if (product.ShopInfo) {
        economy::ChangeBalance(club, economy::Currency::Booster_point, product.ShopInfo->SellPrice);
    }
}

bool OwnsLook(const model::Club& club, const products::VOProductTemplate& product)
{
    return std::ranges::count(UnlockedOfItsKind(club, product), product.Id.Value()) > 0;
}

}
