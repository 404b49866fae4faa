/*
 * Checks the rules that keep kits apart on the pitch, on made-up kits and on the products of a
 * local game. KitIn wraps two colours into an avatar with nothing but a shirt, and ShirtsLookAlike
 * then judges what ChangeKit and KeeperKit hand back. The second test first gathers the sold
 * colour pairs and afterwards tries each kit against each other one, itself included.
 */
#include "match/pieces/KitColours.h"

#include "model/Templates.h"
#include "model/club/VOAvatar.h"
#include "model/products/VOProductTemplate.h"
#include "support/Game.h"

#include <gtest/gtest.h>

#include <set>

namespace match {
namespace {

using Colour = engine::Ref<club::VOColour>;

// The second colour may be null, as in the keeper checks below, where one colour is compared by
// itself.
engine::Ref<club::VOAvatar> KitIn(const Colour& first, const Colour& second)
{
    const auto kit = engine::MakeRef<club::VOAvatar>();
    kit->Shirt = engine::MakeRef<club::VOAvatarEquipment>();
    kit->Shirt->PrimaryColour = first;
    kit->Shirt->SecondaryColour = second;
    return kit;
}

TEST(KitColours, AnOpponentInTheUsersColoursChangesHisKit)
{
    const auto rgb = [](int r, int g, int b) {
        return engine::MakeRef<club::VOColour>(club::VOColour{r, g, b});
    };
    const Colour blue = rgb(47, 125, 225), red = rgb(230, 50, 50), white = rgb(255, 255, 255);
    for (const auto& kit : {KitIn(blue, white), KitIn(red, white), KitIn(red, blue)}) {
        EXPECT_FALSE(ShirtsLookAlike(*ChangeKit(kit, kit), *kit));
        EXPECT_NE(kit->Shirt->PrimaryColour, kit->Shirt->SecondaryColour) << "The record stays as it is.";
    }
    // Kits that already differ come back as the very same object, since the Refs themselves are
    // compared.
    const auto reds = KitIn(red, white);
    EXPECT_EQ(ChangeKit(reds, KitIn(blue, white)), reds);
}

TEST(KitColours, EachPairOfColoursIsSoldOnceAndNoKeeperLooksLikeAFieldPlayer)
{
    test::LocalGame game;
    std::vector<engine::Ref<club::VOAvatar>> kits;
    // The inner set forgets the order of the two colours, so red with white and white with red
    // clash within one category.
    std::set<std::pair<club::ColourCategory, std::set<int>>> pairs;
    for (const auto& product : game.Club().Templates->Products->Templates) {
        if (!product->Colour)
            continue;
        const Colour &first = product->Colour->PrimaryColour, &second = product->Colour->SecondaryColour;
        const auto number = [](const Colour& colour) { return colour->R << 16 | colour->G << 8 | colour->B; };
        EXPECT_TRUE(pairs.insert({product->Colour->Category, {number(first), number(second)}}).second)
            << product->Id.Value();
        // Each product is worn both ways round.
        kits.insert(kits.end(), {KitIn(first, second), KitIn(second, first)});
    }

    ASSERT_FALSE(kits.empty());
    EXPECT_TRUE(ShirtsLookAlike(*kits[0], *kits[1]));
    for (const auto& own : kits) {
        for (const auto& other : kits) {
            const Colour keeper = KeeperKit(own, other)->Shirt->PrimaryColour;
            EXPECT_FALSE(ShirtsLookAlike(*KitIn(keeper, {}), *KitIn(own->Shirt->PrimaryColour, {})));
            EXPECT_FALSE(ShirtsLookAlike(*KitIn(keeper, {}), *other));
        }
    }
}

}
}
