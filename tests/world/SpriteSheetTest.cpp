/*
 * Runs the Python art script and loads its output, so that writer and reader are held to the same
 * format. Damaged blocks must throw and leave the sheet loaded before them untouched.
 */
#include "world/SpriteSheet.h"

#include <gtest/gtest.h>

#include <cstdio>

namespace world {
namespace {

// Returns what the art script writes for a sheet of three sprites.
std::string WrittenByTheScript()
{
    // The path is relative, so the test must run from the directory that contains tools/art.
    FILE* const output = popen(R"(python3 -B -c 'import sys
sys.path.append("tools/art")
from sprite_sheet import Sprite, metadata
sprites = [Sprite("a", 4, 88, 16, 32, (1, 2, 3, 4)), Sprite("", 0, 0, 1, 1), Sprite("Caf\u00e9", 200, 5, 56, 9)]
sys.stdout.buffer.write(metadata(256, 128, sprites))')",
        "r");
    std::string bytes(1000, '\0');
    bytes.resize(fread(bytes.data(), 1, bytes.size(), output));
    EXPECT_EQ(pclose(output), 0);
    return bytes;
}

}

TEST(SpriteSheet, LoadsWhatTheArtScriptWritesWhollyOrNotAtAll)
{
    const std::string bytes = WrittenByTheScript();
    // The header takes 12 bytes and each sprite 32. The names take 1, 0 and 5 bytes, as é needs
    // two, plus one more for each: 9.
    ASSERT_EQ(bytes.size(), 12u + 3 * 32 + 9);
    // For the first sprite that is 128 - 88 - 32 = 8.
    EXPECT_EQ(bytes[16], 8); // The file measures from the other edge.
    SpriteSheet sheet;
    sheet.Load(bytes);

    std::vector<std::string> damaged;
    // The changed first byte would show in the width if a damaged block were taken over in part.
    const std::string wider = "\x07" + bytes.substr(1);
    for (size_t length = 0; length < bytes.size(); ++length)
        damaged.push_back(wider.substr(0, length));
    // Offset 8 holds the number of entries; these counts promise far more than the block contains.
    for (const char* count : {"\xFF\xFF\xFF\xFF", "\xFF\xFF\xFF\x7F"})
        damaged.push_back(std::string(bytes).replace(8, 4, count));
    for (const std::string& block : damaged)
        EXPECT_THROW(sheet.Load(block), SpriteSheet::TXAParseExeption) << block.size();

    EXPECT_EQ(sheet.Width(), 256);
    EXPECT_EQ(sheet.Height(), 128);
    EXPECT_EQ(sheet.Entries(),
        (std::vector<SpriteSheet::Entry>{
            {"a", 4, 88, 16, 32, 1, 3, 2, 4}, {"", 0, 0, 1, 1}, {"Café", 200, 5, 56, 9}}));
    EXPECT_EQ(sheet.GetEntry("Café").sourceLeft, 200);
    EXPECT_THROW(sheet.GetEntry("b"), SpriteSheet::EntryNotFoundException);

    // A count of zero is valid and replaces the earlier entries.
    sheet.Load(bytes.substr(0, 8) + std::string(4, '\0'));
    EXPECT_TRUE(sheet.Entries().empty());
}

}
