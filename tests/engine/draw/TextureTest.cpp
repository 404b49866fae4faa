#include "engine/draw/Texture.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace engine {
namespace {

constexpr Pixel kRed{255, 0, 0, 255}, kClear{};

int CountRed(const Texture& texture) { return static_cast<int>(std::ranges::count(texture.Pixels(), kRed)); }

TEST(Sprite, AnIconIsAPictureOfItsOwnWithTwoPixelsForEachUnit)
{
    EXPECT_TRUE(Sprite::Exists("icon_ball"));
    EXPECT_FALSE(Sprite::Exists("icon_pony") || Sprite::Load("icon_pony"));
    const Ref<Sprite> ball = Sprite::Load("icon_ball");
    EXPECT_EQ(ball->Texture->Pixels().size(), 128u * 128);
    EXPECT_EQ(static_cast<float>(ball->Width) * ball->Scale, 64);
    EXPECT_EQ(ball->Texture->Pixels()[64 * 128 + 64].A, 255);
    EXPECT_GT(Sprite::Load("card")->Left, 0);
}

TEST(Texture, PastesOnlyWhatBothHave)
{
    const struct {
        const char* name;
        int fromX, fromY, width, height, x, y, pixels;
    } cases[] = {
        {"inside", 0, 0, 2, 2, 1, 1, 4},
        {"over the right and lower edge", 0, 0, 4, 4, 6, 7, 2},
        {"over the left edge", 0, 0, 4, 4, -3, 0, 4},
        {"more than there is", 2, 0, 100, 100, 0, 0, 8},
        {"from before its start", -2, 0, 4, 1, 0, 0, 2},
        {"past everything", 0, 0, 4, 4, 8, 0, 0},
    };
    const Texture from(4, 4, kRed);
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Texture to(8, 8);
        to.Paste(from, c.fromX, c.fromY, c.width, c.height, c.x, c.y);
        EXPECT_EQ(CountRed(to), c.pixels);
    }
}

TEST(Texture, ComesBackFromPng)
{
    Texture texture(3, 2, {10, 20, 30, 40});
    texture.Edit()[4] = kRed;
    const Ref<Texture> read = Texture::FromPng(texture.ToPng());
    ASSERT_TRUE(read);
    EXPECT_EQ(read->Width(), 3);
    EXPECT_TRUE(std::ranges::equal(read->Pixels(), texture.Pixels()));

    const std::string png = texture.ToPng();
    EXPECT_FALSE(Texture::FromPng(""));
    EXPECT_FALSE(Texture::FromPng("no picture"));
    for (size_t size = 0; size < png.size(); size += 5)
        Texture::FromPng(png.substr(0, size)); // must not read past the end
}

}
}
