#include "club/PlayerManager.h"
#include "club/PlayerNotificationData.h"
#include "club/TeamManager.h"
#include "club/players/PlayerDetailViewModel.h"
#include "club/players/PlayerDialogs.h"
#include "club/team/FormationViewModel.h"
#include "club/team/PlayerDragSource.h"
#include "core/Localization.h"
#include "engine/base/Json.h"
#include "engine/canvas/Image.h"
#include "feedback/popups/BaseNotification.h"
#include "model/app/StatisticRules.h"
#include "model/club/ClubMessages.h"
#include "model/club/PlayerRules.h"
#include "model/products/VOProductTemplate.h"
#include "model/products/WarehouseRules.h"
#include "model/triggers/UnlockRules.h"
#include "park/office/EmployeeManager.h"
#include "products/ProductViews.h"
#include "support/Visitor.h"
#include "ui/Pieces.h"
#include "ui/lists/SwipeList.h"
#include "ui/widgets/ProgressBar.h"

#include <gtest/gtest.h>

namespace club {
namespace {

using economy::Currency;

// A new club has six footballers in its lineup, the keeper first; then come a keeper and two others in
// reserve.
constexpr size_t kDefender = 1, kMidfielder = 3, kSecondKeeper = 6, kReserve = 7;

struct ClubScreens : testing::Test, test::Visitor {
    bool UsesKeys = false;

    void Settle() { Wait(0.6); }
    void Press(engine::Object& control)
    {
        if (!UsesKeys) {
            Hand.Click(control);
            return;
        }
        Hand.TabTo(control);
        Hand.Press(engine::Key::Return);
    }
    void Use(const std::string& path)
    {
        Press(At(path));
        Settle();
    }
    // Leaves the popup, or else the window.
    void Leave()
    {
        if (UsesKeys)
            Hand.Press(engine::Key::Back);
        else
            Hand.Click(At(Popup() ? "Body/Panel/Close" : "Header/Back"));
        Settle();
    }
    void Answer(int button) { Use("Body/Panel/Buttons/#" + std::to_string(button)); }
    void Choose(const engine::Ref<VOPlayer>& player)
    {
        Press(UsesKeys ? WalkTo(player) : CardOf(player));
        Settle();
    }

    engine::Ref<VOPlayer> Player(size_t index) const { return Game.Club().User->Players.at(index); }
    core::MongoId InSlot(int position) const { return Game.Get<ITeamManager>()->GetTeamSlot(position)->Id; }
    int64_t Balance(Currency currency) const { return economy::BalanceOf(Game.Club(), currency); }
    void Change(size_t index, std::function<void(VOPlayer&)> change)
    {
        Game.Arrange([=](model::Club& club) { change(*club.User->Players.at(index)); });
    }

    engine::Object& CardOf(const engine::Ref<VOPlayer>& player)
    {
        ui::SwipeListConfig& list = *At("Body/Squad").Get<ui::SwipeListConfig>();
        for (int index = 0; index < list.Count(); ++index) {
            list.JumpToItem(index);
            Settle();
            for (PlayerDragSource* const row : list.Rows<PlayerDragSource>()) {
                const float x = test::Hand::MiddleOf(row->GetObject()).x;
                if (row->Player == player && x > 40 && x < test::Hand::MiddleOf(At("Body/Detail")).x - 240)
                    return *row->GetObject().FindChild("Card");
            }
        }
        throw engine::Error("the list lacks " + player->Name);
    }

    engine::Object& WalkTo(const engine::Ref<VOPlayer>& player)
    {
        const auto walk = [&](engine::Key key, const engine::Ref<VOPlayer>& goal) {
            for (int i = 0; i < 30 && Hand.Marked()->GetAbove<PlayerDragSource>()->Player != goal; ++i)
                Hand.Press(key);
        };
        Hand.TabTo(At("Body/Lineup/SecondForward"));
        Hand.Press(engine::Key::Tab); // The list follows, wherever it has been scrolled to.
        walk(engine::Key::Left, Player(0));
        walk(engine::Key::Right, player);
        return *Hand.Marked();
    }

    void Drag(engine::Object& from, const std::string& place)
    {
        const glm::vec2 start = test::Hand::MiddleOf(from), lift(0, -40);
        Hand.Down(start);
        Hand.MoveBy(lift, 2);
        Hand.MoveBy(test::Hand::MiddleOf(At("Body/Lineup/" + place)) - start - lift, 4);
        Hand.Up();
        Settle();
    }
};

// Each of these runs twice: with the pointer alone, and with the keys alone.
struct ClubScreensEitherWay : ClubScreens, testing::WithParamInterface<bool> {
    ClubScreensEitherWay() { UsesKeys = GetParam(); }
};
INSTANTIATE_TEST_SUITE_P(
    , ClubScreensEitherWay, testing::Bool(), [](auto& way) { return way.param ? "Keys" : "Pointer"; });

TEST_F(ClubScreens, TheTeamOpensAtItsKeeperWhoseLevelHasJustBegun)
{
    Use("Club/Team");
    Look("team_first");
    EXPECT_TRUE(CardOf(Player(0)).FindChild("Chosen")->IsActive());
    EXPECT_EQ(Find("Experience")->Get<ui::ProgressBar>()->CurrentAmount(), 0);

    EXPECT_EQ(TextAt("Body/Lineup/Formation/Text"), "2-1-2");
    At("Body/Lineup")
        .Get<FormationViewModel>()
        ->OnFormationChanged(static_cast<int>(TeamFormation::Formation311));
    EXPECT_EQ(TextAt("Body/Lineup/Formation/Text"), "3-1-1");
    EXPECT_EQ(Game.Get<ITeamManager>()->GetTeam()->Formation, TeamFormation::Formation212);
}

TEST_F(ClubScreens, ReturnGivesNoFootballerAwayAlsoAfterAClickBesideTheQuestion)
{
    const size_t squad = Game.Club().User->Players.size();
    for (const auto ask : {AskToSell, ShowRetired}) {
        ask(Player(kReserve));
        Settle();
        Hand.Down({30, 400});
        Hand.Up();
        Look("return_is_harmless");
        Hand.Press(engine::Key::Return);
        Settle();
        EXPECT_FALSE(Popup());
        EXPECT_EQ(Game.Club().User->Players.size(), squad);
    }
}

TEST_F(ClubScreens, FootballersAreDraggedOntoPlacesThatFitThem)
{
    Use("Club/Team");
    Drag(CardOf(Player(kReserve)), "Keeper");
    std::string refusal;
    const auto token = Game.Get<core::IMessageBus>()->Subscribe<ui::NoDropTargetFoundMessage>(
        [&](auto& message) { refusal = message.ErrorMessage; });
    Drag(CardOf(Player(kSecondKeeper)), "Midfielder");
    EXPECT_EQ(refusal, "He can't go here.");
    refusal.clear();
    Hand.Down(test::Hand::MiddleOf(CardOf(Player(kSecondKeeper))));
    Hand.MoveBy({0, -40}, 2);
    Hand.MoveBy({0, -4000}, 4); // far outside the window
    Hand.Up();
    Settle();
    EXPECT_EQ(refusal, "");
    EXPECT_EQ(InSlot(0), Player(0)->Id);
    EXPECT_EQ(InSlot(3), Player(kMidfielder)->Id);

    Drag(CardOf(Player(kReserve)), "Midfielder");
    EXPECT_EQ(InSlot(3), Player(kReserve)->Id);
    EXPECT_EQ(At("Body/Detail").Get<PlayerDetailViewModel>()->Player(), Player(kReserve));

    Drag(At("Body/Lineup/Midfielder"), "FirstDefender");
    EXPECT_EQ(InSlot(1), Player(kReserve)->Id);
    EXPECT_EQ(InSlot(3), Player(kDefender)->Id);
    Game.ExpectSameOnServer();
}

TEST_F(ClubScreens, EscapeEndsADragAndNotTheWindow)
{
    Use("Club/Team");
    Hand.Down(test::Hand::MiddleOf(At("Body/Lineup/Midfielder")));
    Hand.MoveBy(test::Hand::MiddleOf(At("Body/Lineup/FirstDefender")) - engine::Input::Current().Pointer, 4);
    ASSERT_TRUE(At("Body/Lineup/FirstDefender/DropMark").IsActive());
    Hand.Press(engine::Key::Back);
    EXPECT_FALSE(At("Body/Lineup/FirstDefender/DropMark").IsActive());
    Hand.Up();
    Settle();
    ASSERT_EQ(Window(), "TeamWindow");
    EXPECT_EQ(InSlot(3), Player(kMidfielder)->Id);

    Drag(At("Body/Lineup/Midfielder"), "FirstDefender");
    EXPECT_EQ(InSlot(3), Player(kDefender)->Id);
}

TEST_F(ClubScreens, KeysPutTheChosenFootballerOnAPlaceThatSaysSo)
{
    UsesKeys = true;
    Use("Club/Team");
    Choose(Player(kReserve));
    Hand.TabTo(At("Body/Lineup/Keeper"));
    EXPECT_FALSE(At("Body/Lineup/Keeper/DropMark").IsActive());
    Hand.TabTo(At("Body/Lineup/Midfielder"));
    EXPECT_TRUE(At("Body/Lineup/Midfielder/DropMark").IsActive());
    Look("team_by_keys");
    Use("Body/Lineup/Midfielder");
    EXPECT_EQ(InSlot(3), Player(kReserve)->Id);
    EXPECT_FALSE(At("Body/Lineup/Midfielder/DropMark").IsActive());

    Use("Body/Lineup/Midfielder"); // This lets go of him, so the next press only chooses.
    Use("Body/Lineup/FirstDefender");
    EXPECT_EQ(InSlot(1), Player(kDefender)->Id);
    Use("Body/Lineup/Midfielder");
    EXPECT_EQ(InSlot(3), Player(kDefender)->Id);
    EXPECT_EQ(InSlot(1), Player(kReserve)->Id);
    Game.ExpectSameOnServer();
}

TEST_F(ClubScreens, TheFigureSpinsUnderTheFingerAndDrawsOnlyWhileItIsShown)
{
    Use("Club/Team");
    Use("Header/Kit");
    const engine::Handle<engine::Object> stage = Game.Runtime.FindObject("FigureStage");
    const auto turnIn = [&](int frames) {
        const glm::vec3 before = stage->FindChild("Model")->Transform().Forward();
        Game.Frames(frames);
        return glm::cross(before, stage->FindChild("Model")->Transform().Forward()).y;
    };
    const float byItself = turnIn(5);
    EXPECT_GT(byItself, 0);
    Hand.Down(test::Hand::MiddleOf(At("Stage/Figure")));
    Hand.MoveBy({100, 0}, 2);
    Hand.Up();
    EXPECT_LT(turnIn(5), -byItself);
    Game.Frames(100);
    EXPECT_NEAR(turnIn(5), byItself, 0.001f);
    Hand.TabTo(At("Stage/Figure"));
    Hand.Press(engine::Key::Right);
    EXPECT_LT(turnIn(5), -byItself);
    Look("kit_by_keys");
    Leave();
    EXPECT_FALSE(stage->IsActive());
}

TEST_F(ClubScreens, AStarPlaysOnlyOnce)
{
    for (const size_t twin : {kDefender, kReserve}) {
        Change(twin, [](VOPlayer& player) {
            player.Unique = true;
            player.TemplateId = "product_star_11";
        });
    }
    Use("Club/Team");
    Drag(CardOf(Player(kReserve)), "Midfielder");
    EXPECT_EQ(InSlot(3), Player(kMidfielder)->Id);
    ASSERT_TRUE(Popup());
    EXPECT_EQ(Popup()->GetData()->Title, "He plays already");
}

TEST_P(ClubScreensEitherWay, ASaleLeavesAPlaceThatMustBeFilledBeforeLeaving)
{
    Use("Club/Team");
    const int64_t expected = Balance(Currency::Default) + GetSellPrice(*Player(kMidfielder));
    const engine::Ref<VOPlayer> reserve = Player(kReserve);
    Use("Body/Lineup/Midfielder");
    Use("Body/Detail/Occupied/Buttons/Sell");
    Answer(0);
    EXPECT_EQ(Balance(Currency::Default), expected);
    EXPECT_TRUE(At("Body/Detail/Empty").IsActive());

    Leave();
    Answer(0);
    EXPECT_EQ(Window(), "TeamWindow");

    Choose(reserve);
    Use("Body/Lineup/Midfielder");
    EXPECT_EQ(InSlot(3), reserve->Id);
    Leave();
    EXPECT_EQ(Window(), "MainWindow");
    Game.ExpectSameOnServer();
}

TEST_P(ClubScreensEitherWay, PointsAreSpentOnlyBySavingAndOnlyUpToTheLimit)
{
    Change(kDefender, [](VOPlayer& player) {
        player.AvailableStatPoints = 3;
        player.Stats[PlayerStat::Pace] = 0;
        player.Stats[PlayerStat::Tackling] = player.StatLimits[PlayerStat::Tackling] - 1;
    });
    const std::map<PlayerStat, int> before = Player(kDefender)->Stats;
    Use("Club/Team");
    const auto spread = [&] {
        Use("Body/Lineup/FirstDefender");
        Use("Body/Detail/Occupied/Buttons/AddPoints");
        for (const char* button :
            {"ThirdStat/Buttons/Plus", "ThirdStat/Buttons/Plus", "FirstStat/Buttons/Plus",
                "FirstStat/Buttons/Plus", "FirstStat/Buttons/Plus", "FirstStat/Buttons/Minus"})
            Press(At(std::string("Body/Panel/More/") + button));
    };
    spread();
    Look("skill_points");
    Leave();
    EXPECT_EQ(Player(kDefender)->Stats, before);
    EXPECT_TRUE(At("Body/Detail/Occupied").IsActive()) << "he is still the chosen one";

    spread();
    if (UsesKeys)
        Hand.TabTo(At("Body/Panel/Save"));
    Hand.Press(engine::Key::Return); // After a click it saves at once.
    Settle();
    std::map<PlayerStat, int> expected = before;
    ++expected[PlayerStat::Pace];
    ++expected[PlayerStat::Tackling];
    EXPECT_EQ(Player(kDefender)->Stats, expected);
    EXPECT_EQ(Player(kDefender)->AvailableStatPoints, 1);
    Game.ExpectSameOnServer();
}

TEST_F(ClubScreens, ALevelIsCelebratedAndThenItsPointsAreOffered)
{
    Use("Club/Team");
    Change(kDefender, [](VOPlayer& player) { player.Xp += 400; });
    Game.Get<core::IMessageBus>()->Publish(PlayerXpGainedMessage{{this}, Player(kDefender)->Id});
    Settle();
    ASSERT_TRUE(Popup());
    Look("player_level_up");
    EXPECT_EQ(Popup()->PopupType(), "PlayerLevelUpNotification");
    Game.Frames(60, 0.1);
    ASSERT_TRUE(Popup());
    EXPECT_EQ(Popup()->PopupType(), "AddSkillPointsNotification");
    Game.ExpectSameOnServer();
}

TEST_F(ClubScreens, WhenSeveralRiseEachOnesPointsFollowHisCelebration)
{
    Use("Club/Team");
    Game.Arrange([](model::Club& club) {
        for (size_t i = 0; i < 3; ++i)
            GrantPlayerXp(club, *club.User->Players[i], 200);
    });
    std::string seen;
    for (Settle(); Popup(); Settle()) {
        const auto player = engine::RefCast<PlayerNotificationData>(Popup()->GetData())->Player;
        seen += Popup()->PopupType().front()
            + std::to_string(
                std::ranges::find(Game.Club().User->Players, player) - Game.Club().User->Players.begin());
        Popup()->Close();
    }
    EXPECT_EQ(seen, "P0A0P1A1P2A2") << "PlayerLevelUpNotification and AddSkillPointsNotification";
}

TEST_P(ClubScreensEitherWay, TheLastKeeperWhoRetiresIsSwappedForATalent)
{
    Game.Arrange([](model::Club& club) {
        VOPlayer& keeper = *club.User->Players.at(0);
        keeper.MatchesPlayed = keeper.CurrentContractTime = keeper.MaxContractTime;
        club.User->Players.erase(club.User->Players.begin() + kSecondKeeper);
    });
    const core::MongoId retired = InSlot(0);
    Use("Club/Team");
    Use("Body/Lineup/Keeper");
    Look("retired");
    EXPECT_FALSE(At("Body/Panel/Choices/Sell").IsActive());
    Use("Body/Panel/Choices/Talent");
    EXPECT_NE(InSlot(0), retired);
    EXPECT_EQ(At("Body/Lineup/Keeper").Get<PlayerDragSource>()->Player->Id, InSlot(0));
    Game.ExpectSameOnServer();
}

TEST_F(ClubScreens, WhoPlaysOnInsteadOfRetiringGetsTheMatchesOfTheQuestionAndHisDetailsAgain)
{
    Game.Arrange([](model::Club& club) {
        economy::ChangeBalance(club, Currency::Premium, 100);
        VOPlayer& player = *club.User->Players.at(kMidfielder);
        player.MatchesPlayed = player.CurrentContractTime = player.MaxContractTime;
    });
    Use("Club/Team");
    Use("Body/Lineup/Midfielder");
    Use("Body/Panel/Choices/Extend");
    const std::string question = Popup()->GetData()->Content;
    Answer(0);
    const int matches = Player(kMidfielder)->CurrentContractTime - Player(kMidfielder)->MatchesPlayed;
    EXPECT_GT(matches, 0);
    EXPECT_NE(question.find(std::to_string(matches) + " more matches"), std::string::npos) << question;
    EXPECT_EQ(At("Body/Detail").Get<PlayerDetailViewModel>()->Player(), Player(kMidfielder));
}

TEST_P(ClubScreensEitherWay, ATiredFootballerWithoutContractIsLookedAfterForMoney)
{
    Game.Arrange([](model::Club& club) {
        VOPlayer& player = *club.User->Players.at(kDefender);
        player.PlayerQuality = PlayerQuality::Silver; // The warehouse has only bronze contracts.
        player.MatchesPlayed = player.CurrentContractTime;
        player.Stats[PlayerStat::Stamina] = 4;
        player.CurrentStamina = 0;
        player.LastStaminaRefill = club.Now;
    });
    Use("Club/Team");
    Use("Body/Lineup/FirstDefender");
    Look("team_tired");
    const engine::Image& contract = *At("Body/Detail/Occupied/Contract/Amount/Bar/Fill").Get<engine::Image>();
    EXPECT_EQ(contract.Colour(), ui::StyleColour("danger"));
    Use("Body/Detail/Occupied/Contract/More");
    Answer(0);
    EXPECT_EQ(contract.Colour(), ui::StyleColour("success"));
    EXPECT_TRUE(HasContract(*Player(kDefender)));
    EXPECT_FALSE(At("Body/Detail/Occupied/Contract/More").IsActive());

    const engine::Label& stamina =
        *At("Body/Detail/Occupied/Stamina/Amount/Words/Value").Get<engine::Label>();
    EXPECT_NE(stamina.Text().find("min"), std::string::npos);
    Game.Frames(1, Game.Get<IPlayerManager>()->GetStaminaRegenTime() * 60);
    Game.Frames(30, 0.1);
    EXPECT_EQ(stamina.Text(), "1/4");
    Use("Body/Detail/Occupied/Stamina/More");
    Answer(1);
    EXPECT_EQ(stamina.Text(), "4/4");
}

TEST_F(ClubScreens, NoGemsAreTakenForAFootballerWhoRecoversWhileThePlayerThinks)
{
    Game.Arrange([](model::Club& club) {
        VOPlayer& player = *club.User->Players.at(0);
        player.CurrentStamina = MaxStaminaOf(player) - 1;
        player.LastStaminaRefill = club.Now;
    });
    const int64_t gems = Balance(Currency::Premium);
    Use("Club/Team");
    Use("Body/Detail/Occupied/Stamina/More");
    Game.Frames(1, Game.Get<IPlayerManager>()->GetStaminaRegenTime() * 60);
    Game.Frames(30, 0.1);
    Answer(1);
    EXPECT_EQ(Balance(Currency::Premium), gems);
}

TEST_F(ClubScreens, TheDrinkOrContractThatAButtonNamesIsChosen)
{
    Game.Arrange([](model::Club& club) {
        VOPlayer& player = *club.User->Players.at(0);
        player.MatchesPlayed = player.CurrentContractTime;
        player.CurrentStamina = 0;
        player.LastStaminaRefill = club.Now;
        std::ranges::reverse(club.User->Warehouse); // The training comes first.
    });
    const auto chosen = [&] {
        return At("Body/Detail").Get<products::ProductCardView>()->Product()->Id.Value();
    };
    Use("Club/Team");
    Use("Body/Detail/Occupied/Contract/More");
    EXPECT_EQ(chosen(), "product_contract_bronze");
    Leave();
    Use("Body/Detail/Occupied/Stamina/More");
    Answer(0);
    EXPECT_EQ(chosen(), "product_drink_bronze");
    Leave();

    Game.Arrange([](model::Club& club) {
        std::erase_if(
            club.User->Warehouse, [](const auto& item) { return item->ProductId == "product_drink_bronze"; });
    });
    Use("Body/Detail/Occupied/Stamina/More");
    Answer(0);
    EXPECT_EQ(Game.Popups.back(), core::Loca::Get("popup_not_enough_drinks_text"));
}

TEST_F(ClubScreens, WhatIsChosenForAFootballerStaysChosenDuringAVisitToTheBank)
{
    Game.Arrange([](model::Club& club) {
        triggers::UnlockFeature(club, triggers::UnlockableFeature::Bank);
        products::AddProduct(club, "product_drink_gold", 1, "drink");
        products::AddProduct(club, "product_contract_gold", 1, "contract");
    });
    Use("Club/Team");
    Use("Body/Detail/Occupied/Buttons/Give");
    for (const char* const quality : {"Bronze", "Gold"}) {
        Use(std::string("Body/Store/Qualities/") + quality);
        Use("Body/Store/Things/Window/Content/#1");
        const std::string chosen = TextAt("Body/Detail/Name");
        Press(*Game.Runtime.Root().FindChild("Start/UI/Balance/Purse/Coins"));
        Settle();
        ASSERT_EQ(Window(), "BankWindow");
        Leave();
        EXPECT_EQ(TextAt("Body/Detail/Name"), chosen);
        EXPECT_TRUE(At("Body/Store/Things/Window/Content/#1/Chosen").IsActive());
    }
}

TEST_P(ClubScreensEitherWay, TheTeamWindowBuysPlacesGivesThingsAndLeadsToThePacks)
{
    Game.Arrange([](model::Club& club) {
        economy::ChangeBalance(club, Currency::Premium, 100);
        club.User->PlayerLimit = static_cast<int>(club.User->Players.size());
        club.User->Players.at(0)->MatchesPlayed = club.User->Players.at(0)->CurrentContractTime;
    });
    const int limit = Game.Club().User->PlayerLimit;
    Use("Club/Team");
    ui::SwipeListConfig& squad = *At("Body/Squad").Get<ui::SwipeListConfig>();
    if (UsesKeys) {
        WalkTo(Game.Club().User->Players.back());
        Hand.Press(engine::Key::Right);
    } else {
        squad.JumpToItem(limit);
    }
    Settle();
    Press(*squad.Rows<engine::Object>().back()->FindChild("Extend"));
    Settle();
    const std::string question = Popup()->GetData()->Content;
    Answer(0);
    const int places = Game.Club().User->PlayerLimit - limit;
    EXPECT_GT(places, 0);
    EXPECT_NE(question.find(std::to_string(places) + " more footballers"), std::string::npos) << question;

    Use("Body/Detail/Occupied/Contract/More"); // The warehouse has a contract for him.
    ASSERT_EQ(Window(), "InventoryWindow");
    for (engine::Object* const thing :
        At("Body/Store/Things").Get<ui::SwipeListConfig>()->Rows<engine::Object>()) {
        if (thing->Get<products::ProductCardView>()->Product()->Id.Value() == "product_contract_bronze")
            Press(*thing);
    }
    Use("Body/Detail/Use");
    EXPECT_TRUE(HasContract(*Player(0)));

    Use("Header/Buy");
    EXPECT_EQ(Window(), "BoosterWindow");
    Game.ExpectSameOnServer();
}

TEST_P(ClubScreensEitherWay, TheKitChangesOnlyBySavingAndASecondPressSwapsColours)
{
    const auto kit = [&] { return Game.Club().User->Avatar; };
    const std::string before = engine::ToJson(*kit());
    const VOColour first = *kit()->Socks->PrimaryColour;
    Use("Club/Team");
    const auto edit = [&] {
        Use("Header/Kit");
        Use("Choices/Patterns/Window/Content/#1");
        Use("Choices/Parts/Third");
        Use("Choices/Colours/#0");
    };
    edit();
    Leave();
    EXPECT_EQ(engine::ToJson(*kit()), before);

    edit();
    Use("Choices/Save");
    EXPECT_EQ(Window(), "TeamWindow");
    EXPECT_EQ(kit()->Shirt->TextureName, "shirt_02");
    EXPECT_EQ(engine::ToJson(*kit()->Socks->SecondaryColour), engine::ToJson(first));
    EXPECT_EQ(engine::ToJson(*kit()->Shirt->PrimaryColour), engine::ToJson(first));
    Game.ExpectSameOnServer();
}

TEST_P(ClubScreensEitherWay, TheOfficeHiresAndLeadsToTheEmblem)
{
    Game.Arrange([](model::Club& club) {
        economy::ChangeBalance(club, Currency::Default, 1000);
        triggers::UnlockFeature(club, triggers::UnlockableFeature::ManagementUI);
    });
    Use("Club/Management");
    const auto hire = [&](size_t rank) {
        Use("Body/Office/Employees/#2/Hire");
        Use("Body/Panel/More/People/#" + std::to_string(rank) + "/Buy");
    };
    hire(1);
    EXPECT_FALSE(Game.Get<park::IEmployeeManager>()->GetEmployee(park::EmployeeType::Physio));
    Leave(); // It says what is missing.
    hire(0);
    EXPECT_EQ(Balance(Currency::Default), 500);
    EXPECT_TRUE(At("Body/Office/Employees/#2/Hired").IsActive());

    Use("Body/Club/Name/Edit");
    Type("Harbour Town");
    Hand.Press(engine::Key::Return);
    WaitUntil([&] { return PopupType() == "StandardNotification"; });
    Settle();
    Leave();
    EXPECT_EQ(TextAt("Body/Club/Name/UserName"), "Harbour Town");

    Use("Body/Club/Emblem");
    Use("Choices/Parts/Second");
    Use("Choices/Patterns/Window/Content/#2");
    Press(At("Choices/Save"));
    Use("Choices/Save"); // The second press comes while the window fades.
    EXPECT_EQ(app::GetStatValue(Game.Club(), "emblem_changed"), 1);
    EXPECT_EQ(Game.Club().User->Emblem->EmblemIcon->EmblemId, "product_emblem_icon_03");
    EXPECT_EQ(At("Body/Club/Emblem/Picture/Icon").Get<engine::Image>()->Sprite(),
        engine::Sprite::Load("icon_product_emblem_icon_03"));
    Game.ExpectSameOnServer();
}

TEST(Office, AHiredTrainerSurvivesARestartAndLeavesWhenHisTimeIsOver)
{
    {
        test::Visitor visitor;
        visitor.Game.Arrange(
            [](model::Club& club) { economy::ChangeBalance(club, Currency::Default, 1000); });
        visitor.Open("ManagementWindow");
        visitor.Click("Body/Office/Employees/#0/Hire");
        visitor.Look("hire");
        visitor.Click("Body/Panel/More/People/#0/Buy");
        visitor.Game.Save();
    }
    {
        test::Visitor visitor;
        EXPECT_GT(
            visitor.Game.Get<park::IEmployeeManager>()->GetBonusForType(park::EmployeeType::Trainer), 0);
        visitor.Open("ManagementWindow");
        EXPECT_TRUE(visitor.At("Body/Office/Employees/#0/Hired").IsActive());
        visitor.Look("hired");
        visitor.Game.Frames(1, 8 * 24 * 3600);
        visitor.WaitUntil([&] { return visitor.Game.Club().User->Employees.empty(); });
        visitor.Game.Save();
    }
    EXPECT_TRUE(test::LocalGame().Club().User->Employees.empty());
}

}
}
