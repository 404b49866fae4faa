#include "engine/base/Bytes.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

std::string FromHex(std::string_view hex)
{
    std::string bytes;
    for (size_t i = 0; i < hex.size(); i += 2)
        bytes += static_cast<char>(std::stoi(std::string(hex.substr(i, 2)), nullptr, 16));
    return bytes;
}

// "goal " 40 times, as other programs packed it.
const std::string kXz =
    FromHex("fd377a585a000004e6d6b4460200210116000000742fe5a3e000c7000b5d00339bc847bfa8bd38998000000002423821"
            "b63a71bf000127c8010000002c2525b8b1c467fb020000000004595a");
const std::string kLzma = FromHex("5d00008000ffffffffffffffff00339bc847bfa8bd394eecb7ffffaab40000");

std::string Goals()
{
    std::string text;
    for (int i = 0; i < 40; ++i)
        text += "goal ";
    return text;
}

}

TEST(Bytes, DigestsOfKnownTexts)
{
    EXPECT_EQ(Md5(""), "d41d8cd98f00b204e9800998ecf8427e");
    EXPECT_EQ(Md5("abc"), "900150983cd24fb0d6963f7d28e17f72");
    EXPECT_EQ(Sha1("abc"), "a9993e364706816aba3e25717850c26c9cd0d89d");
    EXPECT_EQ(Sha256("abc"), "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
    EXPECT_EQ(Sha512("abc"),
        "ddaf35a193617abacc417349ae20413112e6fa4e89a97ea20a9eeee64b55d39a"
        "2192992a274fc1a836ba3c23a3feebbd454d4423643ce80e2a9ac94fa54ca49f");
}

TEST(Bytes, Base64)
{
    const struct {
        std::string bytes;
        const char* text;
    } cases[] = {
        {"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {std::string("\0\xff\xfe", 3), "AP/+"}};
    for (const auto& c : cases) {
        EXPECT_EQ(ToBase64(c.bytes), c.text);
        EXPECT_EQ(FromBase64(c.text), c.bytes);
    }
    for (const char* damaged : {"Zg", "Zg=", "Z===", "====", "Zg==Zg==", "Zm9v\n", " m9v", "Zm-v", "Z=9v"})
        EXPECT_EQ(FromBase64(damaged), std::nullopt) << damaged;
}

TEST(Bytes, GzipThereAndBack)
{
    const std::string noise = RandomBytes(200'000); // longer than one step of unpacking, and does not shrink
    EXPECT_EQ(Gunzip(Gzip("")), "");
    EXPECT_EQ(Gunzip(Gzip(noise)), noise);
    EXPECT_EQ(Gunzip(Gzip("one ") + Gzip("two")), "one two");
    EXPECT_EQ(Gunzip(Gzip(noise), noise.size()), noise);
    EXPECT_EQ(Gunzip(Gzip(noise), noise.size() - 1), std::nullopt);
}

TEST(Bytes, LzmaOfBothKinds)
{
    for (const std::string& packed : {kXz, kLzma}) {
        EXPECT_EQ(UnpackLzma(packed), Goals());
        EXPECT_EQ(UnpackLzma(packed, 199), std::nullopt);
    }
}

TEST(Bytes, DamagedInputUnpacksToNothing)
{
    const std::string gzip = Gzip(Goals());
    for (size_t size = 0; size < gzip.size(); ++size)
        EXPECT_EQ(Gunzip(gzip.substr(0, size)), std::nullopt) << size;
    for (size_t size = 0; size < kXz.size(); ++size)
        EXPECT_EQ(UnpackLzma(kXz.substr(0, size)), std::nullopt) << size;
    for (size_t size = 0; size < kLzma.size(); ++size)
        EXPECT_EQ(UnpackLzma(kLzma.substr(0, size)), std::nullopt) << size;

    std::string flipped = gzip;
    flipped[gzip.size() - 6] ^= 1; // in the checksum
    EXPECT_EQ(Gunzip(flipped), std::nullopt);
    EXPECT_EQ(Gunzip(gzip + "rubbish"), std::nullopt);
    flipped = kXz;
    flipped[kXz.size() / 2] ^= 1;
    EXPECT_EQ(UnpackLzma(flipped), std::nullopt);
}

}
