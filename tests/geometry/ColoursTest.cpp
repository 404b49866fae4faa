#include "geometry/Colours.h"

#include <gtest/gtest.h>

#include <cmath>

namespace geometry::Colours {

TEST(Colours, EveryByteComesBackAsItWent)
{
    for (uint32_t byte = 0; byte < 256; ++byte) {
        const uint32_t packed = byte << 24 | (255 - byte) << 16 | (byte * 7 & 255) << 8 | (byte ^ 0x5A);
        Colour colour = FromRGBA(packed);
        EXPECT_EQ(RGBA(colour), packed);
        colour.A = 1;
        EXPECT_EQ(FromHexString(ToHexString(colour)), colour);
    }
    EXPECT_EQ(RGBA(Orange), 0xFFFFB219);
    EXPECT_EQ(RGBA({1.2f, -0.3f, 0.5f, NAN}), 0x00FF007Fu);
    EXPECT_EQ(ToHexString({0, 0.04f, 0.5f, 0.2f}), "#000A7F");
}

TEST(Colours, ReadsOnlySevenCharacters)
{
    for (const char* text : {"#FF0800", "xff0800", "#Ff 80 "})
        EXPECT_EQ(FromHexString(text), (Colour{1, 8.0f / 255, 0, 1})) << text;
    for (const char* text : {"", "FF8000", "#FF8000FF"})
        EXPECT_EQ(FromHexString(text), Transparent) << text;
    for (const char* text : {"#FF80GG", "#  8000", "#-18000", "#0x8000"})
        EXPECT_THROW(FromHexString(text), engine::ArgumentError) << text;
}

TEST(Colours, KnowsTheHuesOfAllSectors)
{
    const struct {
        Colour colour;
        float degrees, saturation, brightness;
    } cases[] = {{Red, 0, 1, 1}, {{1, 0.25f, 0}, 15, 1, 1}, {Yellow, 60, 1, 1},
        {{0.5f, 0.8f, 0.4f}, 105, 0.5f, 0.8f}, {Green, 120, 1, 1}, {{0, 0.4f, 0.1f}, 135, 1, 0.4f},
        {Cyan, 180, 1, 1}, {{0.6f, 0.9f, 1}, 195, 0.4f, 1}, {Blue, 240, 1, 1}, {{0.25f, 0, 1}, 255, 1, 1},
        {Magenta, 300, 1, 1}, {{1, 0, 0.25f}, 345, 1, 1}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.degrees);
        EXPECT_NEAR(Hue(c.colour) * 360, c.degrees, 1e-3);
        EXPECT_NEAR(Saturation(c.colour), c.saturation, 1e-6);
        EXPECT_EQ(Brighness(c.colour), c.brightness);
        const Colour off = FromHSV(c.degrees / 360, c.saturation, c.brightness, 1) - c.colour;
        EXPECT_LT(std::abs(off.R) + std::abs(off.G) + std::abs(off.B), 1e-5);
    }
    EXPECT_EQ(FromHSV(2, 7, 1, 3), (Colour{1, 0, 0, 3}));
    EXPECT_TRUE(std::isnan(Hue(Grey)));
    EXPECT_EQ(Saturation(Black), 0);
    EXPECT_NEAR(HueFromVector(Vector2D::Up), 0, 1e-6);
    EXPECT_NEAR(HueFromVector(Vector2D::Right), 0.25, 1e-6);
    EXPECT_NEAR(HueFromVector(Vector2D::Left), 0.75, 1e-6);
}

TEST(Colours, TheSettersResetTheOpacity)
{
    Colour hue = Red * FromAlpha(0.3f), saturation = hue, brightness = hue;
    SetHue(hue, 0.5f);
    SetSaturation(saturation, 0.5f);
    SetBrighness(brightness, 0.5f);
    EXPECT_EQ(hue, Cyan);
    EXPECT_EQ(saturation, (Colour{1, 0.5f, 0.5f, 1}));
    EXPECT_EQ(ToString(brightness), "(r=0.5, g=0, b=0, a=1)");
    EXPECT_EQ((Red + Blue * 3) / Grey / 2, (Colour{1, 0, 3, 2}));
}

}
