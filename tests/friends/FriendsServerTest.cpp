#include "engine/base/Clock.h"
#include "engine/base/Files.h"
#include "model/Change.h"
#include "model/app/AccountChanges.h"
#include "model/friends/FriendChanges.h"
#include "model/friends/FriendResults.h"
#include "model/friends/VOFriendGiftSelection.h"
#include "model/net/ExecuteBatchResponse.h"
#include "model/net/TransferData.h"
#include "model/park/ParkChanges.h"
#include "model/products/WarehouseRules.h"
#include "server/Command.h"
#include "server/Responder.h"
#include "support/TemporaryFolder.h"
#include "support/WithFriends.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

namespace friends {
namespace {

using State = ValidateInviteState;
using Sent = CreateMessageResult;

constexpr int64_t kDay = 86400; // seconds

const server::Command kSetUp(
    "testSetUpFriend", [](server::Club& club, const engine::JsonValue& entry, server::Call&) {
        club.User->CurrentLevel = static_cast<int>(entry["level"].AsInteger());
        club.User->MaxFriendSlots = static_cast<int>(entry["slots"].AsInteger());
        economy::ChangeBalance(club, economy::Currency::Premium, 100);
        return server::Done();
    });

// A club's game, as far as the server knows it.
class Caller {
public:
    Caller(std::optional<server::Responder>& server, const std::string& name, int level, int slots)
        : _server(server)
        , _secret(core::MongoId::CreateNew().Value() + std::string(40, 'a'))
    {
        LogIn();
        Id = User().Id;
        Run("testSetUpFriend", fmt::format(R"({{"level":{},"slots":{}}})", level, slots));
        if (name.empty())
            return;
        EXPECT_TRUE(Make(app::SetLoginPasswordCommand{.Login = name})) << name;
    }

    template <class T, class... Parameters>
    T Call(const char* service, const char* method, const Parameters&... parameters)
    {
        const net::WebMessagePostData request{service, method, {net::JsonOf(parameters)...}, ++_requests};
        const server::Responder::Reply reply = _server->Answer(_cookie, engine::ToJson(request));
        _cookie = reply.Cookie.empty() ? _cookie : reply.Cookie;
        const auto response = engine::FromJson<net::JsonRpcResponse>(reply.Body);
        EXPECT_FALSE(response.error) << reply.Body;
        return engine::FromJson<T>(response.result.Text);
    }

    net::ExecutionBatchResult Run(const std::string& command, const std::string& fields = "{}")
    {
        auto entry = engine::FromJson<net::TransferData>(fields);
        entry.Add("command_name", command);
        return Call<net::ExecuteBatchResponse>("commands", "executeBatch", std::vector{entry}, "batch")
            .batch.at(0);
    }

    // Returns whether the server has carried the change out.
    template <class C>
    bool Make(const C& change)
    {
        const net::ExecutionBatchResult result = Run(C::kTable.Name, engine::ToJson(change));
        return result.success && result.data.Text == server::Done().Text;
    }

    void LogIn() { Call<engine::JsonText>("user", "loginAction", _secret, engine::JsonText{"{}"}); }
    app::GetUserResponse User() { return Call<app::GetUserResponse>("user", "getUser"); }
    FriendList Friends() { return Call<GetFriendsResult>("friends", "getFriends", 30, 0).data; }
    State Invite(const std::string& name, FriendInviteType type = FriendInviteType::username)
    {
        return Call<ValidateInviteResult>("friends", "createInvite", name, type).State;
    }
    bool Accept(const core::MongoId& id)
    {
        return Call<AcceptInviteResult>("friends", "acceptInvite", id).Success;
    }
    bool Remove(const core::MongoId& id) { return Call<bool>("friends", "removeInvite", id); }
    Sent Write(const core::MongoId& id, const std::string& text)
    {
        return Call<Sent>("friends", "sendMessage", id, text);
    }
    std::vector<VOMessage> Read(const core::MongoId& id)
    {
        return Call<std::vector<VOMessage>>("friends", "getMessages", id);
    }
    bool Help(const std::vector<core::MongoId>& ids)
    {
        return Make(CompleteAllFriendJobsRequestCommand{.InviteIds = ids});
    }
    bool Collect(const VOFriendGiftList& gifts)
    {
        return Make(CollectFriendGiftsCommand{gifts.ProductIds, gifts.UserProductIds});
    }

    std::string Suggested()
    {
        std::string names;
        for (const auto& club : Call<std::vector<VOFriendSuggestion>>("friends", "getFriendSuggestions"))
            names += club.Name + " ";
        return names;
    }

    GetFriendNewsResponse News()
    {
        const auto answer =
            engine::FromJson<park::ParkSimulationResponse>(Run("updateParkSimulation").data.Text);
        return engine::FromJson<GetFriendNewsResponse>(answer.FriendNews.Text);
    }

    core::MongoId Id;

private:
    std::optional<server::Responder>& _server;
    std::string _secret, _cookie;
    int _requests = 0;
};

struct FriendsServer : testing::Test {
    FriendsServer() { Start(); }

    void Start() { server.emplace(folder.Path(), engine::content::Folder().parent_path() / "data", false); }
    void Wait(int64_t seconds) { clock.SetUnixSeconds(clock.UnixMilliseconds() / 1000 + seconds); }
    Caller Found(const std::string& name, int level = 1, int slots = 5)
    {
        return {server, name, level, slots};
    }

    static core::MongoId Befriend(Caller& inviter, Caller& invited)
    {
        EXPECT_EQ(inviter.Invite(invited.Id.Value(), FriendInviteType::id), State::New);
        const core::MongoId id = invited.Friends().back()->InviteId();
        EXPECT_TRUE(invited.Accept(id));
        return id;
    }

    const test::WithFriends switchedOn;
    engine::ManualClock clock;
    engine::ClockScope scope{clock};
    test::TemporaryFolder folder;
    std::optional<server::Responder> server;
};

TEST_F(FriendsServer, AnInvitationIsAnsweredWithWhatStandsInItsWay)
{
    Caller anna = Found("Anna"), bert = Found("Ärger 04", 1, 1), cleo = Found("Cleo"), nameless = Found("");
    for (const char* const taken : {" äRGER 04", "Ärger\u00ad 04", "Ärge\U000e0072r 04", "Ärger\u00a004",
             "Är\u200dger\ufe0f 04 \u200d", "\u3164", "\u3000", "\u200d \u200c"})
        EXPECT_FALSE(cleo.Make(app::SetLoginPasswordCommand{.Login = taken})) << taken;
    for (const char* const nobody : {"Anna", "Manager", "", "Clea", "%"})
        EXPECT_EQ(anna.Invite(nobody), State::Unknown) << nobody;
    EXPECT_EQ(anna.Invite(nameless.Id.Value(), FriendInviteType::id), State::Unknown);
    EXPECT_EQ(nameless.Invite("Anna"), State::Unknown);
    EXPECT_EQ(anna.Invite("ärger 04 "), State::New);
    EXPECT_EQ(anna.Invite("Ärger 04"), State::Invite);
    EXPECT_EQ(bert.Invite("Anna"), State::Invite);
    EXPECT_EQ(bert.Invite("Cleo"), State::Amount);
    EXPECT_EQ(cleo.Invite("Ärger 04"), State::Occupied);
    EXPECT_EQ(anna.Friends().at(0)->State(), FriendState::UserInvited);
    EXPECT_EQ(bert.Friends().at(0)->State(), FriendState::FriendInvited);
    EXPECT_EQ(bert.News().CurrentInvites, 1);
    EXPECT_EQ(anna.News().CurrentInvites, 0);

    const core::MongoId declined = bert.Friends().at(0)->InviteId();
    EXPECT_FALSE(anna.Accept(declined));
    EXPECT_EQ(anna.Write(declined, "Hello"), Sent::ERROR_UNKNOWN_RECIPIENT);
    EXPECT_FALSE(anna.Help({declined}));
    EXPECT_TRUE(bert.Remove(declined));
    EXPECT_FALSE(bert.Accept(declined));
    EXPECT_FALSE(anna.Help({declined}));
    EXPECT_TRUE(anna.Friends().empty());
    EXPECT_EQ(anna.Invite("Ärger 04"), State::Blocked);

    const core::MongoId ended = Befriend(cleo, bert);
    EXPECT_EQ(bert.Invite("Cleo"), State::Accepted);
    EXPECT_TRUE(cleo.Remove(ended));
    Wait(kDay - 1);
    EXPECT_EQ(bert.Friends().at(0)->State(), FriendState::Deleted);
    Wait(1);
    EXPECT_TRUE(bert.Friends().empty());
    Wait(-3 * kDay); // Now the ends lie ahead.
    EXPECT_EQ(anna.Invite("Ärger 04"), State::New);

    app::Settings refusing = *cleo.User().Settings;
    refusing.AllowFriendRequests = false;
    cleo.Make(app::SaveSettingsCommand{refusing});
    EXPECT_EQ(anna.Invite("Cleo"), State::Blocked);
}

TEST_F(FriendsServer, SuggestsTheTenNearestAndLetsAClubInviteTwentyADay)
{
    Caller anna = Found("Anna", 10, 30);
    for (int level = 1; level <= 21; ++level)
        Found(std::to_string(level), level);
    EXPECT_EQ(anna.Invite("9"), State::New);
    EXPECT_EQ(anna.Suggested(), "10 11 12 8 13 7 14 6 15 5 ");
    for (int level = 1; level <= 20; ++level)
        EXPECT_EQ(anna.Invite(std::to_string(level)), level == 9 ? State::Invite : State::New);
    EXPECT_EQ(anna.Invite("21"), State::Blocked);
    EXPECT_EQ(anna.Suggested(), "");
    Wait(kDay);
    EXPECT_EQ(anna.Suggested(), "21 ");
}

TEST_F(FriendsServer, MessagesAreCleanedLimitedAndErased)
{
    Caller anna = Found("Anna"), bert = Found("Bert");
    const core::MongoId id = Befriend(anna, bert);
    EXPECT_EQ(anna.Write(id, " \n"), Sent::ERROR_IGNORE);
    EXPECT_EQ(anna.Write(id, " <b>se\ncret" + std::string(600, 'x')), Sent::SUCCESS);
    EXPECT_EQ(bert.News().FriendsWithMessages, std::vector{anna.Id});
    EXPECT_TRUE(anna.News().FriendsWithMessages.empty());
    EXPECT_EQ(bert.Read(id).at(0).Message, "<b>secret" + std::string(491, 'x'));
    EXPECT_TRUE(bert.News().FriendsWithMessages.empty());
    for (int number = 0; number < 110; ++number) {
        Wait(number % 10 == 0 ? 60 : 0);
        EXPECT_EQ(anna.Write(id, std::to_string(number)), Sent::SUCCESS);
    }
    EXPECT_EQ(anna.Write(id, "109"), Sent::ERROR_DOUBLE);
    EXPECT_EQ(anna.Write(id, "more"), Sent::ERROR_SPAM);
    EXPECT_EQ(bert.Write(id, "109"), Sent::SUCCESS);
    const std::vector<VOMessage> kept = anna.Read(id);
    ASSERT_EQ(kept.size(), 100u);
    EXPECT_EQ(kept.front().Message, "11");
    EXPECT_EQ(kept.back().Sender, bert.Id);

    bert.Remove(id);
    EXPECT_TRUE(anna.News().FriendsWithMessages.empty());
    EXPECT_EQ(anna.Write(id, "Wait"), Sent::ERROR_UNKNOWN_RECIPIENT);
    server.reset();
    EXPECT_EQ(server::Database(folder / "clubs.sqlite").Number("SELECT count(*) FROM friend_messages"), 0);
}

TEST_F(FriendsServer, DailyHelpSendsGiftsAndEarnsBothASelection)
{
    Caller anna = Found("Anna"), bert = Found("Bert");
    const core::MongoId id = Befriend(anna, bert);
    EXPECT_FALSE(anna.Help({id, id}));
    for (int day = 0; day < 5; ++day) {
        Wait(kDay);
        EXPECT_TRUE(anna.Help({id}));
        EXPECT_FALSE(anna.Help({id}));
        EXPECT_TRUE(bert.Friends().at(0)->Relation.FriendHelped(anna.Id));
        EXPECT_TRUE(bert.Friends().at(0)->AwaitsHelp());
        EXPECT_EQ(bert.Friends().at(0)->FriendLevel(), 0);
        EXPECT_TRUE(bert.Help({id}));
    }
    EXPECT_EQ(anna.Friends().at(0)->FriendLevel(), 1);
    for (Caller* const club : {&anna, &bert}) {
        EXPECT_TRUE(club->User().PendingFriendGifts.empty()) << "its game is running";
        club->LogIn();
        club->LogIn();
        ASSERT_EQ(club->User().PendingFriendGifts.size(), 1u);
        EXPECT_EQ(club->User().PendingFriendGifts[0]->ProductIds.size(), 3u);
    }

    const auto drinks = [&] {
        model::Club club;
        club.User = engine::MakeRef<app::GetUserResponse>(bert.User());
        return products::GetProductCount(club, "product_drink_bronze");
    };
    const int before = drinks();
    const VOFriendGiftList gifts = bert.News().ReceivedGifts.at(0);
    EXPECT_EQ(gifts.UserName, "Anna");
    EXPECT_EQ(bert.News().ReceivedGifts, std::vector{gifts});
    const core::MongoId first = gifts.UserProductIds.at(0);
    EXPECT_FALSE(bert.Make(CollectFriendGiftsCommand{{"product_drink_gold"}, {first}}));
    EXPECT_FALSE(
        bert.Make(CollectFriendGiftsCommand{{gifts.ProductIds[0], gifts.ProductIds[0]}, {first, first}}));
    EXPECT_TRUE(bert.Collect(gifts));
    EXPECT_FALSE(bert.Collect(gifts));
    EXPECT_EQ(drinks(), before + 5);
    EXPECT_TRUE(bert.News().ReceivedGifts.empty());
}

TEST_F(FriendsServer, AThirdClubLearnsAndChangesNothing)
{
    Caller anna = Found("Anna"), bert = Found("Bert"), cleo = Found("Cleo"), eve = Found("Eve");
    const core::MongoId friendship = Befriend(anna, bert);
    anna.Invite("Cleo");
    anna.Write(friendship, "Hello");
    anna.Help({friendship});
    const auto allThatIs = [&] {
        std::string all;
        for (Caller* const club : {&anna, &bert, &cleo, &eve}) {
            all += engine::ToJson(club->News());
            all += engine::ToJson(club->Friends());
            all += engine::ToJson(club->User().Warehouse);
            all += engine::ToJson(club->User().Balance);
        }
        return all;
    };
    const std::string before = allThatIs();
    for (const core::MongoId& id : std::vector<core::MongoId>{
             friendship, cleo.Friends().at(0)->InviteId(), anna.Id, "' OR 1 = 1 --", {}}) {
        EXPECT_EQ(eve.Call<AcceptInviteResult>("friends", "acceptInvite", id).Reason, State::Deleted);
        EXPECT_FALSE(eve.Remove(id));
        EXPECT_EQ(eve.Write(id, "Boo"), Sent::ERROR_UNKNOWN_RECIPIENT);
        EXPECT_TRUE(eve.Read(id).empty());
        EXPECT_FALSE(eve.Help({id}));
    }
    EXPECT_FALSE(eve.Call<bool>("friends", "removeInvite", std::vector{1, 2}));
    EXPECT_FALSE(eve.Collect(bert.News().ReceivedGifts.at(0)));
    EXPECT_EQ(allThatIs(), before);
}

TEST_F(FriendsServer, AProfileIsComputedAndADeletedClubLeavesAnEndedFriendship)
{
    Caller anna = Found("Anna", 7), bert = Found("Bert");
    app::Settings settings = *anna.User().Settings;
    settings.AvatarId = "../anything";
    anna.Make(app::SaveSettingsCommand{settings});
    const core::MongoId id = Befriend(anna, bert);
    const FriendRef profile = bert.Friends().at(0);
    EXPECT_EQ(profile->AvatarId, "");
    EXPECT_EQ(profile->Level, 7);
    EXPECT_EQ(profile->FootballerCount, std::ssize(anna.User().Players));
    EXPECT_GT(profile->StarTemplateCount, 0);
    EXPECT_EQ(engine::ToJson(profile->Avatar->Shirt), engine::ToJson(anna.User().Avatar->Shirt));

    anna.Write(id, "Goodbye");
    anna.Help({id});
    anna.Call<bool>("user", "deleteUser");
    EXPECT_EQ(bert.Friends().at(0)->State(), FriendState::Deleted);
    EXPECT_EQ(bert.Friends().at(0)->Name, "");
    EXPECT_TRUE(bert.Read(id).empty());
    EXPECT_TRUE(bert.Help({id})) << "his game may not know yet";
    EXPECT_TRUE(bert.Collect(bert.News().ReceivedGifts.at(0)));
    EXPECT_EQ(bert.Invite("Anna"), State::Unknown);
}

TEST_F(FriendsServer, WithoutTheOptionNobodyIsToldOfOthersAndOlderClubsAreFoundLater)
{
    Caller anna = Found("Anna"), bert = Found("Bert");
    const core::MongoId id = Befriend(anna, bert);
    IsSwitchedOn = false;
    Found("Twins");
    Found("twins");
    Found("Cleo");
    EXPECT_EQ(anna.Invite("Cleo"), State::Friendfeature);
    EXPECT_EQ(anna.Write(id, "Hello"), Sent::ERROR_DEACTIVATED);
    EXPECT_FALSE(anna.Help({id}));
    EXPECT_TRUE(anna.Friends().empty());
    EXPECT_EQ(anna.Suggested(), "");

    server.reset();
    {
        server::Database older(folder / "clubs.sqlite");
        older.Run("UPDATE clubs SET record = replace(record, 'Cleo', 'Cl\u17b4eo')");
        older.Run("UPDATE directory SET name = replace(name, 'Cleo', 'Cl\u17b4eo'), folded = ''");
        older.Run("UPDATE versions SET steps = 3 WHERE module = 'directory'");
    }
    IsSwitchedOn = true;
    Start();
    EXPECT_EQ(anna.Invite("Twins"), State::Unknown);
    EXPECT_EQ(anna.Invite("Cleo"), State::New);
}

}
}
