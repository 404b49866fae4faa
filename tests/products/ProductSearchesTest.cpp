/*
 * Checks how products are looked up in a club and how star parts are ordered. The lookups read the
 * product data of a local game, which has to outlive the club reference taken from it. For the
 * order, user products with a known shortage are built, shuffled and sorted back.
 */
#include "model/products/ProductSearches.h"

#include "engine/base/Json.h"
#include "model/products/ProductRecords.h"
#include "support/Game.h"

#include <algorithm>

namespace products {
namespace {

TEST(ProductSearches, FindTheFirstMatchAndOrderPartsByWhatIsMissing)
{
    const test::LocalGame game;
    const model::Club& club = game.Club();
    EXPECT_EQ(GetTemplateBySkin(club, "icon_contract")->Id, "product_contract_bronze");
    EXPECT_FALSE(GetTemplateBySkin(club, "ICON_CONTRACT"));
    EXPECT_EQ(FindProductSource(club, "product_star_04")->Id, "product_star_part_04");
    EXPECT_FALSE(FindProductSource(club, "product_star_part_04"));

    // Builds an entry that is `count` units short of what its part needs, so -1 means one unit to
    // spare.
    const auto missing = [&](const char* part, int count) {
        const int required = ProductOf(club, part).ConvertibleInfo->RequiredAmount;
        return engine::MakeRef<VOUserProduct>(VOUserProduct{.ProductId = part, .Count = required - count});
    };
    // With 500 required, part 02 holds 498 units and still sorts last for lacking two: the
    // shortage decides, not the count held.
    FindProduct(club, "product_star_part_02")->ConvertibleInfo->RequiredAmount = 500;
    const std::vector sorted{missing("product_star_part_03", -1), missing("product_star_part_01", 1),
        missing("product_star_part_02", 2)};
    std::vector entries{sorted[2], sorted[0], sorted[1]};
    const ProductPartCountComparer comparer{club};
    std::ranges::sort(entries, comparer);
    EXPECT_TRUE(entries == sorted);
    EXPECT_EQ(comparer.Compare(*sorted[2], *sorted[0]), 1);
    EXPECT_EQ(comparer.Compare(*sorted[2], *missing("product_star_part_05", 2)), 0);
    EXPECT_THROW(comparer.Compare(*sorted[0], VOUserProduct{.ProductId = "bench"}), engine::Error);

    const auto entry = engine::FromJson<VOProductEntry>(R"({"product_id": "bench", "amount": 3})");
    EXPECT_EQ(entry.Amount, 3);
    EXPECT_EQ(entry.ProductTemplate(club), FindProduct(club, "bench"));
}

}
}
