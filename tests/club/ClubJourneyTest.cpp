#include "engine/base/Text.h"
#include "model/boosters/VOBooster.h"
#include "model/club/PlayerRules.h"
#include "model/club/TeamRules.h"
#include "model/economy/VOSpecialOffer.h"
#include "model/park/BuildingRules.h"
#include "model/park/VOEmployee.h"
#include "model/products/VOUserProduct.h"
#include "model/tasks/VOTask.h"
#include "net/BatchManager.h"
#include "support/Clubs.h"
#include "support/RestlessManager.h"

#include <algorithm>
#include <set>

namespace club {
namespace {

using Run = test::LocalGame::Run;

std::string Record(const model::Club& club)
{
    app::GetUserResponse user = *club.User;
    user.ServerTime = {};
    user.LastChange = {};
    user.LoginReward = nullptr; // A login writes it for the days that the manager has let pass.
    // A start removes the offers that have run out.
    std::erase_if(user.SpecialOffers,
        [&](const auto& offer) { return offer->OfferExpirationTime.ToLong() <= club.Now.ToLong(); });
    return engine::ToJson(user);
}

TEST(ClubJourney, AThousandChangesOfEveryKindLeaveTheSameClubAfterARestart)
{
    std::string before;
    {
        test::LocalGame game(test::MakePatientTransport, Run::Development);
        test::RestlessManager manager(game);
        manager.MakeEveryKindOfChange(1000);
        game.ExpectSameOnServer();
        before = Record(game.Club());
    }
    test::LocalGame game;
    EXPECT_EQ(Record(game.Club()), before);
}

template <class T>
bool HaveOwnIds(const std::vector<engine::Ref<T>>& things)
{
    std::set<core::MongoId> ids;
    return std::ranges::all_of(
        things, [&](const auto& thing) { return thing->Id && ids.insert(thing->Id).second; });
}

// Returns what is wrong with the club, or nothing.
std::string FaultOf(const model::Club& club)
{
    const app::GetUserResponse& user = *club.User;
    for (const economy::Currency currency : engine::AllOf<economy::Currency>()) {
        if (const int64_t balance = economy::BalanceOf(club, currency); balance < 0 || balance > 10'000'000)
            return "it has " + std::to_string(balance) + " " + engine::NameOf(currency);
    }
    for (const auto& product : user.Warehouse) {
        if (product->Count < 0 || product->Count > 10'000)
            return "it has " + std::to_string(product->Count) + " " + product->ProductId;
    }
    for (const auto& player : user.Players) {
        const bool fitsLimits = std::ranges::all_of(player->Stats,
            [&](auto& stat) { return stat.second >= 0 && RoomToGrow(*player, stat.first) >= 0; });
        if (!fitsLimits || player->AvailableStatPoints < 0 || player->CurrentStamina > MaxStaminaOf(*player))
            return player->Name + " is beyond his limits";
    }
    if (!HaveOwnIds(user.Players) || !HaveOwnIds(GetTeamPlayers(club)) || !HaveOwnIds(user.Boosters)
        || !HaveOwnIds(user.Employees) || !HaveOwnIds(user.Tasks))
        return "an id is missing or taken twice";
    const auto areInPlace = [&](const auto& objects, const auto& kinds) {
        return HaveOwnIds(objects) && std::ranges::all_of(objects, [&](const auto& object) {
            const auto kind = core::FindById(kinds, object->TemplateId());
            return kind && object->Scale == 1 && object->cell_z == 0
                && park::CheckPlace(club, *kind,
                    park::FootprintOf(*kind, object->cell_x, object->cell_y, object->Rotation), object->Id)
                       .Fits();
        });
    };
    if (!areInPlace(user.Grounds, club.Templates->Prototypes->Grounds)
        || !areInPlace(user.Decorations, club.Templates->Prototypes->Decorations))
        return "something is built where or as it may not be";
    const std::string stored = engine::ToJson(user);
    if (engine::ToJson(engine::FromJson<app::GetUserResponse>(stored)) != stored)
        return "it cannot be stored";
    return "";
}

TEST(ClubJourney, NoForgedFieldOfAnyChangeLeavesAnUnsoundClub)
{
    test::LocalGame game(test::MakePatientTransport, Run::Development);
    test::RestlessManager manager(game);
    int accepted = 0;
    manager.OnFirstOfItsKind = [&](const model::Club& before, const std::string& name,
                                   const net::TransferData& fields) {
        const std::string forgeries[] = {"null", "-1", "0", "2147483647", "1e300", "[null]", "{}",
            R"("nothing")", engine::ToJson(before.User->Players.front()->Id)};
        for (const auto& [key, value] : fields) {
            for (const std::string& forgery : forgeries) {
                net::TransferData entry = fields;
                entry[key] = {forgery};
                model::Club club = test::CopyOf(before);
                // Building is for developers, but must be as sound as what players do.
                club.IsDevelopment = name.ends_with("Ground") || name.ends_with("Decoration");
                try {
                    model::FindChange(name)(engine::JsonDocument(engine::ToJson(entry)).Root(), club);
                } catch (const std::exception&) {
                    continue; // The server throws this club away.
                }
                ++accepted;
                EXPECT_EQ(FaultOf(club), "") << name << engine::ToJson(entry);
            }
        }
    };
    manager.MakeEveryKindOfChange(0);
    EXPECT_GT(accepted, 0) << "the forgeries do not get as far as the rules";
}

TEST(ClubJourney, ForgedCommandsChangeNothingOnTheServer)
{
    test::LocalGame game;
    game.Arrange([](model::Club& club) { test::Footballer(club, 1).MatchesPlayed = 1000; });
    const char* const forgeries[] = {
        R"({"command_name": "playerLevelUp", "player_id": "TOM", "level": 12})",
        R"({"command_name": "raisePlayerStat", "player_id": "TOM", "stat": "pace", "amount": 1})",
        R"({"command_name": "exchangeWithTalent", "id": "TOM"})",
        R"({"command_name": "exchangeWithTalent", "id": "TOM", "new_player_id": "TOM"})",
        R"({"command_name": "buyEmployee", "template_id": "trainer_2", "instance_id": "x", "price_payed": 1})",
        R"({"command_name": "consumeProduct", "player_id": "TOM", "product_id": "product_contract_bronze", "amount": -1})",
        R"({"command_name": "changeAvatar", "shirt": {"texture": "shirt_08"}})",
        R"({"command_name": "changeEmblem"})",
        R"({"command_name": "endLeague"})",
        R"({"command_name": "collectMatchRewards", "result_id": "TOM"})",
    };
    for (const char* forgery : forgeries) {
        const std::string entry =
            engine::ReplaceAll(forgery, "TOM", test::Footballer(game.Club(), 1).Id.Value());
        game.Get<net::IBatchManager>()->LazyBatch().AddBatchAction(
            {engine::FromJson<net::TransferData>(entry), {}, [](auto&) {}});
    }
    game.ExpectSameOnServer();
}

}
}
