/*
 * Tries the shop's interface pieces with real input: dragging to the trash, exchanging gems,
 * selling from a slot, and the small displays of price, amount and reason. The fixture is itself
 * the visitor, so the tests call its clicks and lookups directly. A test either brings in a scene
 * with Begin or opens the window of pieces, then acts and compares texts, visibility and the
 * balance. Where the club changes, it is compared with the server as well.
 */
#include "core/Localization.h"
#include "economy/PriceViews.h"
#include "engine/canvas/Pointers.h"
#include "feedback/popups/BaseNotification.h"
#include "feedback/tooltips/ToolTipManager.h"
#include "model/economy/BalanceRules.h"
#include "model/products/WarehouseRules.h"
#include "model/triggers/UnlockRules.h"
#include "products/ProductUtils.h"
#include "products/ProductViews.h"
#include "support/Visitor.h"
#include "ui/LoadingScreenMessages.h"
#include "ui/Pieces.h"
#include "ui/drag/DragDropManager.h"
#include "ui/lists/SwipeList.h"

namespace devtools {
namespace {

using core::Loca;
using economy::Currency;
using products::ProductUtils::GetTranslation;

constexpr const char* kMore = "Body/Panel/More/Choice/Amount/More";
constexpr const char* kDo = "Body/Panel/More/Do";
const std::string kPieces = "Body/Products/Window/Content/ShopPieces/";

struct ShopSamples : testing::Test, test::Visitor {
    // Adds to the running game what the scene adds to it.
    void Begin(const std::string& scene)
    {
        // Only the last child of the scene is added, because the running game already has the
        // rest.
        engine::Instantiate(*engine::Prefab::Load(scene)->Template().Children().back(), Game.Runtime.Root());
        Game.Get<core::IMessageBus>()->Publish(ui::LoadingScreenHiddenMessage{{this}});
        Wait(0.6);
    }

    void OpenPieces()
    {
        Open("PiecesWindow");
        Click("Header/Products", 0.1);
    }

    // Returns an empty text when no tooltip has appeared. The wait is needed because a tooltip
    // comes only after the pointer has rested.
    std::string ToolTipOf(engine::Object& object)
    {
        Hand.Hover(Hand.MiddleOf(object));
        Wait(0.7);
        const auto shown = feedback::ToolTipManager::Instance().Current();
        return shown ? shown->GetObject().GetBelow<engine::Label>()->Text() : "";
    }

    // Asks for the flag of the piece itself, whether or not its parents are shown.
    bool IsShown(const std::string& piece) const { return At(kPieces + piece).IsActiveSelf(); }
};

TEST_F(ShopSamples, AProductIsDraggedOntoTheTrashAndTheWarehouseHasFewer)
{
    constexpr const char* kScarf = "product_souvenir_scarf";
    Game.Arrange([](model::Club& club) {
        club.User->Warehouse.clear();
        products::AddProduct(club, kScarf, 7, "scarves");
    });
    Begin("scenes/lists/trash");
    // Picks up the first card and carries it to the trash without letting go. The second move
    // subtracts the 90 already travelled, so that the pointer ends on the middle of the trash.
    const auto lift = [&] {
        const glm::vec2 card = Hand.MiddleOf(At("Body/Things/Window/Content/#0"));
        Hand.Down(card);
        Hand.MoveBy({0, 90}, 3);
        Hand.MoveBy(Hand.MiddleOf(At("Body/Trash")) - card - glm::vec2(0, 90), 3);
        return ui::DragDropManager::ItemBeingDragged().has_value();
    };
    ASSERT_TRUE(lift());
    // Leaving the canvas ends the drag. Coming back with the button still down must not resume it,
    // so the release over the trash opens no popup.
    Hand.MoveBy({0, 2000});
    EXPECT_FALSE(ui::DragDropManager::ItemBeingDragged().has_value()) << "The pointer has left the canvas.";
    Hand.MoveBy({0, -2000});
    Hand.Up();
    Wait(0.6);
    EXPECT_FALSE(Popup());

    ASSERT_TRUE(lift());
    Look("trash");
    Hand.Up();
    Wait(0.6);
    EXPECT_EQ(TextAt("Body/Panel/More/Choice/Held/Number"), "7x");
    // The amount starts at one, and this press makes it two. That leaves 7 - 2 = 5.
    Click(kMore, 0.1);
    Look("trash_amount");
    Click(kDo);
    EXPECT_EQ(products::GetProductCount(Game.Club(), kScarf), 5);
    EXPECT_EQ(TextAt("Body/Things/Window/Content/#0/Count/Text"), "5x");
    Game.ExpectSameOnServer();
}

TEST_F(ShopSamples, MissingBoosterPointsCostWholeGemsAndNoFurtherQuestion)
{
    // Gems can be exchanged only once the bank is unlocked.
    Game.Arrange([](model::Club& club) { triggers::UnlockFeature(club, triggers::UnlockableFeature::Bank); });
    Wait(0.6);
    const int64_t gems = BalanceOf(Game.Club(), Currency::Premium);
    const int64_t points = BalanceOf(Game.Club(), Currency::Booster_point);
    Begin("scenes/popups/exchange");
    Look("exchange");
    Click(kDo);
    EXPECT_FALSE(Popup());
    // Six points at 2.5 a gem need 2.4 gems, rounded up to 3. These bring 7.5 points, rounded down
    // to 7, so one more than was missing is credited.
    EXPECT_EQ(BalanceOf(Game.Club(), Currency::Premium), gems - 3)
        << "Six are missing, and a gem brings 2.5.";
    EXPECT_EQ(BalanceOf(Game.Club(), Currency::Booster_point), points + 7);
    Game.ExpectSameOnServer();
}

TEST_F(ShopSamples, ASlotTakesNoMoreThanItsBuyerWantsAndHandsTheAmountOn)
{
    Begin("scenes/popups/sell_from_slot");
    // Four presses would take the amount from 1 to 5, but it stops at the 3 the buyer wants. The
    // total of 6 and the popup both show that.
    for (int i = 0; i < 4; ++i)
        Click(kMore, 0.1);
    EXPECT_EQ(TextAt(std::string(kDo) + "/Price/Total"), "6");
    Look("sell_from_slot");
    Click(kDo);
    EXPECT_EQ(Game.Popups.back(), "3 x " + GetTranslation("product_souvenir_scarf"));
}

TEST_F(ShopSamples, ThePiecesSayWhatTheyAreGiven)
{
    OpenPieces();
    Look("shop_pieces");
    // The reasons cover a product that can be bought, one behind a level and one that costs too
    // many gems. The first has an empty text.
    const std::pair<const char*, std::string> texts[] = {
        {"Amounts/Drinks/Amount", "3x"},
        {"Amounts/Quantities/#0/Number", "2/5"},
        {"Amounts/Two/SecondValue", "3"},
        {"Amounts/InProducts/Amount", "4"},
        {"Cards/Levels/#2/Limit/Text", "+2"},
        {"Cards/Held/Bought", Loca::Get("sample_bought", {{"amount", 2}})},
        {"ToolTips/#0/Reason", ""},
        {"ToolTips/#1/Reason", Loca::Get("shop_item_locked_min_level", {{"level", 99}})},
        {"ToolTips/#2/Reason", Loca::Get("payment_failure_message_BalancePremium")},
    };
    for (const auto& [piece, text] : texts)
        EXPECT_EQ(TextAt(kPieces + piece), text) << piece;
    for (const char* const piece : {"Amounts/One/Gems", "Amounts/Two/Coins", "Cards/Levels/#0/New",
             "Cards/Levels/#2/Limit", "Offers/#0/Buy", "Offers/#1/Grab"})
        EXPECT_TRUE(IsShown(piece)) << piece;
    for (const char* const piece : {"Amounts/One/Coins", "Cards/Levels/#0/Limit", "Cards/Levels/#1/Limit",
             "Cards/Levels/#2/New", "Offers/#0/Gold", "Offers/#1/Buy"})
        EXPECT_FALSE(IsShown(piece)) << piece;
    const auto isRed = [&](const char* line) {
        return At(kPieces + line).GetBelow<engine::Label>()->Colour() == ui::StyleColour("warning");
    };
    // The first line has 2 of the 5 it needs and takes the colour of a warning.
    EXPECT_TRUE(isRed("Amounts/Quantities/#0"));
    EXPECT_FALSE(isRed("Amounts/Quantities/#1"));

    EXPECT_EQ(ToolTipOf(At(kPieces + "Amounts/Drinks")), GetTranslation("product_drink_gold"));
    EXPECT_EQ(ToolTipOf(At(kPieces + "Amounts/InProducts")), GetTranslation("product_souvenir_scarf"));
    EXPECT_EQ(ToolTipOf(At(kPieces + "Cards/Levels/#1")), GetTranslation("product_drink_gold"));
    // The tooltips are tried before this, while their pieces are still in view.
    At("Body/Products").GetBelow<engine::ScrollView>()->JumpTo(260);
    Wait(0.2);
    Look("shop_pieces_lower");
}

TEST_F(ShopSamples, APriceNamesItsCurrencyAndLeavesThePressToItsButton)
{
    engine::Object& button = engine::Instantiate(*engine::Prefab::Parse(R"(
Buy < styles/Button + Rect Anchors=center Width=200
    Text inactive
    Price < styles/Price
)"),
        At("."));
    engine::Object& price = *button.FindChild("Price");
    economy::ShowPrice(*price.Get<feedback::PriceDisplayConfig>(), Game.Club(), {Currency::Premium, 5});
    Wait(0.1);
    EXPECT_EQ(ToolTipOf(price), Loca::Get("currency_premium"));
    Hand.Down(Hand.MiddleOf(price));
    // The price lies on top of the button and reacts to hovering, yet a press on it must reach the
    // button, or the middle of a buy button would be dead.
    EXPECT_EQ(engine::Pointers::Current().Main().Pressed.Get(), &button);
    Hand.Up();
}

}
}
