/*
 * Checks how resources are downloaded, tried again, verified and cached. The first part starts
 * whole games over a transport that fails a set number of downloads; the second drives the loader
 * alone and answers its requests one by one; the third works on the texture cache and its files.
 * In the loader tests the order of calls matters: one download runs at a time, and an answer goes
 * to the newest request.
 */
#include "engine/base/Bytes.h"
#include "engine/base/Settings.h"
#include "resources/ManifestLoader.h"
#include "resources/TextureRepository.h"
#include "resources/downloads/TextureCache.h"
#include "resources/downloads/WWWResourceLoader.h"
#include "support/Game.h"
#include "support/Network.h"
#include "support/ServerData.h"

#include <fmt/format.h>

namespace resources {
namespace {

using Texts = std::vector<std::string>;

const std::string& Picture()
{
    static const std::string png = engine::Texture(3, 2, {200, 10, 10, 255}).ToPng();
    return png;
}

// A bundle is a JSON object of file names and Base64 pictures. Two names hold the same picture,
// hence the two textures expected for "kits".
std::string Bundle()
{
    return fmt::format(R"({{"a.png": "{0}", "b.png": "{0}"}})", engine::ToBase64(Picture()));
}

// Both variables live outside the transport, because each start of a game makes a new one.
int failuresLeft = 0;
Texts downloads;

// The real network, which fails the next downloads.
struct FailingTransport final : net::IHttpTransport {
    void Send(const engine::Ref<net::WebRequest>& request) override
    {
        // Noted before the failure is decided, so each attempt counts, by the last part of its
        // address.
        if (request->isDownload)
            downloads.push_back(request->url.substr(request->url.rfind('/') + 1));
        // The counter goes down only for downloads, as the left side is tested first. It runs on
        // below zero, where nothing fails any more.
        if (request->isDownload && failuresLeft-- > 0) {
            request->Error = "no connection";
            request->isDone = true;
        } else {
            Network->Send(request);
        }
    }
    void Update() override { Network->Update(); }

    std::unique_ptr<net::IHttpTransport> Network = test::MakePatientTransport();
};

Texts DownloadsOfAStart()
{
    test::LocalGame game(
        []() -> std::unique_ptr<net::IHttpTransport> { return std::make_unique<FailingTransport>(); });
    // The doubled braces leave {0} in the manifest, which the game fills with the platform: the
    // bundle is served from assets/Android/kits. The single pair takes the checksum of the bundle.
    game.Get<IManifestLoader>()->LoadManifest(fmt::format(R"(<manifest>
        <resources>
            <resource name="poster" loader="cdn" type="texture" url="assets/poster.png" preload="true"/>
            <resource name="kits" loader="cdn" type="texture" url="assets/{{0}}/kits" assetbundle="true" preload="true"/>
        </resources>
        <assetBundles><assetBundle name="kits" crc="{}" version="3"/></assetBundles>
    </manifest>)",
        engine::Crc32(Bundle())));
    game.RunUntil([&] { return game.Get<IResourceManager>()->IsPreloadDone(); });
    EXPECT_EQ(game.Get<TextureRepository>()->GetEntry("poster").Textures.at(0)->Width(), 3);
    EXPECT_EQ(game.Get<TextureRepository>()->GetEntry("kits").Textures.size(), 2u);
    // Empties the list, so each start reports its own downloads only.
    return std::exchange(downloads, {});
}

TEST(Downloads, ComeFromTheServersAssetsAfterNineFailuresAndBundlesFromTheCacheWhileItIsSound)
{
    const test::ServerData data;
    data.Write("assets/poster.png", Picture());
    data.Write("assets/Android/kits", Bundle());
    failuresLeft = 9;
    // Nine failures and the success that follows make ten requests for the poster. Bundles come
    // after it.
    Texts expected(10, "poster.png");
    expected.push_back("kits");
    EXPECT_EQ(DownloadsOfAStart(), expected);
    // The poster is fetched at each start, while the bundle now comes from the cache.
    EXPECT_EQ(DownloadsOfAStart(), Texts{"poster.png"});
    // Replaces the cached bundle under the version the manifest names. Its bytes no longer match
    // the manifest's checksum, so the next start must download it again.
    BundleCache::Write({"kits", 0, 3}, "{}");
    EXPECT_EQ(DownloadsOfAStart(), (Texts{"poster.png", "kits"}));
}

// The loader alone, over a network that delivers what the test says.
struct Loader : testing::Test, core::IErrorLogger {
    Loader()
    {
        // The logger and the base address have to be there before Configure, which is given the
        // services and settings through Net.
        Net.Services.RegisterInstance<core::IErrorLogger>(*this);
        Net.Config["cdn/baseurl"] = "https://cdn.example/game";
        Cdn.Configure(Net);
    }

    void LogError(engine::LogKind, const std::string&) override { }
    void SendLogToServer(engine::LogKind, const std::string&, std::function<void()>) override { }
    void LogAssetLoadingError(const std::string& name, const std::string& error) override
    {
        Reports.push_back(name + ": " + error);
    }
    void ResetErrorCount() override { }

    // The loader starts downloads in a frame, so one is run here. The returned definition is the
    // object the loader works on, and its state can be followed.
    engine::Ref<ResourceDefinition> Ask(ResourceDefinition wanted)
    {
        const auto def = engine::MakeRef<ResourceDefinition>(wanted);
        def->typeHandler = Handler;
        Cdn.LoadResource(def);
        Net.Frames(1);
        return def;
    }

    // Replies to the newest request. The frames then let the loader take the answer and send its
    // next request, which becomes the newest in turn.
    void Answer(const std::string& bytes, const std::string& error = "")
    {
        Net.Transport->Newest().Error = error;
        Net.Transport->Reply(bytes);
        Net.Frames(3, 0.3);
    }

    // The members below are built from those above them, and the subscription comes last so that
    // it ends first.
    test::Network Net;
    WWWResourceLoader& Cdn = *Net.Add("Cdn + WWWResourceLoader").Get<WWWResourceLoader>();
    TextureRepository Textures{Net.Bus};
    TextureTypeHandler Handler{Textures};
    Texts Reports;
    int Failures = 0;
    engine::Subscription Failing =
        Net.Bus->Subscribe<LoadResourceFailedMessage>([this](auto&) { ++Failures; });
};

TEST_F(Loader, AbandonsADownloadAtTheTenthFailureOrAnUnusableFileAndGoesOn)
{
    engine::Settings::Stored().SetText("low_memory_active", "True");
    const auto lost = Ask({.name = "lost", .location = "lost.png", .lowMem = true});
    const auto text = Ask({.name = "text", .location = "/text.png"});
    // A text that is no truth value counts as off: good.png is later fetched without a suffix
    // although lowMem is set.
    engine::Settings::Stored().SetText("low_memory_active", "perhaps");
    const auto good = Ask({.name = "good", .location = "good.png", .lowMem = true});
    // The other two were asked for as well, but they wait until this download is over.
    EXPECT_EQ(Net.Transport->Newest().url, "https://cdn.example/game/lost.png.low_memory.low_memory");
    Net.Transport->Newest().Progress = 0.25f;
    EXPECT_EQ(Cdn.LoadingMessage(), "lost 25.00\n");

    // Error statuses and unknown hosts count alike. After nine of them the tenth attempt is under
    // way.
    for (int attempt = 0; attempt < 9; ++attempt)
        Answer("", attempt % 2 ? net::kUnknownHost : "HTTP status 500");
    // The tenth attempt ends by silence. After 25 seconds a byte arrives and restarts the count,
    // so the next 50 seconds hold only 25 quiet ones. The frames of 4 seconds then pass the limit
    // of 30.
    Net.Frames(1, 25);
    Net.Transport->Newest().Result = "a slow byte";
    Net.Frames(2, 25);
    EXPECT_EQ(Failures, 0);
    Net.Frames(3, 4);
    // A location that starts with a slash is used as it is, without the base address.
    EXPECT_EQ(Net.Transport->Newest().url, "/text.png");
    // A file that arrives but cannot be used is given up at once, since the next request is
    // already for another resource.
    Answer("no picture");
    EXPECT_EQ(Net.Transport->Newest().url, "https://cdn.example/game/good.png");
    Answer(Picture());

    EXPECT_EQ(
        Reports, (Texts{"lost: nothing has come for 30 seconds", "text: resource text is no picture: text"}));
    EXPECT_EQ(Failures, 2);
    EXPECT_EQ((std::vector{lost->state, text->state, good->state}),
        (std::vector{ResourceState::Unloaded, ResourceState::Unloaded, ResourceState::Loaded}));
    // Abandoned downloads count as finished, or the progress would never reach 100.
    EXPECT_EQ(Cdn.Progress(), 100);

    // A failed resource may be asked for again. It fails with a message each time, but it is
    // logged just once.
    Cdn.LoadResource(text);
    Net.Frames(1);
    Answer("still no picture");
    EXPECT_EQ(Failures, 3);
    EXPECT_EQ(Reports.size(), 2u) << "each is reported once";
}

TEST_F(Loader, ABundleWaitsForTheChecksumsAndMustHaveItsOwn)
{
    // The checksum listed below is for "..", so it is found by the location and not by the
    // resource name "kits".
    const auto kits = Ask({.name = "kits", .location = "..", .isAssetBundle = true});
    Ask({.name = "unchecked", .location = "unchecked", .isAssetBundle = true});
    // Bundles are held back until the list of checksums has been read.
    EXPECT_TRUE(Net.Transport->Requests.empty());
    const auto read = [&](const std::string& bundles) {
        Cdn.Load(MakeXmlGraphSerializerFactory()->CreateSerializer(
            "assetBundles", "<assetBundles>" + bundles + "</assetBundles>"));
    };
    // An entry without a version or with a negative checksum is refused.
    EXPECT_THROW(read(R"(<assetBundle name="a" crc="1"/>)"), engine::Error);
    EXPECT_THROW(read(R"(<assetBundle name="a" crc="-1" version="1"/>)"), engine::Error);
    read(fmt::format(R"(<assetBundle name=".." crc="{}" version="1"/>)", engine::Crc32(Bundle())));
    Net.Frames(1);
    // One extra space changes the checksum, so the bundle is rejected and requested a second time.
    Answer(Bundle() + " ");
    EXPECT_EQ(kits->state, ResourceState::Loading) << "it is tried again";
    Answer(Bundle());
    EXPECT_EQ(kits->state, ResourceState::LoadedUnloaded);
    // Both requests were for kits: the bundle without a checksum fails before anything is sent.
    EXPECT_EQ(Net.Transport->Requests.size(), 2u);
    EXPECT_EQ(Reports, Texts{"unchecked: a bundle from another machine needs a checksum"});
}

TEST(TextureCache, KeepsDownloadedPicturesUntilTheyExpire)
{
    test::Network net;
    TextureCache& cache = *net.Add("Cache + TextureCache").Get<TextureCache>();
    // The name becomes a folder below Textures, so one that leads out of it is refused.
    EXPECT_THROW(cache.LoadCache("../up"), engine::ArgumentError);
    cache.LoadCache("Posters");
    // The file name is a hash of the address in hex. For a single letter that is its character
    // code, 97 or 0x61.
    EXPECT_EQ(cache.GetUrlHash("a"), engine::DataFolder() / "Cache/Textures/Posters/61");
    // This text hashes to the lowest 32-bit integer, which must be written without a minus sign.
    EXPECT_EQ(cache.GetUrlHash("polygenelubricants").filename(), "80000000");

    Texts announced;
    const auto listening =
        cache.EventFileDownloaded.Subscribe([&](auto& url, auto&) { announced.push_back(url); });
    cache.DownloadToCache("https://x.example/a.jpg", "2027-03-01 12:00:00");
    net.Transport->Reply(Picture());
    cache.DownloadToCache("https://x.example/a.JPG", "");
    net.Transport->Reply(Picture());
    cache.DownloadToCache("https://x.example/lost.png", "");
    net.Transport->Fail(2);
    net.Frames(1);
    ASSERT_EQ(announced.size(), 2u);
    // The reply was a PNG, but an address ending in .jpg is stored as JPEG, which starts with FF
    // D8. The ending in capitals does not count, so the second file keeps the bytes as they came.
    EXPECT_TRUE(engine::ReadFile(cache.GetUrlHash(announced[0]))->starts_with("\xFF\xD8"));
    EXPECT_TRUE(cache.HasCached(announced[1], cache.HashData(Picture())));

    // Switching to another cache and back makes the index come from disk again.
    cache.LoadCache("Other");
    cache.LoadCache("Posters");
    cache.CleanUpCache();
    // JPEG loses some detail, hence the tolerance of 5 around the red value.
    EXPECT_NEAR(cache.TryGetCachedEntity(announced[0])->Pixels()[0].R, 200, 5);
    // Sixty days pass the date given for the first picture. The second has an empty date and does
    // not expire.
    net.Clock.Advance(60 * 86400);
    cache.CleanUpCache();
    EXPECT_FALSE(cache.HasCached(announced[0]));
    EXPECT_TRUE(cache.HasCached(announced[1]));
    cache.ClearCache();
    EXPECT_FALSE(cache.HasCached(announced[1]));
}

TEST(TextureCache, TrustsNeitherItsIndexNorTheNamesOfItsFiles)
{
    test::Program program;
    TextureCache& cache = *program.Add("Cache + TextureCache").Get<TextureCache>();
    cache.AddToCache("Aa", "first", "");
    // A second picture for the same address does not replace the first.
    cache.AddToCache("Aa", "again", "");
    EXPECT_TRUE(cache.HasCached("Aa", cache.HashData("first")));
    // The hash multiplies by 31 for each further letter: 65 x 31 + 97 and 66 x 31 + 66 are both
    // 2112. The later address takes over the file, and the earlier one must then count as not
    // cached.
    cache.AddToCache("BB", "second", ""); // It has the same file.
    EXPECT_FALSE(cache.HasCached("Aa"));

    const std::filesystem::path victim = engine::DataFolder() / "victim";
    engine::WriteFile(victim, "mine");
    // The index claims that an expired entry lies outside the cache folder. Cleaning up must not
    // delete that file.
    engine::WriteFile(cache.PathToCacheConfig(),
        fmt::format(
            R"({{"CachedFiles":[{{"Obj":{{"ExpireDate":"2000-01-01","PathToFile":"{}"}},"Key":"x"}}]}})",
            victim.string()));
    cache.LoadCache("Default");
    cache.CleanUpCache();
    EXPECT_TRUE(std::filesystem::exists(victim));
    // An index that breaks off midway is dropped without an error, and the cache starts empty.
    engine::WriteFile(cache.PathToCacheConfig(), "{\"CachedF");
    cache.LoadCache("Default");
    EXPECT_FALSE(cache.HasCached("BB"));
}

}
}
