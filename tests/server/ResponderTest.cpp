#include "server/Responder.h"

#include "engine/base/Clock.h"
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "model/app/Settings.h"
#include "model/app/VORewardCalendarData.h"
#include "model/club/VOPlayer.h"
#include "model/club/VOTeam.h"
#include "model/match_flow/VOElo.h"
#include "model/net/ExecuteBatchResponse.h"
#include "model/net/WebMessagePostData.h"
#include "server/Command.h"
#include "support/FullDisk.h"
#include "support/TemporaryFolder.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <optional>
#include <set>

namespace server {
namespace {

const Command kEarn("testEarn", [](Club& club, const engine::JsonValue&, Call&) {
    club.User->Balance.Amounts[economy::Currency::Default] += 10;
    return Done();
});
const Command kBreak("testBreak", [](Club& club, const engine::JsonValue&, Call&) {
    club.User->Balance.Amounts[economy::Currency::Default] += 1000;
    club.Draw(2);
    club.User->Players.clear();
    return engine::JsonText{std::to_string(club.User->Players.at(0)->Level)};
});
const Command kDraw("testDraw", [](Club& club, const engine::JsonValue&, Call&) {
    return engine::JsonText{std::to_string(club.Draw(1000))};
});

std::map<int64_t, int> runs; // of each numbered command
const Command kCounted("testCounted", [](Club& club, const engine::JsonValue& entry, Call& call) {
    ++runs[entry["number"].AsInteger()];
    club.User->Balance.Amounts[economy::Currency::Default] += 1;
    call.Store.CountUnknown("stored", 1);
    if (entry["breaks"].AsBool())
        throw engine::Error("broken");
    return Done();
});
const Command kGrow("testGrow", [](Club& club, const engine::JsonValue&, Call&) {
    club.User->Username += std::string(1'200'000, 'x');
    return Done();
});

int talks = 0;
const Command kTalk("testTalk", [](Club&, const engine::JsonValue& entry, Call&) {
    const std::string half(entry["letters"].AsInteger() / 2, 'x');
    return net::JsonOf(half + fmt::format("middle of {}", ++talks) + half);
});

const Command kPlay("testPlay", [](Club& club, const engine::JsonValue&, Call&) {
    club.User->MatchStatistics["duel"] = engine::MakeRef<match_flow::VOElo>();
    return Done();
});

const Command kTime(
    "testTime", [](Club& club, const engine::JsonValue&, Call&) { return net::JsonOf(club.Now); });

const std::filesystem::path kData = engine::content::Folder().parent_path() / "data";

struct ResponderTest : testing::Test {
    engine::ManualClock clock;
    engine::ClockScope scope{clock};
    test::TemporaryFolder folder;
    std::optional<Responder> server{std::in_place, folder.Path(), kData, false};

    // Stops the server, so that its store can be asked.
    int64_t Stored(const char* question)
    {
        server.reset();
        return Database(folder / "clubs.sqlite").Number(question);
    }
};

// A game, as far as the server knows it.
struct Game {
    Responder& Server;
    std::string Secret = std::string(64, 'a');
    std::string Cookie;
    int Requests = 0;
    std::string Address{kOwnAddress};

    std::string Post(const std::string& body)
    {
        const Responder::Reply reply = Server.Answer(Cookie, body, Address);
        if (!reply.Cookie.empty())
            Cookie = reply.Cookie;
        return reply.Body;
    }
    std::string Body(const std::string& service, const std::string& method, const std::string& parameters)
    {
        return fmt::format(R"({{"source":"{}","method":"{}","params":[{}],"id":{},"resend":false}})", service,
            method, parameters, ++Requests);
    }
    net::JsonRpcResponse Call(
        const std::string& service, const std::string& method, const std::string& parameters = "")
    {
        return engine::FromJson<net::JsonRpcResponse>(Post(Body(service, method, parameters)));
    }
    std::string Login(const std::string& type = "standard", const std::string& language = "EN")
    {
        const net::JsonRpcResponse reply = Call("user", "loginAction",
            fmt::format(R"("{}",{{"language":"{}","login_type":"{}"}})", Secret, language, type));
        return std::string(engine::JsonDocument(reply.result.Text).Root()["Auth"].AsText());
    }
    app::GetUserResponse User()
    {
        return engine::FromJson<app::GetUserResponse>(Call("user", "getUser").result.Text);
    }
    std::string Talk(int letters)
    {
        return Body("commands", "executeBatch",
            fmt::format(R"([{{"command_name":"testTalk","letters":{}}}],"")", letters));
    }
    std::string Batch(const std::vector<std::string>& commands)
    {
        std::string entries;
        for (const std::string& command : commands)
            entries += (entries.empty() ? "" : ",") + fmt::format(R"({{"command_name":"{}"}})", command);
        return Body("commands", "executeBatch", "[" + entries + R"(],"batch_lazy")");
    }
};

net::ExecuteBatchResponse Results(const std::string& reply)
{
    return engine::FromJson<net::ExecuteBatchResponse>(
        engine::FromJson<net::JsonRpcResponse>(reply).result.Text);
}

TEST_F(ResponderTest, ClubIsFoundedOnceAndKept)
{
    Game game{*server};
    EXPECT_EQ(game.Login("freshinstall"), "1");
    const app::GetUserResponse user = game.User();
    ASSERT_EQ(user.Players.size(), 9U);
    std::set<std::string> names;
    for (const auto& player : user.Players) {
        names.insert(player->Name);
        EXPECT_TRUE(player->Id && player->Avatar->Hair->PrimaryColour && player->Avatar->Head);
        EXPECT_EQ(player->CurrentStamina, player->Stats.at(club::PlayerStat::Stamina));
    }
    EXPECT_GT(names.size(), 5U) << "names are drawn";
    ASSERT_EQ(user.Teams.at(0)->Players.size(), 6U);
    EXPECT_EQ(core::FindById(user.Players, user.Teams[0]->Players[0]->Id)->PlayerType,
        club::PlayerType::Goalkeeper);
    EXPECT_EQ(user.Balance.Amounts.at(economy::Currency::Default), 1000);
    EXPECT_GT(user.RandomSeed, 0);

    server.reset(); // and another run of both
    server.emplace(folder.Path(), kData, false);
    Game later{*server};
    EXPECT_EQ(later.Login(), "1");
    EXPECT_EQ(later.User().Players.at(3)->Name, user.Players[3]->Name);
    Game friendsGame{*server, std::string(64, 'b')};
    friendsGame.Login();
    EXPECT_NE(friendsGame.User().Id, user.Id);
}

TEST_F(ResponderTest, RepeatedBatchIsNotCarriedOutAgain)
{
    Game game{*server};
    game.Login();
    const std::string body = game.Batch({"testEarn", "testDraw"});
    const std::string reply = game.Post(body);
    server.reset();
    server.emplace(folder.Path(), kData, false);
    EXPECT_EQ(game.Post(body), reply);
    EXPECT_EQ(game.User().Balance.Amounts[economy::Currency::Default], 1010);
    game.Requests = 1; // another request that happens to have the same number
    game.Post(game.Batch({"testEarn"}));
    EXPECT_EQ(game.User().Balance.Amounts[economy::Currency::Default], 1020);
}

TEST_F(ResponderTest, LongRepliesAreKeptUpToAMegabyteAndTheNewestAlways)
{
    Game game{*server};
    game.Login();
    std::vector<std::pair<std::string, std::string>> given; // requests with their replies
    for (const int letters : {200'000, 300'000, 400'000, 300'000, 1'500'000}) {
        const std::string body = game.Talk(letters);
        given.emplace_back(body, game.Post(body));
        EXPECT_EQ(game.Post(body), given.back().second) << letters;
        if (given.size() == 3) {
            EXPECT_EQ(game.Post(given[0].first), given[0].second);
        }
    }
    const auto bytes = static_cast<int64_t>(given.back().second.size());
    EXPECT_EQ(Stored("SELECT sum(length(reply)) FROM answers"), bytes);
}

TEST_F(ResponderTest, OnlyDamagedRepliesAreDropped)
{
    Game game{*server};
    game.Login();
    std::vector<std::pair<std::string, std::string>> given; // requests with their replies
    for (int i = 0; i < 60; ++i) {
        const std::string body = game.Talk(i % 10 ? 1000 : 100'000);
        given.emplace_back(body, game.Post(body));
    }
    server.reset();
    const std::string file = folder / "clubs.sqlite", sound = *engine::ReadFile(file);
    using Page = std::string_view;
    const std::pair<bool (*)(Page), int> cases[] = {
        // one that short replies share: a leaf of the table's index
        {[](Page page) { return page[0] == '\n' && page.find("middle of") != Page::npos; }, 20},
        // one in the midst of a long reply
        {[](Page page) { return page.find('"') == Page::npos && page.find("middle of") != Page::npos; }, 1},
    };
    for (const auto& [isWanted, mostLost] : cases) {
        constexpr size_t kPage = 16384;
        size_t place = 0;
        while (place < sound.size() && !isWanted(Page(sound).substr(place, kPage)))
            place += kPage;
        ASSERT_LT(place, sound.size());
        engine::WriteFile(file, std::string(sound).replace(place, kPage, kPage, '\0'));

        server.emplace(folder.Path(), kData, false);
        int lost = 0;
        for (const auto& [body, reply] : given) {
            std::string now = game.Post(body);
            if (now.empty()) // The game asks again.
                now = game.Post(body);
            EXPECT_FALSE(engine::FromJson<net::JsonRpcResponse>(now).error) << now;
            lost += now != reply;
        }
        EXPECT_GT(lost, 0);
        EXPECT_LE(lost, mostLost);
        EXPECT_EQ(Game{*server}.Login(), "1");
        server.reset();
    }
}

TEST_F(ResponderTest, AStoreThatIsMostlyFreeGetsSmallerUnlessTheDiskIsFull)
{
    Stored("SELECT 0");
    const std::string file = folder / "clubs.sqlite";
    {
        Database tables(file);
        tables.Run(
            "CREATE TABLE heaps AS WITH RECURSIVE n(i) AS (SELECT 1 UNION SELECT i + 1 FROM n WHERE i < 30) "
            "SELECT randomblob(1000000) FROM n");
        tables.Run("DELETE FROM heaps WHERE rowid > 5");
    }
    {
        const test::FullDisk full;
        Store store(file);
        EXPECT_EQ(store.Tables().Number("SELECT count(*) FROM heaps"), 5);
    }
    EXPECT_GT(std::filesystem::file_size(file), 30'000'000U);
    Store store(file);
    EXPECT_LT(std::filesystem::file_size(file), 6'000'000U);
    EXPECT_EQ(std::filesystem::file_size(file + "-wal"), 0U);
    EXPECT_EQ(store.Tables().Number("SELECT count(*) FROM heaps"), 5);
}

TEST_F(ResponderTest, WhatCannotBeStoredIsNotAnswered)
{
    Game game{*server};
    game.Login();
    const std::string body = game.Batch({"testEarn"});
    {
        const test::FullDisk full;
        for (int i = 0; i < 2; ++i) {
            const Responder::Reply reply = server->Answer(game.Cookie, body);
            EXPECT_EQ(reply.Body, "");
            EXPECT_NE(reply.Failure, "");
        }
    }
    EXPECT_TRUE(Results(game.Post(body)).batch.at(0).success);
    EXPECT_EQ(game.User().Balance.Amounts[economy::Currency::Default], 1010);
}

TEST_F(ResponderTest, RefusedCommandLeavesNoTrace)
{
    Game game{*server};
    game.Login();
    core::SynchronisedRandom own;
    own.Base = game.User().RandomSeed;
    const net::ExecuteBatchResponse response =
        Results(game.Post(game.Batch({"testEarn", "testDraw", "testBreak", "nobodyKnows", "testDraw"})));
    EXPECT_EQ(response.batch_id, "batch_lazy");
    std::string successes;
    for (const net::ExecutionBatchResult& result : response.batch)
        successes += result.success ? "+" : "-";
    EXPECT_EQ(successes, "++--+");
    EXPECT_EQ(response.batch.at(1).data.Text, std::to_string(own.GetNextInt(1000)));
    EXPECT_EQ(response.batch.at(4).data.Text, std::to_string(own.GetNextInt(1000)));
    const app::GetUserResponse user = game.User();
    EXPECT_EQ(user.Balance.Amounts.at(economy::Currency::Default), 1010);
    EXPECT_EQ(user.Players.size(), 9U);
    EXPECT_EQ(user.RandomSeed, own.Base);
}

TEST_F(ResponderTest, OnlyTheNewestLoginPlays)
{
    Game first{*server};
    EXPECT_EQ(first.Call("user", "getUser").error->code, -2);
    first.Login();
    Game second{*server};
    second.Login();
    EXPECT_EQ(first.Call("user", "getUser").error->code, -1);
    EXPECT_FALSE(second.Call("user", "getUser").error);
    second.Call("user", "deleteUser", R"("somebody else")");
    EXPECT_EQ(second.Call("user", "getUser").error->code, -2);
}

TEST_F(ResponderTest, ReinstalledGameMayKeepOrReplaceItsClub)
{
    Game game{*server};
    game.Login();
    const core::MongoId old = game.User().Id;
    Game reinstalled{*server};
    EXPECT_EQ(reinstalled.Login("freshinstall"), "66");
    EXPECT_EQ(reinstalled.User().Id, old);
    EXPECT_EQ(reinstalled.Login("forcenew"), "1");
    EXPECT_NE(reinstalled.User().Id, old);
}

TEST_F(ResponderTest, FirstStartThatWasKilledIsStillTheFirst)
{
    EXPECT_EQ(Game{*server}.Login("freshinstall"), "1");
    EXPECT_EQ(Game{*server}.Login("freshinstall"), "1");
}

TEST_F(ResponderTest, TimeOfAChangeNeitherRunsBackwardsNorAhead)
{
    Game game{*server};
    game.Login();
    const int64_t now = clock.UnixMilliseconds() / 1000;
    const std::pair<int, int> cases[] = {{-999'999, -86400}, {-10, -10}, {-20, -10}, {60, 5}, {0, 5}};
    for (const auto& [claimed, believed] : cases) {
        const std::string batch =
            fmt::format(R"([{{"command_name":"testTime","time":{}}}],"")", now + claimed);
        EXPECT_EQ(Results(game.Post(game.Body("commands", "executeBatch", batch))).batch.at(0).data.Text,
            std::to_string(now + believed));
    }
}

TEST_F(ResponderTest, TablesOfAModuleGrowStepByStepAndNeverShrink)
{
    server.reset();
    const char* const create = "CREATE TABLE fans (name TEXT)";
    {
        const Schema first("fans", {create});
        Store(folder / "clubs.sqlite").Tables().Run("INSERT INTO fans VALUES ('Jo')");
    }
    {
        const Schema second("fans", {create, "ALTER TABLE fans ADD scarves INTEGER DEFAULT 2"});
        Store store(folder / "clubs.sqlite");
        Database::Rows rows = store.Tables().Find("SELECT scarves FROM fans WHERE name = 'Jo'");
        ASSERT_TRUE(rows.Next());
        EXPECT_EQ(rows.Integer(0), 2);
    }
    const Schema older("fans", {create});
    EXPECT_THROW(Store(folder / "clubs.sqlite"), engine::Error);
}

TEST_F(ResponderTest, OnlyDevelopersSeeAndEnterTheClubsOfOthers)
{
    Game owner{*server};
    owner.Login();
    const core::MongoId club = owner.User().Id;
    for (const bool isDevelopment : {false, true}) {
        server.reset();
        server.emplace(folder.Path(), kData, isDevelopment);
        Game visitor{*server, club.Value()};
        EXPECT_EQ(visitor.Login(), isDevelopment ? "1" : "-1");
        EXPECT_EQ(visitor.Call("user", "getUser").error.has_value(), !isDevelopment);
        const std::string users = visitor.Call("user", "getAllUsers").result.Text;
        EXPECT_EQ(users.find(club.Value()) != std::string::npos, isDevelopment) << users;
    }
}

TEST_F(ResponderTest, EachDayPlayedCountsOnce)
{
    const struct {
        int days;
        int loginDays, month;
        float played;
    } cases[] = {{0, 1, 1, 1}, {0, 1, 1, 1}, {1, 2, 1, 2}, {20, 3, 1, 3}, {20, 1, 2, 4}, {365, 1, 2, 5},
        {-1, 1, 2, 5}, {1, 1, 2, 5}};
    clock.SetUnixSeconds(1'767'225'600 + 3600); // 1 January 2026
    Game game{*server};
    game.Login();
    for (const auto& c : cases) {
        clock.Advance(c.days * 86400.0);
        app::GetUserResponse user = game.User();
        EXPECT_EQ(user.RewardCalendar->LoginDays, c.loginDays);
        EXPECT_EQ(user.RewardCalendar->Month, c.month);
        EXPECT_EQ(user.Statistics["days_played"], c.played);
    }
}

TEST_F(ResponderTest, MidnightPassesWhileSomebodyPlays)
{
    clock.SetUnixSeconds(1'767'225'600 - 30); // before 1 January 2026
    Game game{*server};
    game.Login();
    game.User();
    std::string days;
    for (int minute = 0; minute < 3; ++minute) {
        const engine::JsonText result =
            Results(game.Post(game.Batch({"updateParkSimulation"}))).batch.at(0).data;
        days += engine::JsonDocument(result.Text).Root()["day_changed"].AsBool() ? "new " : "same ";
        clock.Advance(60);
    }
    EXPECT_EQ(days, "same new same ");
    EXPECT_EQ(game.User().RewardCalendar->Month, 1);
}

TEST_F(ResponderTest, ABatchHearsTheNewsOnce)
{
    Game game{*server};
    game.Login();
    game.User();
    const std::string tick = "updateParkSimulation";
    for (int batch = 0; batch < 2; ++batch) {
        const auto results = Results(game.Post(game.Batch({tick, "testBreak", tick, tick}))).batch;
        EXPECT_NE(results.at(0).data.Text.find("pending_payments"), std::string::npos);
        for (const int later : {2, 3})
            EXPECT_EQ(results.at(later).data.Text, "");
    }
}

TEST_F(ResponderTest, BrokenRequestsAreAnsweredWithErrors)
{
    Game game{*server};
    game.Login();
    const std::string deep(50, '[');
    for (const std::string body :
        {"", "{", "[]", "{\"source\":3}", deep.c_str(),
            R"({"source":"templates","method":"getTemplates","params":[[{"service":"user","method":"getTips"},)"
            R"({"service":"user","method":"getTips"}]],"id":1})",
            R"({"source":"user","method":"becomeAdmin","params":[],"id":1})",
            R"({"source":"templates","method":"getTemplates","params":[[{"service":"..","method":"x"}]],"id":1})"})
        EXPECT_TRUE(engine::FromJson<net::JsonRpcResponse>(game.Post(body)).error) << body;
    EXPECT_EQ(game.User().Players.size(), 9U);
}

TEST_F(ResponderTest, TwoServersNeverShareAFolder)
{
    EXPECT_THROW(Responder(folder.Path(), kData, false), engine::Error);
}

TEST_F(ResponderTest, ReportedErrorsFillNoDiskAndLeaveTheServersLogAlone)
{
    Game game{*server};
    for (int i = 0; i < 400; ++i)
        game.Call("Util", "throwException", "\"Error\",\"" + std::string(10'000, 'x') + "\"");
    game.Call("Util", "throwException", R"("Error","a\u009b2J\u202e\u001bb\nä")");
    EXPECT_TRUE(engine::ReadFile(folder / "reports.log")->ends_with("Error: a2Jb\n    ä\n"));
    EXPECT_LE(std::filesystem::file_size(folder / "reports.log"), LogFile::kMaxBytes);
    EXPECT_LE(std::filesystem::file_size(folder / "reports.log.old"), LogFile::kMaxBytes);
    EXPECT_EQ(std::filesystem::file_size(folder / "server.log"), 0U);
    EXPECT_EQ(Stored("SELECT count(*) FROM answers"), 0) << "nobody was logged in";
}

TEST_F(ResponderTest, HoweverManyAreRefusedACommandRunsAtMostTwice)
{
    Game game{*server};
    game.Login();
    std::string entries;
    for (int i = 0; i < 200; ++i)
        entries += fmt::format(
            R"({}{{"command_name":"testCounted","number":{},"breaks":{}}})", i ? "," : "", i, i % 4 == 3);
    runs.clear();
    const auto results = Results(game.Post(game.Body("commands", "executeBatch", "[" + entries + R"(],"")")));
    for (int i = 0; i < 200; ++i) {
        EXPECT_LE(runs[i], 2) << i;
        EXPECT_EQ(results.batch.at(i).success, i % 4 != 3) << i;
    }
    EXPECT_EQ(game.User().Balance.Amounts[economy::Currency::Default], 1150);
    EXPECT_EQ(Stored("SELECT count FROM unknown_commands WHERE name = 'stored'"), 150);
}

TEST_F(ResponderTest, WhatIsTooLargeIsRefusedWhole)
{
    Game game{*server};
    game.Login();
    const std::string earn = R"([{"command_name":"testEarn"}],)";
    std::vector<std::string> bodies = {
        game.Batch(std::vector<std::string>(201, "testEarn")),
        game.Body("commands", "executeBatch", earn + '"' + std::string(65, 'x') + '"'),
        game.Body("commands", "executeBatch", earn + R"("")" + std::string(256 << 10, ' ')),
        game.Batch({"testEarn", "testGrow", "testGrow"}),
    };
    game.Requests = -8;
    bodies.push_back(game.Batch({"testEarn"}));
    game.Requests = 10;
    for (const std::string& body : bodies)
        EXPECT_TRUE(engine::FromJson<net::JsonRpcResponse>(game.Post(body)).error) << body.substr(0, 200);
    EXPECT_EQ(game.User().Balance.Amounts[economy::Currency::Default], 1000);

    for (const size_t length : {64, 65}) {
        const std::string batch = fmt::format(
            R"([{{"command_name":"saveSettings","settings":{{"avatar_id":"{:0{}}"}}}}],"")", 0, length);
        game.Call("commands", "executeBatch", batch);
        EXPECT_EQ(game.User().Settings->AvatarId.size(), 64U);
    }
}

TEST_F(ResponderTest, AClubThatIsTooLargeAlreadyIsPlayedButHardlyGrows)
{
    Game game{*server};
    game.Login();
    Stored("UPDATE clubs SET record = replace(record, '\"login\":\"', '\"login\":\"' || "
           "printf('%.*c', 600000, 'x'))");
    server.emplace(folder.Path(), kData, false);
    EXPECT_EQ(game.Login(), "1");
    for (int i = 0; i < 3; ++i)
        EXPECT_TRUE(Results(game.Post(game.Batch({"testEarn"}))).batch.at(0).success);
    EXPECT_TRUE(engine::FromJson<net::JsonRpcResponse>(game.Post(game.Batch({"testGrow"}))).error);
    const app::GetUserResponse user = game.User();
    EXPECT_EQ(user.Balance.Amounts.at(economy::Currency::Default), 1030);
    EXPECT_GT(user.Username.size(), 600'000U);
    EXPECT_EQ(Stored("SELECT bytes - 65536 BETWEEN 600000 AND 620000 FROM larger_clubs"), 1);
}

TEST_F(ResponderTest, EachUnpaidPurchaseCountsAsABrokenCommand)
{
    Game game{*server};
    game.Login();
    const auto isCarriedOut = [&](size_t unpaid, size_t refused) {
        std::vector<std::string> commands(20, "increasePlayerLimit"); // The first ones take all gems.
        game.Post(game.Batch(commands));
        commands.resize(unpaid, "increasePlayerLimit");
        commands.insert(commands.end(), refused, "testBreak");
        return !engine::FromJson<net::JsonRpcResponse>(game.Post(game.Batch(commands))).error;
    };
    EXPECT_TRUE(isCarriedOut(40, 10));
    EXPECT_TRUE(isCarriedOut(50, 0));
    EXPECT_FALSE(isCarriedOut(41, 10));
    EXPECT_FALSE(isCarriedOut(51, 0));
}

TEST_F(ResponderTest, ADamagedRecordIsNamedAndTroublesNobodyElse)
{
    Game owner{*server}, other{*server, std::string(64, 'b')};
    owner.Login();
    other.Login();
    const core::MongoId club = owner.User().Id;
    const std::pair<const char*, const char*> cases[] = {
        {"UPDATE clubs SET record = substr(record, 1, 3000) WHERE rowid = 1", "EN"},
        {"UPDATE clubs SET record = '{\"user\":{}}' WHERE rowid = 1", "DE"}};
    for (const auto& [damage, language] : cases) {
        Stored(damage);
        server.emplace(folder.Path(), kData, false);
        EXPECT_EQ(owner.Login("standard", language), "-6");
        const std::string said = owner.Call("user", "getUser").error->message;
        EXPECT_NE(
            said.find(*language == 'E' ? "is damaged" : "ist auf dem Server beschädigt"), std::string::npos)
            << said;
        EXPECT_TRUE(engine::ReadFile(folder / "server.log")
                        ->ends_with("the record of the club " + club.Value() + " is damaged\n"));
        EXPECT_EQ(other.Login(), "1");
        EXPECT_EQ(other.User().Players.size(), 9U);
    }
}

TEST_F(ResponderTest, RepliesGoWithTheirSessionAndTheirClub)
{
    std::vector<Game> games(30, Game{*server});
    for (Game& game : games) {
        game.Login();
        game.Post(game.Batch({}));
    }
    EXPECT_FALSE(games[29].Call("user", "getUser").error);
    EXPECT_EQ(games[20].Call("user", "getUser").error->code, CallError::kDuplicateLogin);
    EXPECT_EQ(games[19].Call("user", "getUser").error->code, CallError::kNoLongerLoggedIn);
    games[29].Call("user", "deleteUser");
    EXPECT_EQ(Stored("SELECT count(*) FROM sessions"), 0);
    EXPECT_EQ(Stored("SELECT count(*) FROM answers"), 0);
}

TEST_F(ResponderTest, UnusedSessionsExpireWhileTheServerRuns)
{
    Game gone{*server}, playing{*server, std::string(64, 'b')};
    gone.Login();
    playing.Login();
    for (int i = 0; i < 2; ++i) {
        clock.Advance(16 * 86400.0);
        EXPECT_FALSE(playing.Call("user", "getUser").error);
    }
    EXPECT_EQ(Stored("SELECT count(*) FROM sessions"), 1);
    EXPECT_EQ(Stored("SELECT count(*) FROM answers"), 0);
}

TEST_F(ResponderTest, AnAddressFoundsTwentyClubsADay)
{
    const auto login = [&](int secret, std::string_view address, const std::string& type = "standard") {
        return Game{
            .Server = *server, .Secret = fmt::format("{:064}", secret), .Address = std::string(address)}
            .Login(type);
    };
    for (int i = 0; i < 20; ++i)
        EXPECT_EQ(login(i / 2, "10.0.0.1", "forcenew"), "1") << "replacing a club counts too";
    EXPECT_EQ(login(10, "10.0.0.1"), "-5");
    EXPECT_EQ(login(0, "10.0.0.1", "forcenew"), "-5");
    EXPECT_EQ(login(0, "10.0.0.1"), "1") << "the club that was not replaced is still there";
    EXPECT_EQ(login(11, "10.0.0.2"), "1");
    for (int i = 0; i < 21; ++i)
        EXPECT_EQ(login(100 + i, kOwnAddress), "1");
    clock.Advance(86400);
    EXPECT_EQ(login(10, "10.0.0.1"), "1");

    Stored("WITH RECURSIVE n(i) AS (SELECT count(*) + 1 FROM clubs UNION SELECT i + 1 FROM n WHERE i < 1999) "
           "INSERT INTO clubs SELECT i, i, '' FROM n");
    server.emplace(folder.Path(), kData, false);
    EXPECT_EQ(login(200, kOwnAddress), "1");
    EXPECT_EQ(login(201, kOwnAddress), "-5") << "a server holds 2,000";
}

TEST_F(ResponderTest, InAFullServerGuestsWhoNeverPlayedMakeRoom)
{
    const auto guest = [&](char letter, std::string_view address = "10.0.0.1") {
        return Game{.Server = *server, .Secret = std::string(64, letter), .Address = std::string(address)};
    };
    Game host = guest('h', kOwnAddress);
    host.Login();
    host.User();
    Game player = guest('p');
    player.Login();
    player.User();
    player.Post(player.Batch({"testPlay"}));
    guest('a').Login();
    clock.Advance(1);
    guest('b').Login();
    clock.Advance(86400);
    Game late = guest('c');
    late.Login();
    Stored("WITH RECURSIVE n(i) AS (SELECT count(*) + 1 FROM clubs UNION SELECT i + 1 FROM n WHERE i < 2000) "
           "INSERT INTO clubs SELECT i, i, '' FROM n");
    server.emplace(folder.Path(), kData, false);

    EXPECT_EQ(guest('x').Login(), "-5");
    clock.Advance(2 * 86400);
    EXPECT_EQ(guest('x').Login(), "1") << "instead of a";
    EXPECT_EQ(guest('y').Login(), "1") << "instead of b";
    EXPECT_EQ(guest('z').Login(), "-5");
    late.Post(late.Batch({"updateParkSimulation"}));
    clock.Advance(86400 + 1);
    EXPECT_EQ(guest('a').Login(), "-5") << "c was here a day ago";
    clock.Advance(5 * 86400);
    for (const char letter : {'k', 'l', 'm'})
        EXPECT_EQ(guest(letter).Login(), "1");
    EXPECT_EQ(guest('n').Login(), "-5");
    for (const char letter : {'h', 'p'}) {
        EXPECT_EQ(guest(letter).Login("freshinstall"), "66") << "it is still there";
        EXPECT_EQ(guest(letter).Login("forcenew"), "1") << "its own club makes room";
    }
    EXPECT_EQ(Stored("SELECT count(*) FROM clubs"), 2000);
}

TEST_F(ResponderTest, AHundredMadeUpNamesAreCounted)
{
    Game game{*server};
    game.Login();
    for (int batch = 0; batch < 4; ++batch) {
        std::vector<std::string> names{"always"};
        while (names.size() < 50)
            names.push_back(fmt::format("made up {} {}", batch, names.size()));
        game.Post(game.Batch(names));
    }
    EXPECT_EQ(Stored("SELECT count(*) FROM unknown_commands"), 100);
    EXPECT_EQ(Stored("SELECT count FROM unknown_commands WHERE name = 'always'"), 4);
}

}
}
