#include "engine/base/Text.h"
#include "model/club/LeagueRules.h"
#include "model/club/LookChanges.h"
#include "model/club/PlayerRules.h"
#include "model/club/SquadChanges.h"
#include "model/club/TeamRules.h"
#include "model/park/EmployeeRules.h"
#include "model/products/ConsumeProductCommand.h"
#include "model/products/WarehouseRules.h"
#include "net/BatchManager.h"
#include "net/Changes.h"
#include "support/Clubs.h"
#include "support/Game.h"

#include <map>
#include <random>

namespace club {
namespace {

// Does something at random to a club, whether it makes sense or not.
class RestlessManager {
public:
    explicit RestlessManager(test::LocalGame& game)
        : _game(game)
    {
    }

    void Act()
    {
        const model::Club& club = _game.Club();
        const core::MongoId player = AnyOf(club.User->Players)->Id;
        switch (Below(16)) {
        case 0:
            return Try(RaisePlayerStatCommand{player, AnyOf(engine::AllOf<PlayerStat>()), 1});
        case 1:
            return club.User->Players.size() > 10 ? Try(SellPlayerCommand{player}) : void();
        case 2:
            return Try(ExchangeWithTalentCommand{player});
        case 3:
        case 4:
            return Try(UpdateTeamSlotCommand{Below(6), player});
        case 5:
            return Try(IncreaseContractTimeRequest{.PlayerId = player});
        case 6:
            return Below(4) == 0 ? Try(IncreaseMaxContractTimeRequest{.PlayerId = player})
                                 : Try(RefillStaminaRequest{.PlayerId = player});
        case 7:
            return Below(2) == 0
                ? Try(IncreasePlayerLimitRequest())
                : Try(park::BuyEmployeeRequest{.TemplateId = AnyOf(club.Templates->Employees)->Id});
        case 8:
        case 9:
            return Try(products::ConsumeProductCommand{player, AnyOf(club.User->Warehouse)->ProductId});
        case 10:
            return ChangeLook(club);
        case 11:
            return Try(EndLeagueCommand());
        case 12:
            return Wait();
        default:
            return Play(club);
        }
    }

    std::map<std::string, int> Made; // by the name of the change
    int Total = 0;

private:
    int Below(size_t count) { return static_cast<int>(_random() % count); }

    template <class T>
    T AnyOf(const std::vector<T>& all)
    {
        return all[Below(all.size())];
    }

    template <class C>
    void Try(const C& change)
    {
        try {
            _game.Get<net::IChanges>()->Make(change);
            ++Made[C::kTable.Name];
            ++Total;
        } catch (const engine::Error&) {
            // The game's own rules refuse it, so the server never hears of it.
        }
    }

    void Wait()
    {
        _game.Save();
        _game.Clock.SetUnixSeconds(_game.Club().Now.ToLong() + Below(900));
        core::EpochTime::UpdateNow();
    }

    void ChangeLook(const model::Club& club)
    {
        const auto kit = engine::DeepClone(club.User->Avatar);
        kit->Shirt->TextureName = AnyOf(UnlockedPatterns(club))->AvatarPart->Texture;
        Try(ChangeAvatarCommand{kit->Socks, kit->Shirt, kit->Trousers});
        const auto emblem = engine::DeepClone(club.User->Emblem);
        emblem->EmblemIcon->EmblemId = AnyOf(UnlockedEmblemParts(club))->Id.Value();
        Try(ChangeEmblemCommand{emblem->EmblemBase, emblem->EmblemIcon, emblem->EmblemOverlay});
    }

    void Play(const model::Club& club)
    {
        const bool isLeague = Below(3) > 0;
        const auto report = test::ReportOf(
            club, isLeague ? club.User->LeagueInfo->CurrentLeague : "duell_100", Below(3), Below(2));
        Try(report);
        if (isLeague)
            Try(match_flow::GrantLeagueRewardsRequest{{.ResultId = report.Outcome.GameId}});
        else
            Try(match_flow::GrantMatchRewardsRequest{{.ResultId = report.Outcome.GameId}});
    }

    test::LocalGame& _game;
    std::mt19937 _random{7};
};

std::string Record(const model::Club& club)
{
    app::GetUserResponse user = *club.User;
    user.ServerTime = {};
    return engine::ToJson(user);
}

TEST(ClubJourney, AThousandChangesOfAllKindsLeaveTheSameClubOnBothSides)
{
    std::string before;
    {
        test::LocalGame game;
        game.Arrange([](model::Club& club) {
            economy::ChangeBalance(club, economy::Currency::Default, 500'000);
            economy::ChangeBalance(club, economy::Currency::Premium, 5000);
            for (const auto& product : club.Templates->Products->Templates) {
                if (product->PlayerInfo || product->IsConsumable())
                    products::AddProduct(
                        club, product->Id, product->PlayerInfo ? 1 : 20, product->Id.Value() + "_1");
            }
            for (const size_t old : {2, 4, 7, 9, 12})
                test::Footballer(club, old).MatchesPlayed = test::Footballer(club, old).MaxContractTime;
        });
        RestlessManager manager(game);
        while (manager.Total < 1000)
            manager.Act();
        EXPECT_EQ(manager.Made.size(), 16U) << testing::PrintToString(manager.Made);
        game.ExpectSameOnServer();
        before = Record(game.Club());
    }
    const test::LocalGame game;
    EXPECT_EQ(Record(game.Club()), before);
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
