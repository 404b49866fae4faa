/*
 * Plays the cross promotion between the game, a publisher host run by the test and the web app in
 * the browser. A click on the button opens a page whose address carries a token; with it the tests
 * post messages as the page would, and collect the calls meant for the web app. Installs are
 * recorded when asked for and registered with the publisher once the application is found, which
 * is looked up when the window gains focus. The last test covers a game without a publisher, where
 * no module exists.
 */
#include "engine/base/Bytes.h"
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/Percent.h"
#include "publisher/cross_promotion/CrossPromotion2Module.h"
#include "start/Bootstrap.h"
#include "support/Browser.h"
#include "support/Publisher.h"
#include "support/TemporaryFolder.h"
#include "support/Visitor.h"

#include <fmt/format.h>
#include <gtest/gtest.h>
#include <httplib.h>

namespace publisher {
namespace {

using test::Publisher;
using Texts = std::vector<std::string>;

engine::Object& Button(test::Visitor& visitor)
{
    return *engine::Handle(visitor.Game.Runtime.FindObject("CrossPromotion"));
}

struct CrossPromotion : testing::Test {
    CrossPromotion()
    {
        // The environment and the configuration have to be set before the visitor is created,
        // since the game starts with them. XDG_DATA_DIRS points nowhere to keep the applications
        // of the machine itself out of the search.
        setenv("TOUCHLINE_CROSSPROMO_SECRET", "between us", 1);
        setenv("XDG_DATA_HOME", Applications.Path().c_str(), 1);
        setenv("XDG_DATA_DIRS", "/nowhere", 1);
        app::Launch::Current.Configuration = Host.Configuration();
        Visitor.emplace();
        Module = ModuleManager::GetModule<ICrossPromotion2Module>();
        Tokens.push_back(Module->EventClose.Subscribe([this] { ++Closings; }));
        Tokens.push_back(
            Module->EventInstallRegistered.Subscribe([this](int id) { Registered.push_back(id); }));
        bool isListed = false;
        // This handler writes to a local variable, so its subscription stays local too and does
        // not go into Tokens.
        const auto listing = Module->EventInstallAvailable.Subscribe([&] { isListed = true; });
        Module->SetGameData(UserId(), 12, 0);
        Visitor->Game.RunUntil([&] { return isListed; });
    }

    int64_t UserId() { return Visitor->Game.Club().User->PaymentId; }

    void Install(const std::string& package)
    {
        // The Exec line creates a file named after the package when it is run, so a test can tell
        // from that file whether the application was launched.
        engine::WriteFile(Applications / "applications" / (package + ".desktop"),
            "[Desktop Entry]\nExec=touch " + (Applications / package).string() + " %U\n");
    }

    // Asks as the game's page does, with the token in the address that was opened.
    httplib::Result Ask(const std::string& path, const std::string& body = "", bool hasToken = true)
    {
        // The address has the form base/#token. A browser does not send the part after # to the
        // server, which is why the token goes into the Authorization header.
        const size_t mark = Page.find("/#");
        httplib::Client client(Page.substr(0, mark));
        return client.Post(path, {{"Authorization", "Bearer " + (hasToken ? Page.substr(mark + 2) : "")}},
            body, "text/plain");
    }

    // The answer is 200 even for a message that the game then ignores. The frame afterwards lets
    // the game act on it.
    void Say(const std::string& message)
    {
        ASSERT_EQ(Ask("/message", message)->status, 200);
        Visitor->Game.Frames(1);
    }

    void Open()
    {
        Visitor->Hand.Click(Button(*Visitor));
        ASSERT_EQ(Browser.Opened.size(), 1u);
        // Empties the browser's list, so later checks see only what was opened after the page
        // itself.
        Page = std::exchange(Browser.Opened, {})[0];
    }

    Texts Registrations()
    {
        Texts forms = Host.Requests();
        // Requests for pages start with a slash. What remains are the form bodies of the
        // registrations.
        std::erase_if(forms, [](const std::string& request) { return request.starts_with('/'); });
        return forms;
    }

    // Members are destroyed in reverse order: the subscriptions go before the visitor, and the
    // visitor before the folder, browser and host it uses.
    Publisher Host;
    test::Browser Browser;
    test::TemporaryFolder Applications;
    std::optional<test::Visitor> Visitor;
    ICrossPromotion2Module* Module = nullptr;
    std::vector<engine::Subscription> Tokens;
    std::string Page;
    int Closings = 0;
    std::vector<int> Registered;
};

TEST_F(CrossPromotion, AnInstallIsRecordedAndRegisteredWithItsProofOnceTheGameIsThere)
{
    Visitor->Look("cross_promotion");
    EXPECT_GT(UserId(), 0);
    EXPECT_TRUE(Host.Requests().at(0).starts_with("/crosspromo/?pure_game=12&lang="));
    Open();
    const engine::JsonDocument start(Ask("/start")->body);
    const std::string address = engine::PercentDecoded(start.Root()["address"].AsText());
    EXPECT_NE(
        address.find(R"(/crosspromo2/dist/?crossPromoData={"pure_game":12,"customReward":"0","lang":")"),
        address.npos);
    EXPECT_NE(
        address.find(fmt::format(R"("os":"android","store":"google","userId":{}}}&no-cache=6)", UserId())),
        address.npos);

    const std::string install =
        fmt::format(R"({{"action": "InstallApp", "targetGameId": 34, "packageName": "{}", "url": "{}"}})",
            Publisher::kPackage, engine::PercentEncoded(Publisher::kStorePage));
    // Asking twice opens the store twice but leaves one record.
    Say(install);
    Say(install);
    EXPECT_EQ(Browser.Opened, Texts(2, Publisher::kStorePage));
    EXPECT_EQ(CrossPromotionInstalls::Load().Records.size(), 1u);
    // The application is not installed yet, so this focus registers nothing. Otherwise there would
    // be more than two registrations at the end.
    engine::WindowNotices::Current().Focused(true);

    // Any answer but OK must keep the record, so that a later focus tries again.
    Host.AnswerRegistrations(R"({"status":"LATER"})");
    Install(Publisher::kPackage);
    engine::WindowNotices::Current().Focused(true);
    engine::WindowNotices::Current().Focused(true); // The first registration is still under way.
    Visitor->Game.RunUntil([&] { return !Registrations().empty(); });
    EXPECT_EQ(CrossPromotionInstalls::Load().Records.size(), 1u);
    Host.AnswerRegistrations(R"({"status":"OK"})");
    // Focus is given in each frame because it has no effect while the first registration is under
    // way. Only after that one ends does a focus start the second.
    Visitor->Game.RunUntil([&] {
        engine::WindowNotices::Current().Focused(true);
        return !Registered.empty();
    });
    ASSERT_EQ(Registrations().size(), 2u);
    EXPECT_TRUE(Registrations()[1].starts_with(
        fmt::format("mode=registerinstall&userId={}&gameId=12&targetId=34&lang=", UserId())));
    // The proof is the SHA-1 of user id, game id 12, target id 34 and the text from the
    // environment, joined without separators: user 7 would give "71234between us".
    EXPECT_TRUE(
        Registrations()[1].ends_with("&hash=" + engine::Sha1(fmt::format("{}1234between us", UserId()))));
    EXPECT_EQ(Registered, std::vector{34});
    EXPECT_TRUE(CrossPromotionInstalls::Load().Records.empty());
    EXPECT_EQ(Ask("/calls")->body, R"([{"function":"onInstallRegistered","argument":"34"}])");

    Say(R"({"action": "Close"})");
    EXPECT_EQ(Closings, 1);
    // A result without a response means that no connection was made: closing also stops the game's
    // own server.
    EXPECT_FALSE(Ask("/start")) << "the game still listens";
}

TEST_F(CrossPromotion, TheWebAppReachesOnlyPromotedGamesAndOnlyThroughTheGamesPage)
{
    std::vector<CrossPromotionPage> pages;
    Tokens.push_back(
        Module->EventPageChanged.Subscribe([&](CrossPromotionPage page) { pages.push_back(page); }));
    Install(Publisher::kPackage);
    Install("org.example.Terminal");
    Open();
    // Without the token each path answers 403, and the Close in the body is not carried out, as
    // the zero Closings at the end show.
    for (const char* path : {"/start", "/calls", "/message"})
        EXPECT_EQ(Ask(path, R"({"action": "Close"})", false)->status, 403) << path;
    // Of these messages only four have an effect. "Games" is reported as a page while "7" is not.
    // Launching Terminal, which is installed but not promoted, just opens its address, whereas
    // Puzzle is started and its address stays closed. The last one is answered through /calls.
    for (const char* message :
        {"", "undefined", "{", "[1]", R"({"action": "Explode"})", R"({"action": "PageChanged", "page": "7"})",
            R"({"action": "PageChanged", "page": "Games"})",
            R"({"action": "NavigateToURL", "url": "file%3A%2F%2F%2Fetc"})",
            R"({"action": "InstallApp", "targetGameId": 5, "packageName": "org.example.Terminal"})",
            R"({"action": "LaunchApp", "packageName": "org.example.Terminal", "url": "https://t.example/"})",
            R"({"action": "LaunchApp", "packageName": "org.example.Puzzle", "url": "https://p.example/"})",
            R"({"action": "GetInstalledApps", "promotedPackageNames": ["org.example.Terminal", "org.example.Old", "org.example.Puzzle"]})"})
        Say(message);
    // Terminal is installed but not promoted and Old is not installed, so neither is named to the
    // web app.
    EXPECT_EQ(Ask("/calls")->body, R"([{"function":"setInstalledApps","argument":"org.example.Puzzle"}])");
    // The application runs as a process of its own, so its file may appear some frames later.
    Visitor->Game.RunUntil([&] { return std::filesystem::exists(Applications / Publisher::kPackage); });
    EXPECT_FALSE(std::filesystem::exists(Applications / "org.example.Terminal"));
    EXPECT_EQ(Browser.Opened, Texts{"https://t.example/"});
    EXPECT_EQ(pages, std::vector{CrossPromotionPage::Games});
    EXPECT_TRUE(CrossPromotionInstalls::Load().Records.empty());
    EXPECT_EQ(Closings, 0);
}

TEST_F(CrossPromotion, TheButtonWorksAgainAfterTheTabWasClosedOrNoBrowserStarted)
{
    Open();
    // 20 seconds pass here and 29 more below without the page being given up, because the requests
    // in between start the count again.
    Visitor->Game.Frames(1, 20);
    Say(R"({"action": "GetInstalledApps"})");
    Ask("/calls");
    Visitor->Game.Frames(1);
    Visitor->Game.Frames(1, 29);
    // The page still counts as open after 29 quiet seconds, so no second tab is opened. Two more
    // seconds end it and raise EventClose.
    Module->Open();
    EXPECT_TRUE(Browser.Opened.empty());
    Visitor->Game.Frames(1, 2);
    EXPECT_EQ(Closings, 1);

    // Opening is tried and noted, but as no browser starts the module closes at once instead of
    // waiting for the page to fall silent.
    Browser.IsInstalled = false;
    Open();
    EXPECT_EQ(Closings, 2);
}

// Run by hand: TOUCHLINE_BROWSER='chromium --headless --remote-debugging-port=0'
TEST_F(CrossPromotion, DISABLED_TheWholeRoundInARealBrowser)
{
    Open();
    // The & puts the browser in the background, so the 0 says only that the shell ran, not that
    // the browser did.
    ASSERT_EQ(std::system(fmt::format("timeout 60 $TOUCHLINE_BROWSER '{}' &", Page).c_str()), 0);
    // 600 rounds of 100 ms make at least 60 seconds, as long as the browser is allowed to run.
    // Real time has to pass, since the browser does not follow the game's frames.
    for (int i = 0; i < 600 && Closings == 0; ++i) {
        Visitor->Game.Frames(1);
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
        if (Browser.Opened == Texts{Publisher::kStorePage}) {
            Install(Publisher::kPackage);
            engine::WindowNotices::Current().Focused(true);
        }
    }
    EXPECT_EQ(Registered, std::vector{34});
    EXPECT_EQ(Closings, 1);
}

// Kept outside the transport, because the game owns the transport and makes it through a factory.
Texts asked;

// Notes the address of each request and passes it on to the real transport.
struct NotingTransport final : net::IHttpTransport {
    void Send(const engine::Ref<net::WebRequest>& request) override
    {
        asked.push_back(request->url);
        Network->Send(request);
    }
    void Update() override { Network->Update(); }

    std::unique_ptr<net::IHttpTransport> Network = test::MakePatientTransport();
};

TEST(WithoutAPublisher, ThereIsNoButtonAndOnlyTheOwnServerIsAsked)
{
    int64_t paymentId = 0;
    {
        test::Visitor visitor;
        EXPECT_FALSE(visitor.Find("CrossPromotion"));
        paymentId = visitor.Game.Club().User->PaymentId;
    }
    // The visitor above is gone by now. This second game must find the same PaymentId, which shows
    // that the id is kept between starts.
    test::LocalGame game(
        []() -> std::unique_ptr<net::IHttpTransport> { return std::make_unique<NotingTransport>(); });
    game.Frames(30, 5);
    engine::WindowNotices::Current().Focused(true);
    game.ExpectSameOnServer();
    EXPECT_EQ(game.Club().User->PaymentId, paymentId);
    EXPECT_FALSE(ModuleManager::GetModule<ICrossPromotion2Module>());
    // Without this check an empty list would pass the next comparison, which builds its expected
    // list from asked.size().
    ASSERT_FALSE(asked.empty());
    EXPECT_EQ(asked, Texts(asked.size(), game.Runtime.FindFirst<start::Bootstrap>()->ServerIp() + "/"));
}

}
}
