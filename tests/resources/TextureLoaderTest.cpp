#include "resources/TextureLoader.h"

#include "resources/DBCache.h"
#include "support/Network.h"

#include <gtest/gtest.h>

namespace resources {
namespace {

TEST(TextureLoader, DownloadsAPictureOnceAndDeliversNothingForAFailure)
{
    test::Network network;
    engine::Object& object = network.Add("Pictures + DBCache + Image + TextureLoader TestImage=.");
    DBCache& cache = *object.Get<DBCache>();
    network.Services.RegisterInstance(cache);
    cache.CacheHandler().WriteCacheNow();
    std::vector<int> widths;
    const auto get = [&](const std::string& url) {
        TextureLoader::Instance->GetTexture(
            url, [&](auto& texture) { widths.push_back(texture ? texture->Width() : 0); });
    };

    get("https://club.example/a.png");
    get("https://club.example/b.png");
    get("https://club.example/c.png");
    network.Transport->Reply(0, engine::Texture(3, 2).ToPng());
    network.Transport->Reply(1, "no picture");
    network.Transport->Fail(2);
    network.Frames(3);
    EXPECT_EQ(widths, (std::vector{3, 0, 0}));
    EXPECT_EQ(object.Get<engine::Image>()->Sprite()->Width, 3);

    get("https://club.example/a.png");
    EXPECT_EQ(widths.back(), 3);
    EXPECT_EQ(network.Transport->Requests.size(), 3U);
}

}
}
