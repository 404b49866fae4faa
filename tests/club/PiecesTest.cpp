/*
 * Builds single UI pieces from their style and checks which texts and pictures they show for given
 * data. A test first calls Make, which puts the piece on a canvas and remembers it, and then feeds
 * data to the view it got back. Text and Picture read the remembered piece by path, so one
 * comparison covers both a hidden part and a wrong content.
 */
#include "club/players/PlayerCard.h"
#include "model/products/WarehouseRules.h"
#include "model/triggers/RewardActions.h"
#include "products/ProductViews.h"
#include "support/Game.h"
#include "triggers/ActionViewModel.h"

#include <gtest/gtest.h>

namespace club {
namespace {

struct Pieces : testing::Test {
    template <class View>
    View& Make(const std::string& style)
    {
        _piece = Game.Add("UI + Canvas\n    Piece < styles/" + style + "\n").FindChild("Piece");
        return *_piece->Get<View>();
    }

    // Both return nothing for a part that is hidden.
    std::string Text(const char* path) const
    {
        const engine::Object& part = *_piece->FindChild(path);
        return part.IsActive() ? part.Get<engine::Label>()->Text() : "";
    }
    engine::Ref<engine::Sprite> Picture(const char* path) const
    {
        const engine::Object& part = *_piece->FindChild(path);
        return part.IsActive() ? part.Get<engine::Image>()->Sprite() : nullptr;
    }

    test::LocalGame Game;

private:
    // Set by Make, so Text and Picture need a call of it before them.
    engine::Handle<engine::Object> _piece;
};

TEST_F(Pieces, AFootballersCardSaysWhatHeNeedsMost)
{
    // The contract runs to match 20 and the career to match 30. The first row also fulfils the
    // conditions of the next three, so the rows prove the order in which the card looks: career,
    // contract, stat points, stamina.
    const struct {
        int matches, points, stamina;
        const char* status;
    } cases[] = {{30, 1, 0, "status_retired"}, {20, 1, 0, "status_contract"}, {19, 1, 0, "status_points"},
        {19, 0, 0, "status_tired"}, {19, 0, 1, ""}};
    PlayerCard& card = Make<PlayerCard>("PlayerCard");
    VOPlayer player = *Game.Club().User->Players.at(0);
    player.CurrentContractTime = 20;
    player.MaxContractTime = 30;
    // No time has passed since this refill, so no recovery adds to the stamina of a row.
    player.LastStaminaRefill = Game.Club().Now;
    for (const auto& c : cases) {
        player.MatchesPlayed = c.matches;
        player.AvailableStatPoints = c.points;
        player.CurrentStamina = c.stamina;
        card.Show(player);
        EXPECT_EQ(Picture("Status"), *c.status ? engine::Sprite::Load(c.status) : nullptr) << c.status;
    }
}

TEST_F(Pieces, EveryHeadHasAPortraitWithEveryHair)
{
    PlayerPortraitViewModel& portrait = Make<PlayerPortraitViewModel>("Portrait");
    const auto part = [](const std::string& id) {
        return engine::MakeRef<VOAvatarEquipment>(VOAvatarEquipment{id});
    };
    for (int head = 1; head <= 6; ++head) {
        for (int hair = 1; hair <= 6; ++hair) {
            portrait.SetAvatar(
                engine::MakeRef<VOAvatar>(VOAvatar{.Hair = part("hair_0" + std::to_string(hair)),
                    .Head = part("head_0" + std::to_string(head))}));
            EXPECT_TRUE(Picture("Layers/Head") && Picture("Layers/Eyes") && Picture("Layers/Hair"))
                << head << hair;
            // Heads 4 to 6 come with a beard and heads 1 to 3 without, whatever the hair.
            EXPECT_EQ(static_cast<bool>(Picture("Layers/Beard")), head > 3);
        }
    }
    portrait.SetAvatar(nullptr);
    EXPECT_TRUE(Picture("Placeholder") && !Picture("Layers/Head"));
}

TEST_F(Pieces, AProductsCardHasTheCountOrElseThePrice)
{
    const auto product = [&](const char* id) { return products::FindProduct(Game.Club(), id); };
    products::ProductCardView& card = Make<products::ProductCardView>("ProductCard");
    card.Show(product("product_contract_bronze"));
    EXPECT_EQ(Text("Count/Text"), "6x");
    EXPECT_EQ(Text("Buy/Price/Amount"), "");

    card.Show(product("product_star_part_09"));
    EXPECT_EQ(Text("Count/Text"), "");
    EXPECT_EQ(Text("Buy/Price/Amount"), "3,750");
    EXPECT_TRUE(Picture("Puzzle"));

    // A count handed in shows even when it is one. The card is the same as before, so it must also
    // take away the puzzle picture of the star part.
    card.SetData(product("product_star_09"), {}, 1);
    EXPECT_EQ(Text("Count/Text"), "1x");
    EXPECT_FALSE(Picture("Puzzle"));
}

TEST_F(Pieces, ARewardHasItsAmountOnlyWhenSeveralAreSure)
{
    // A sure single reward shows its chance, a sure five shows the amount instead, and at 30
    // percent the chance displaces the amount. No row shows both.
    const struct {
        int chance, amount;
        const char *amountText, *chanceText;
    } cases[] = {{100, 1, "", "100%"}, {100, 5, "5x", ""}, {30, 5, "", "30%"}};
    triggers::ActionViewModel& card = Make<triggers::ActionViewModel>("RewardCard");
    card.Show(engine::MakeRef<triggers::UnlockProductAction>());
    EXPECT_FALSE(card.GetObject().IsActive());
    for (const auto& c : cases) {
        const auto keys = engine::MakeRef<triggers::AddProductAction>();
        keys->ProductId = "product_booster_key";
        keys->Amount = c.amount;
        card.Show(triggers::VOActionWithChance{c.chance, keys});
        EXPECT_EQ(Text("Amount"), c.amountText);
        EXPECT_EQ(Text("Chance/Text"), c.chanceText);
    }
}

}
}
