/*
 * Makes random changes to a rich club until the server has answered enough of them and has seen
 * one of each kind. MakeEveryKindOfChange picks a deed per round, and the deeds hand their
 * commands to Try, which makes the change or drops it when the game's rules refuse. What counts is
 * taken from the server's answers: the subscription made in the constructor strikes the kinds off
 * _missing and adds to _sent. All chance comes from one generator with a fixed seed. Wait moves
 * the clock between rounds, so that things which need time can also happen.
 */
#include "support/RestlessManager.h"

#include "core/ApplicationMessages.h"
#include "model/app/AccountChanges.h"
#include "model/boosters/BoosterChanges.h"
#include "model/boosters/VOBooster.h"
#include "model/boosters/VOBoosterTemplate.h"
#include "model/club/LeagueRules.h"
#include "model/club/LookChanges.h"
#include "model/club/SquadChanges.h"
#include "model/club/TeamRules.h"
#include "model/comeback/BackendNotifications.h"
#include "model/comeback/LoginReward.h"
#include "model/comeback/RewardCalendar.h"
#include "model/economy/DeveloperGrants.h"
#include "model/economy/ExchangeChanges.h"
#include "model/economy/OfferChanges.h"
#include "model/economy/PaymentChanges.h"
#include "model/economy/ShopChanges.h"
#include "model/friends/FriendChanges.h"
#include "model/friends/VOFriendGiftSelection.h"
#include "model/guidance/GuidanceChanges.h"
#include "model/match_flow/SetOfflineGamesDebugCommand.h"
#include "model/park/BuildingChanges.h"
#include "model/park/BuildingRules.h"
#include "model/park/DebugSkipTimeCommand.h"
#include "model/park/EmployeeRules.h"
#include "model/park/IncomeRules.h"
#include "model/products/ConsumeProductCommand.h"
#include "model/products/CraftingChanges.h"
#include "model/products/WarehouseRules.h"
#include "model/tasks/AchievementRules.h"
#include "model/tasks/TaskChanges.h"
#include "model/triggers/TriggerRules.h"
#include "net/Changes.h"
#include "net/ZeJsonCall.h"
#include "support/Clubs.h"

#include <algorithm>

namespace test {
namespace {

// Ends the run when some kind can never come about; the check after the loop then names it.
constexpr int kMostRounds = 2000;
constexpr int kDay = 24 * 60 * 60; // seconds

void MakeRich(model::Club& club)
{
    economy::ChangeBalance(club, economy::Currency::Default, 2'000'000);
    economy::ChangeBalance(club, economy::Currency::Premium, 20'000);
    economy::ChangeBalance(club, economy::Currency::Dust, 20'000);
    economy::ChangeBalance(club, economy::Currency::Booster_point, 5000);
    for (const auto& product : club.Templates->Products->Templates) {
        // The squad is measured again for each product, so player products are handed out only
        // while it has fewer than 16. Consumables come in twenties and convertible products in
        // thirteens; a product that is none of these is not added.
        const bool joins = product->PlayerInfo && club.User->Players.size() < 16;
        const int count = joins ? 1 : product->IsConsumable() ? 20 : product->ConvertibleInfo ? 13 : 0;
        if (count > 0)
            products::AddProduct(club, product->Id, count, product->Id.Value() + "_1");
        if (product->ShopInfo)
            product->ShopInfo->BuyLimitIncreaseAmount =
                1; // The game's data have no limit that can be raised.
    }
    comeback::OfferLoginReward(club, 30);
    economy::ChangeBalance(club, economy::Currency::Friend_point, 30);
    // ManageClub asks for this selection by the same id, "gifts".
    club.User->PendingFriendGifts = {
        engine::MakeRef<friends::VOFriendGiftSelection>(friends::VOFriendGiftSelection{"gifts", {}, 1})};
    club.User->AchievementProgress.clear();
    // These five have played as many matches as their longest contract allows, which gives the
    // contract requests something to work on.
    for (const size_t old : {2, 4, 7, 9, 12})
        Footballer(club, old).MatchesPlayed = Footballer(club, old).MaxContractTime;
}

}

model::Club CopyOf(const model::Club& club)
{
    // This copies the references within the club, so without the clone below both would share one
    // user. The templates do stay shared: changing them through the copy would change the original
    // too.
    model::Club copy = club;
    copy.User = engine::DeepClone(club.User);
    return copy;
}

RestlessManager::RestlessManager(LocalGame& game)
    : _game(game)
{
    // Comes before the subscription, so nothing that is answered during the arranging counts as
    // sent.
    _game.Arrange(MakeRich);
    // The list comes from the registered tables rather than from the deeds. A new kind of change
    // is therefore missed at the end of a run until some deed makes it.
    for (const engine::Table* const table : engine::Table::All()) {
        if (const std::string name = table->Name; model::FindChange(name) && !name.starts_with("test"))
            _missing.insert(name);
    }
    _sending = net::OnCallStep().Subscribe([this](net::CallStep step, const net::WebMessage& message) {
        // The earlier steps of a call have no result to read yet.
        if (step != net::CallStep::Answered)
            return;
        const engine::JsonDocument reply(message.result);
        // A message carries a batch, and its entries are counted one by one: an answer with 12
        // entries adds 12 to _sent. Changes that the game's services made by themselves count as
        // well, and an entry without success fails the test.
        reply.Root()["result"]["batch"].ForEachItem([&](engine::JsonValue entry) {
            EXPECT_TRUE(entry["success"].AsBool()) << entry.ToText();
            _missing.erase(std::string(entry["action"].AsText()));
            ++_sent;
        });
    });
}

void RestlessManager::MakeEveryKindOfChange(int atLeast)
{
    using Deed = void (RestlessManager::*)(const model::Club&);
    // Pointers to members let one random draw choose the deed. A new deed has to be entered here,
    // or it is never called.
    const std::vector<Deed> deeds{&RestlessManager::ManageSquad, &RestlessManager::ManageClub,
        &RestlessManager::Trade, &RestlessManager::Craft, &RestlessManager::OpenPack, &RestlessManager::Play,
        &RestlessManager::WorkForSponsors, &RestlessManager::Build, &RestlessManager::Cheat};
    // Both goals must be met. With atLeast at 500, a run that has 500 answers but still misses a
    // kind goes on, and so does one that has seen all kinds after 300.
    for (int round = 1; round <= kMostRounds && (_sent < atLeast || !_missing.empty()); ++round) {
        // More deeds after a failure would only bury its cause, so the closing checks are skipped
        // too.
        if (testing::Test::HasFailure())
            return;
        (this->*AnyOf(deeds))(_game.Club());
        if (round % 5 == 0)
            Wait();
    }
    // Kinds leave _missing only when they are answered, so what is still waiting has to go out
    // before the checks.
    _game.Save();
    EXPECT_EQ(_missing, std::set<std::string>()) << "these changes were never made";
    EXPECT_GE(_sent, atLeast);
}

void RestlessManager::ManageSquad(const model::Club& club)
{
    // Draws anew at each call, so the commands below usually concern different players.
    const auto somebody = [&] { return AnyOf(club.User->Players)->Id; };
    Try(club::RaisePlayerStatCommand{somebody(), AnyOf(engine::AllOf<club::PlayerStat>()), 1});
    Try(club::ExchangeWithTalentCommand{somebody()});
    Try(club::UpdateTeamSlotCommand{Below(6), somebody()});
    Try(club::IncreaseContractTimeRequest{.PlayerId = somebody()});
    Try(club::RefillStaminaRequest{.PlayerId = somebody()});
    // Many things in the warehouse cannot be consumed and are refused, hence the ten attempts.
    for (int item = 0; item < 10; ++item)
        Try(products::ConsumeProductCommand{somebody(), AnyOf(club.User->Warehouse)->ProductId});
    if (Below(4) == 0)
        Try(club::IncreaseMaxContractTimeRequest{.PlayerId = somebody()});
    // The id is drawn once and kept, so the player who is checked is also the one who is sold.
    // Nobody in a team slot goes, and selling stops at 12: a squad of 13 may lose one more, a
    // squad of 12 none.
    if (const core::MongoId id = somebody(); !club::GetTeamSlot(club, id) && club.User->Players.size() > 12)
        Try(club::SellPlayerCommand{id});
}

void RestlessManager::ManageClub(const model::Club& club)
{
    // The kit is edited as a clone. Writing to the club's own avatar would alter the club without
    // a change that the server hears of. The emblem and the settings below are copied for the same
    // reason.
    const auto kit = engine::DeepClone(club.User->Avatar);
    kit->Shirt->TextureName = AnyOf(club::UnlockedPatterns(club))->AvatarPart->Texture;
    Try(club::ChangeAvatarCommand{kit->Socks, kit->Shirt, kit->Trousers});
    const auto emblem = engine::DeepClone(club.User->Emblem);
    emblem->EmblemIcon->EmblemId = AnyOf(club::UnlockedEmblemParts(club))->Id.Value();
    Try(club::ChangeEmblemCommand{emblem->EmblemBase, emblem->EmblemIcon, emblem->EmblemOverlay});

    app::Settings settings = *club.User->Settings;
    settings.AllowFriendRequests = Below(2) == 0;
    Try(app::SaveSettingsCommand{settings});
    Try(app::SetLoginPasswordCommand{.Login = " Jim " + std::to_string(Below(100))});
    Try(park::BuyEmployeeRequest{.TemplateId = AnyOf(club.Templates->Employees)->Id});
    Try(guidance::DialogueFinishedCommand{AnyOf(club.Templates->Dialogues->Dialogues)->Id});
    Try(guidance::CutsceneFinishedCommand{"welcome_cutscene"});
    Try(guidance::TipReadCommand{AnyOf(club.Templates->Tips)->Id});
    Try(club::IncreasePlayerLimitRequest());
    Try(park::CollectIncomeCommand());
    Try(park::UpgradeIncomeRequest());

    // This club has no friends, so it has nobody to help and nothing to collect.
    Try(friends::CompleteAllFriendJobsRequestCommand());
    Try(friends::CollectFriendGiftsCommand());
    Try(friends::ExtendMaxFriendSlotsCommand());
    Try(friends::ClaimBoosterRequest());
    Try(friends::RerollFriendGiftsRequest{.Id = "gifts"});
    // The selection may be gone by now, so it is looked up again instead of being taken for
    // granted.
    if (const auto selection = core::FindById(club.User->PendingFriendGifts, "gifts"))
        Try(friends::ChooseFriendGiftCommand{selection->Id, AnyOf(selection->ProductIds)});
}

void RestlessManager::Trade(const model::Club& club)
{
    // Drawing from the warehouse makes a sale or a repeated purchase more likely to be allowed
    // than drawing from all templates.
    const auto owned = [&] { return AnyOf(club.User->Warehouse)->ProductId; };
    Try(economy::BuyItemCommand{.Id = AnyOf(club.Templates->Products->Templates)->Id});
    Try(economy::BuyItemCommand{.Id = owned(), .Amount = 1 + Below(2)});
    Try(economy::SellItemCommand{.Id = owned()});
    Try(economy::ExtendBuyLimitCommand{.ProductId = owned()});
    // Gives 0 to 4, so an exchange of nothing is tried as well.
    Try(economy::ExchangeDiamondsRequest{.DiamondAmount = Below(5)});
    Try(economy::ExchangeBoosterPointsRequest{.DiamondAmount = Below(5)});
    Try(economy::PaymentPackageExpiredCommand{"sponsor_small"});
    if (!club.User->PendingPayments.empty())
        Try(economy::FetchPaymentCommand{club.User->PendingPayments.front()->Id});
    // Leaves the whole method. Trades that do not need an offer belong above this line, or they
    // are skipped whenever there are no offers.
    if (club.User->SpecialOffers.empty())
        return;
    // Kept by value, so the id stays usable whatever the commands do to the list of offers.
    const core::MongoId offer = AnyOf(club.User->SpecialOffers)->Id;
    Try(economy::MarkOffersAsSeenCommand{{offer}});
    if (Below(2) == 0)
        Try(economy::BuySpecialOfferRequest{.Id = offer});
}

void RestlessManager::Craft(const model::Club& club)
{
    // A copy of the list, because erasing from the templates themselves would take products out of
    // the game.
    auto parts = club.Templates->Products->Templates;
    std::erase_if(parts, [](const auto& product) { return !product->ConvertibleInfo; });
    // The same part goes into the next two commands, so the request can complete the conversion
    // that was just begun.
    const core::MongoId part = AnyOf(parts)->Id;
    Try(products::ConvertProductCommand{part});
    Try(products::CompleteConvertibleRequest{.ProductId = part, .UsePremium = Below(2) == 0});
    Try(products::MillCraftableCommand{AnyOf(parts)->Id});
    Try(products::RemoveProductsCommand{AnyOf(club.User->Warehouse)->ProductId});
}

// A pack stays open while other things happen.
void RestlessManager::OpenPack(const model::Club& club)
{
    if (const auto open = boosters::FindOpenBooster(club)) {
        // Cards are drawn with repeats, so four draws may leave some of the pack unrevealed.
        // Redeeming is tried all the same and left to the rules.
        for (int card = 0; card < 4; ++card)
            Try(boosters::RevealItemCommand{open->Id, AnyOf(open->Items)->Id});
        Try(boosters::RedeemItemsCommand{open->Id});
    }
    Try(boosters::BuyBoosterRequest{.TemplateId = AnyOf(club.Templates->Boosters)->Id});
    if (!club.User->Boosters.empty())
        Try(boosters::OpenBoosterCommand{AnyOf(club.User->Boosters)->Id});
}

void RestlessManager::Play(const model::Club& club)
{
    for (int match = 0; match < 3; ++match) {
        // Two matches in three are league matches, on average; the others are duels.
        const bool isLeague = Below(3) > 0;
        const int goals = Below(3);
        const auto report =
            ReportOf(club, isLeague ? club.User->LeagueInfo->CurrentLeague : "duell_100", goals, Below(2));
        Try(report);
        // The reward is asked for by the id of the report just made, so the report has to come
        // first.
        if (isLeague)
            Try(match_flow::GrantLeagueRewardsRequest{{.ResultId = report.Outcome.GameId}});
        else
            Try(match_flow::GrantMatchRewardsRequest{{.ResultId = report.Outcome.GameId}});
        // Tried after each match without looking whether the league is over; the rules decide
        // that.
        Try(club::EndLeagueCommand());
    }
}

// Offers are left alone while the server may be replacing them, as the game does.
void RestlessManager::WorkForSponsors(const model::Club& club)
{
    // Runs when the server's answer arrives. The club passed to the deed is read-only, so the new
    // offers are written through Adopt, which hands out the game's own club.
    const auto adopt = [this](const net::ExecutionBatchResult& result) {
        const auto offers = engine::FromJson<tasks::NewOffers>(result.data.Text);
        _game.Get<net::IChanges>()->Adopt([&](model::Club& own) { tasks::AdoptOffers(own, offers); });
    };
    if (Below(2) == 0)
        Try(tasks::RerollTasksRequest(), adopt);
    else
        Try(tasks::CreateDailyTaskCommand{AnyOf(club.Templates->Tasks->Daily)->Id}, adopt);
    // The answer to the call above has to be adopted before the tasks are read below.
    _game.Save();

    // Accepting comes last, so a task that is accepted now can be redeemed or fail in a later
    // round, after time has passed. Were it accepted first, it would be put to the test at once.
    for (const auto& task : tasks::TaskRecords(club.User->Tasks)) {
        Try(tasks::RedeemTaskCommand{task->Id});
        Try(tasks::TaskFailedCommand{task->Id});
        // Challenges are never declined here, other tasks about one time in four.
        if (!task->IsChallenge() && Below(4) == 0)
            Try(tasks::DeclineTaskCommand{task->Id});
        Try(tasks::AcceptTaskCommand{task->Id});
    }
    Try(tasks::SetTaskReadCommand{AnyOf(club.User->Tasks)->Id});
    Try(tasks::IncreaseTaskLimitRequest());
    // Adds a challenge only while no task has a time limit, so that they do not pile up. Extending
    // the time counts on the action putting its new task at the end of the list before Try
    // returns.
    if (std::ranges::none_of(club.User->Tasks, &tasks::VOTask::RunsAgainstTheClock)) {
        Try(triggers::ExecuteActionCommand{engine::FromJson<engine::Ref<triggers::VOAction>>(
            R"({"type": "CreateTaskAndAcceptAction", "task_template_id": "challenge_10"})")});
        Try(tasks::ExtendTimeRequest{.TaskId = club.User->Tasks.back()->Id});
    }

    const auto achievement = AnyOf(club.Templates->Achievements->Achievements);
    // The level is worked out from the club's present state, not drawn, since a random one would
    // hardly ever fit.
    Try(tasks::AchievementFinishedCommand{
        .AchievementId = achievement->Id, .Level = tasks::FinishedLevels(club, *achievement)});
    Try(tasks::ProgressMobilePlatformAchievementCommand{achievement->Id});
}

// What was removed lies in the warehouse and is built from there; all else is free.
void RestlessManager::Build(const model::Club& club)
{
    // Gives whole tiles from 0 to 15 along an axis. Each call draws again, so the two coordinates
    // are independent.
    const auto somewhere = [&] { return park::kTileSize * Below(16); };
    // A product in stock passes on its warehouse id; with none in stock the id stays empty. The
    // pointer is tested before the count, because a kind that was never stocked has no entry.
    const auto creation = [&](const core::MongoId& kind) {
        const auto stock = products::GetProduct(club, kind);
        return park::CreateEntityFromInventoryCommand{
            {kind, somewhere(), somewhere()}, stock && stock->Count > 0 ? stock->Id : core::MongoId()};
    };
    Try(park::CreateGroundCommand{creation(AnyOf(club.Templates->Prototypes->Grounds)->Id)});
    Try(park::CreateDecorationCommand{creation(AnyOf(club.Templates->Prototypes->Decorations)->Id)});
    // The rest needs one of each, and AnyOf cannot draw from an empty list.
    if (club.User->Grounds.empty() || club.User->Decorations.empty())
        return;
    const core::MongoId tile = AnyOf(club.User->Grounds)->Id;
    const core::MongoId decoration = AnyOf(club.User->Decorations)->Id;
    Try(park::UpdateGroundCommand{{tile, somewhere(), somewhere()}});
    Try(park::UpdateDecorationCommand{{decoration, somewhere(), somewhere(), Below(2) == 0 ? 0.f : 90.f}});
    Try(park::PathConnectionChangedCommand{decoration, Below(2) == 0});
    // Removal comes after the updates, which need the tile and the decoration to be still there.
    // Doing it only half the time lets the park grow, while the removed things supply the
    // warehouse for later rounds.
    if (Below(2) == 0) {
        Try(park::RemoveGroundCommand{{tile}});
        Try(park::RemoveDecorationCommand{{decoration}});
    }
}

void RestlessManager::Cheat(const model::Club& club)
{
    // One is added so that the grants run from 1 to 100 and are never zero.
    Try(economy::GrantFreeDefaultCommand{1 + Below(100)});
    Try(economy::GrantFreePremiumCommand{1 + Below(100)});
    Try(economy::GrantFreeBoosterCommand{1 + Below(100)});
    Try(economy::GrantFreeXpCommand{1 + Below(100)});
    _game.Save(); // A daily counter is set only while no tick is unanswered, as the matchmaking test does it.
    Try(match_flow::SetOfflineGamesDebugCommand{Below(3)});
    Try(park::DebugSkipTimeCommand{60});
    Try(club::GrantTeamXpDebugCommand{1 + Below(100)});
    Try(products::UnlockProductRequest{
        .Cost = {economy::Currency::Premium, 1}, .ProductId = AnyOf(club.User->Warehouse)->ProductId});
    Try(triggers::RemoveTriggerCommand{"trigger_offer_points"});
    // One of the three is drawn per call. They count as a single kind of change, so a run may end
    // before all three have had their turn.
    const auto actions = engine::FromJson<triggers::Actions>(R"([
        {"type": "GrantRandomPlayerXpAction", "amount": 50},
        {"type": "RefillAllPlayerStaminaAction", "amount": 1},
        {"type": "AddSpecialOfferAction", "offer_id": "offer_drinks"}])");
    Try(triggers::ExecuteActionCommand{AnyOf(actions)});
}

// Lets minutes or days pass. The poll that follows is still under way during the next deeds.
void RestlessManager::Wait()
{
    _game.Save();
    Try(comeback::CollectCalendarRewardCommand()); // The calendar too waits until no tick is unanswered.
    Try(comeback::FetchLoginRewardCommand());
    Try(comeback::NotificationFetchedCommand{"news_calendar"});
    Try(comeback::UpdateLoginRewardCommand());
    // Sends what was just made before the clock moves, so it does not wait through the jump.
    _game.Save();
    // One time in four the jump is anything below three days, which is up to 259199 seconds;
    // otherwise it stays below 40 minutes.
    _game.Clock.Advance(Below(4) == 0 ? Below(3 * kDay) : Below(2400));
    _game.Frames(3, 0.3);
    _game.Get<core::IMessageBus>()->Publish(core::GameResumedMessage{this});
    _game.Frames(1);
}

// Makes one change if the rules allow it. The first successful one of its kind is also reported to
// OnFirstOfItsKind, with the club as it was before and the fields that were made. Errors other
// than engine::Error pass through to the test.
template <class C>
void RestlessManager::Try(const C& change, const net::IChanges::Answer& done)
{
    // Cloning the user for each attempt would be costly, so it is done only when somebody listens
    // and the kind is still new. A refused attempt does not enter _made, so the next one is
    // watched again.
    const bool isWatched = OnFirstOfItsKind && !_made.contains(C::kTable.Name);
    const model::Club before = isWatched ? CopyOf(_game.Club()) : model::Club();
    std::string fields;
    try {
        fields = engine::ToJson(
            _game.Get<net::IChanges>()->Make(change, net::IChanges::Send::WithTheOthers, done));
    } catch (const engine::Error&) {
        return; // The game's own rules refuse it, so the server never hears of it.
    }
    _made.insert(C::kTable.Name);
    // Stands outside the try block, so an error thrown by the listener is not mistaken for a
    // refusal.
    if (isWatched)
        OnFirstOfItsKind(before, C::kTable.Name, engine::FromJson<net::TransferData>(fields));
}

template <class T>
T RestlessManager::AnyOf(const std::vector<T>& all)
{
    // Returns a copy, which outlives changes to the list. The list must not be empty.
    return all[Below(all.size())];
}

// Gives 0 to count - 1; count must be above zero, as there is no remainder by zero. The seed is
// fixed, so one more draw anywhere shifts all the draws after it.
int RestlessManager::Below(size_t count) { return static_cast<int>(_random() % count); }

}
