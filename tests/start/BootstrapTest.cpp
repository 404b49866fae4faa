/*
 * Plays the start of the game against a server in the same process and checks what is asked, what
 * the player is told and when the game stops. Most tests use a ScriptedGame, whose Play runs
 * frames, passes each new request to a Responder and replies with its answer or a scripted one,
 * while the popups' texts gather in Popups. The last test only assembles the services and compares
 * their order. The stored settings and the chosen server address outlive a single game, so tests
 * that depend on them clear or reset them.
 */
#include "start/Bootstrap.h"

#include "app/account/UserService.h"
#include "core/Activation.h"
#include "core/Initializer.h"
#include "core/Localization.h"
#include "engine/base/Files.h"
#include "engine/base/Settings.h"
#include "engine/base/Text.h"
#include "engine/input/Input.h"
#include "feedback/popups/PopupMessages.h"
#include "model/net/WebMessagePostData.h"
#include "net/ServerAddress.h"
#include "server/Responder.h"
#include "start/CompositionRoot.h"
#include "support/Game.h"
#include "support/Network.h"
#include "support/OpenPopup.h"
#include "support/TemporaryFolder.h"
#include "support/Visitor.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace app {
namespace {

using core::TerminateError;
using core::TerminateGameMessage;

std::unique_ptr<net::IHttpTransport> MakeTransport() { return std::make_unique<test::Transport>(); }

// Builds one page of the localization answer. Texts(1000, 7) holds key1000 to key1006 besides the
// count of empty texts. The inner object stays open until the last line, which closes both.
std::string Texts(int first, int count)
{
    std::string texts = R"({"empty_count":"0")";
    for (int i = first; i < first + count; ++i)
        texts += ",\"key" + std::to_string(i) + "\":\"text\"";
    return R"({"Loca":)" + texts + "}}";
}

// The start without an interface, which would ask for texts.
constexpr const char* kScene = R"(
Start
    Bootstrap
        + HttpMessageQueue
        + DBCache
        + Bootstrap
)";

// The game and a server that answers as the real one does, unless the test says otherwise.
struct ScriptedGame : test::Game {
    // The cast holds because MakeTransport is the factory given to the base, which is built before
    // the reference is bound.
    explicit ScriptedGame(const engine::Prefab& scene = *engine::Prefab::Parse(kScene))
        : Game({.MakeTransport = MakeTransport}, scene)
        , Transport(static_cast<test::Transport&>(*Get<net::IHttpTransport>()))
    {
    }

    // Runs until the game is ready or shows a popup, at most 400 frames, so a start that hangs
    // ends in a failed expectation instead of an endless loop. A popup left from before ends it at
    // once. The count of handled requests is kept between calls, so a second Play goes on with the
    // next request.
    void Play()
    {
        for (int frame = 0; frame < 400 && !IsReady && Popups.empty(); ++frame) {
            // Once set, this stays set until a test clears it. With BreaksAfter at 3, three
            // requests get their reply and the connection is broken from the next frame on.
            Transport.Broken |= answered >= BreaksAfter;
            Frames(1);
            for (; answered < Transport.Requests.size(); ++answered) {
                const auto call =
                    engine::FromJson<net::WebMessagePostData>(Transport.Requests[answered]->bytes);
                Asked.push_back(call.method);
                // The real server is asked even where a scripted answer replaces its body, so its
                // state and the cookie move on as in a normal start.
                const server::Responder::Reply real =
                    _server.Answer(_cookie, Transport.Requests[answered]->bytes);
                _cookie += real.Cookie;
                // A method without a scripted answer yields an empty string here, which below
                // means the real body.
                std::string answer = Answers[call.method];
                if (call.method == "getLocalizationPart") {
                    const int offset = std::stoi(call.params.at(1).Text);
                    Asked.back() += " " + call.params.at(1).Text;
                    // A full page of 1000 at offset 0 makes the game ask again at 1000; the 7
                    // texts there end the paging.
                    answer = Texts(offset, offset == 0 ? 1000 : 7);
                }
                if (!Transport.Broken)
                    Transport.Reply(answered, answer.empty() ? real.Body : R"({"result":)" + answer + "}");
            }
        }
    }

    test::Transport& Transport;
    std::map<std::string, std::string> Answers; // by method, in place of the real ones
    std::vector<std::string> Asked;
    size_t BreaksAfter = 1000; // requests

private:
    size_t answered = 0;
    // Declared before the server, which is built with this path and must be gone before the folder
    // is.
    test::TemporaryFolder _folder;
    server::Responder _server{
        _folder.Path(), engine::content::Folder().parent_path() / "data", false, server::Beginning::Settled};
    std::string _cookie;
};

TEST(Bootstrap, AsksTheServerInOrder)
{
    engine::Settings::Stored().DeleteAll();
    ScriptedGame game;
    game.Play();
    EXPECT_TRUE(game.IsReady);
    // If fewer than seven were asked, this pads with empty strings and the comparison still fails.
    game.Asked.resize(7); // What follows depends on the subjects.
    EXPECT_EQ(game.Asked,
        (std::vector<std::string>{"getLastRecacheDate", "validateVersion", "loginAction", "getTemplates",
            "getLocalizationPart 0", "getLocalizationPart 1000", "getUser"}));
}

TEST(Bootstrap, WithoutACacheTheVersionIsCheckedInTheFirstFrame)
{
    ScriptedGame game(*engine::Prefab::Parse(R"(
Start
    Bootstrap
        + HttpMessageQueue
        + DBCache CacheEnabled=false
        + Bootstrap
)"));
    // A single frame has to be enough: with the cache off, the question for the last recache date
    // that otherwise comes first is left out.
    game.Frames(1);
    ASSERT_EQ(game.Transport.Requests.size(), 1U);
    EXPECT_NE(game.Transport.Newest().bytes.find("validateVersion"), std::string::npos);
}

TEST(Bootstrap, ThePlayerIsToldWhyTheGameCannotStart)
{
    // The part after the slash picks the reason: "insult" leads to login_failed_reason_insult,
    // whose text follows the general one, giving "No. Be kind."
    const std::string refused =
        R"({"Auth":"0/insult","loca":{"login_result_failure":"No.","login_failed_reason_insult":" Be kind."}})";
    const struct {
        const char* name;
        const char* method;
        std::string answer;
        const char* popup;
    } cases[] = {
        {"an old version", "validateVersion", "false", "Update available."},
        {"a refused login", "loginAction", refused, "No. Be kind."},
        {"an unreadable login", "loginAction", R"({"Auth":"x"})", "login_result_no_playable_role"},
        {"an answer of nonsense", "getUser", "[", "There was a problem."},
        {"a dead server", "", "", "No connection to server."},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        ScriptedGame game;
        game.Answers[c.method] = c.answer;
        // Only the last case has an empty method. It breaks the connection from the first frame,
        // and its empty answer matches no request.
        game.Transport.Broken = !*c.method;
        game.Play();
        ASSERT_FALSE(game.Popups.empty());
        EXPECT_TRUE(game.Popups[0].starts_with(c.popup)) << game.Popups[0];
        EXPECT_EQ(game.Popups[0].find("  at "), std::string::npos) << "where the program failed";
        EXPECT_FALSE(game.IsReady);
        engine::WindowNotices::Current().QuitAsked();
        game.Frames(3, 0.5); // Nobody answers its report.
        EXPECT_TRUE(game.Runtime.IsQuitting());
    }
}

// The server goes away at one step after the other of the start, and comes back before the player tries
// again.
TEST(Bootstrap, AStartThatLostItsServerGoesOnWhereItStopped)
{
    // The steps 0 to 6 stand for the seven requests of a fresh start. At step 3, for example, the
    // server is lost when the templates are due. Clearing the settings each time keeps that
    // sequence the same.
    for (size_t step = 0; step < 7; ++step) {
        SCOPED_TRACE(step);
        engine::Settings::Stored().DeleteAll();
        ScriptedGame game;
        // Popups keeps only the texts, so the buttons are caught from the message. They are
        // declared before the subscription that writes to them and thus outlive it.
        feedback::NotificationButtons buttons;
        const auto popups = game.Get<core::IMessageBus>()->Subscribe<feedback::ShowPopupMessage>(
            [&](auto& message) { buttons = message.Config.Buttons; });
        game.BreaksAfter = step;
        game.Play();
        ASSERT_EQ(game.Popups.size(), 1U);
        EXPECT_TRUE(game.Popups[0].starts_with("No connection")) << game.Popups[0];
        // All three must be undone before the next Play: the old limit would break the connection
        // again, the flag does not clear itself, and the old popup would stop the loop before its
        // first frame.
        game.BreaksAfter = 1000;
        game.Transport.Broken = false;
        game.Popups.clear();
        test::OpenPopup open;
        buttons.at(0).OnClick(open);
        game.Play();
        EXPECT_TRUE(game.IsReady);
        EXPECT_TRUE(game.Popups.empty());
    }
}

TEST(Bootstrap, OnlyTheFirstFatalErrorCounts)
{
    ScriptedGame game;
    game.Play();
    const auto bus = game.Get<core::IMessageBus>();
    int stops = 0;
    const auto stopping = bus->Subscribe<core::DeInitializeApplicationMessage>([&](auto&) { ++stops; });
    const auto fail = [&](TerminateError kind, const char* message) {
        bus->Publish(TerminateGameMessage{&game, kind, net::WebError{message, -1}});
    };
    // Of the three faults, the first shows its text with "x" below it and the timeout still shows
    // its own, but the one with "y" adds no popup. The services are told to stop just once.
    fail(TerminateError::ForceRestart, "x");
    fail(TerminateError::CriticalCommunicationFault, "y");
    fail(TerminateError::CriticalCommunicationTimeout, "z");
    game.Frames(3);
    ASSERT_EQ(game.Popups.size(), 2U);
    EXPECT_EQ(
        game.Popups[0], "Your club was opened on another device. To play here, start Touchline again.\n\nx");
    EXPECT_EQ(game.Popups[1], core::Loca::GetAlways("popup_timeout_content"));
    EXPECT_EQ(stops, 1);
    EXPECT_FALSE(game.Runtime.IsQuitting()) << "before the player says so";
}

TEST(Bootstrap, AGuestWhoseFriendHasClosedTheServerIsToldSoAndCanLeave)
{
    ScriptedGame game;
    game.Play();
    net::ServerAddress::Chosen = net::ServerAddress::Read("https://192.168.1.20:7460/");
    const auto bus = game.Get<core::IMessageBus>();
    feedback::NotificationButtons buttons;
    const auto popups =
        bus->Subscribe<feedback::ShowPopupMessage>([&](auto& message) { buttons = message.Config.Buttons; });
    bus->Publish(TerminateGameMessage{
        &game, TerminateError::CriticalCommunicationTimeout, net::WebError{"Connection refused"}});
    // Reset before the first ASSERT, which may leave the test early and would hand the address on
    // to later tests.
    net::ServerAddress::Chosen.reset();
    EXPECT_EQ(game.Popups, std::vector{core::Loca::GetAlways("popup_friends_server_gone_text")});
    ASSERT_EQ(buttons.size(), 2U);
    test::OpenPopup open;
    buttons[1].OnClick(open);
    game.Frames(10, 0.5); // It still tries to save.
    EXPECT_TRUE(game.Runtime.IsQuitting());
}

// The server's templates are not what this game can read. Only with a friend's server do two versions meet,
// and then each start says so.
TEST(Bootstrap, AGuestWithAnotherVersionIsToldWhatHelps)
{
    std::string sets;
    for (int i = 0; i < 30; ++i)
        sets += ",\"new\"";
    // Turns the leading comma into the bracket, so that with the closing one added below the
    // answer is a JSON array of thirty "new".
    sets.front() = '[';
    // The friend's address stands twice to show that the second start gives the notice again. With
    // the empty one, the general error text and one logged error are expected instead.
    for (const char* const friends : {"", "https://192.168.1.20:7460/", "https://192.168.1.20:7460/"}) {
        net::ServerAddress::Chosen = net::ServerAddress::Read(friends);
        ScriptedGame game;
        game.Answers["getTemplates"] = sets + "]";
        game.Play();
        game.Frames(3);
        // Has to be read before the reset, which would make each round look like the player's own
        // server.
        const bool isGuest = net::ServerAddress::IsAnothers();
        net::ServerAddress::Chosen.reset();
        EXPECT_EQ(game.Popups,
            std::vector{
                core::Loca::GetAlways(isGuest ? "popup_other_version_text" : "error_notification_content")});
        EXPECT_EQ(game.Log.TakeErrors().size(), isGuest ? 0U : 1U);
    }
}

TEST(Bootstrap, AFaultThatEndsTheGameIsInTheServersReports)
{
    test::LocalGame game(net::MakeHttpTransport); // The patient one would not let go of a request.
    const auto service = core::ServiceLocator::Instance()->BuildInstance(net::MakeService<UserService>);
    service->getUser.Call([](auto&) { throw engine::Error("torn net"); }, {});
    game.RunUntil([] {
        // The file may not exist until the first report is written, so a missing one counts as
        // empty and the wait goes on.
        return engine::ReadFile(engine::DataFolder() / "server/reports.log")
                   .value_or("")
                   .find("the game ends: torn net")
            != std::string::npos;
    });
}

// Otherwise a guest who only looks on would be told of a loss when his host closes first.
TEST(Bootstrap, WhoChangesNothingHasNothingToLose)
{
    test::Visitor visitor;
    visitor.Wait(1);
    visitor.Game.Save();
    engine::WindowNotices::Current().Minimised(true);
    engine::WindowNotices::Current().Minimised(false);
    const auto batches = visitor.Game.Get<net::IBatchManager>();
    size_t asked = 0;
    for (int second = 0; second < 150; ++second) {
        // Counts the seconds in which the lazy batch was busy. Without the check after the loop, a
        // game that sent nothing at all would pass too.
        asked += !batches->LazyBatch().IsIdle();
        EXPECT_FALSE(batches->HasUnsentChanges()) << second;
        visitor.Wait(1);
    }
    EXPECT_GT(asked, 1U);
}

TEST(Bootstrap, WhereTheProgramFailedIsNotToldToThePlayer)
{
    ScriptedGame game;
    game.Play();
    for (int i = 0; i < 4; ++i)
        engine::Guard([] { throw engine::Error("torn net"); });
    EXPECT_EQ(game.Log.TakeErrors().size(), 4U);
    ASSERT_EQ(game.Popups.size(), 4U);
    // The fourth popup still has the general text, without "torn net"; the details go to the log,
    // which holds one error for each throw.
    EXPECT_EQ(game.Popups[3], "There was a problem. Please start Touchline again.");
}

TEST(Bootstrap, WithoutAPopupTheGameEndsOnceTheServicesHaveStopped)
{
    ScriptedGame game;
    game.Play();
    const auto bus = game.Get<core::IMessageBus>();
    bool hasStopped = false;
    const auto stopping = bus->Subscribe<core::DeInitializeApplicationMessage>([&](auto&) {
        hasStopped = true;
        // Checked inside the handler, because the order matters: services hear of the stop while
        // the game still runs, and quitting follows.
        EXPECT_FALSE(game.Runtime.IsQuitting());
    });
    TerminateGameMessage message{&game, TerminateError::UncaughtException};
    message.ShowPopup = false;
    bus->Publish(message);
    game.Frames(2);
    EXPECT_TRUE(hasStopped);
    EXPECT_TRUE(game.Runtime.IsQuitting());
    EXPECT_TRUE(game.Popups.empty());
}

// Built in this order, services are also started and given their time in it: the server's answers, the random
// numbers and what screens find there depend on it. A new service belongs where the composition root has it.
TEST(CompositionRoot, BuildsTheServicesInTheirOrder)
{
    test::Program program;
    const ServiceConfig config("<config/>");
    core::ServiceManager services;
    core::ServiceLocator::SetInstance(services);
    std::vector<std::string> built;
    // Subscribed before anything is activated, so that no service is missed.
    const auto watching = services.Activated.Subscribe([&](core::IService& service) {
        const std::string name =
            engine::ReplaceAll(engine::TypeName(typeid(service)), "(anonymous namespace)::", "");
        // Keeps what follows the last colon, so "net::BatchManager" becomes "BatchManager".
        // Without a colon, rfind gives npos, which plus one wraps to 0 and keeps the whole name.
        built.push_back(name.substr(name.rfind(':') + 1));
    });
    const auto roles = core::ActivateRoles(services, config);
    const engine::Object& start = program.Add(R"(
Start
    + TestStarter
    + HttpMessageQueue
    + DBCache
)");
    start::ConfigureServiceLocator(services, start);
    start::RegisterManifestLoaders(services);
    services.LoadServices();
    const std::vector<std::string> expected{"ManifestLoader", "ResourceManager", "HttpTransport",
        "BatchManager", "TemplateManager", "Changes", "LoginManager", "UserManager", "UIManager",
        "Statistics", "ErrorLogger", "Localization", "RandomNumbers"};
    // Services outside the list are dropped, so one that is new does not fail the test until it is
    // added above. A listed one that is missing, activated twice or out of place does.
    std::erase_if(built, [&](const std::string& name) { return std::ranges::count(expected, name) == 0; });
    EXPECT_EQ(built, expected);
}

}
}
