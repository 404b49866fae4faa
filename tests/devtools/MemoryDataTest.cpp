/*
 * Checks how memory figures are written, how two samples are compared and what a dump contains.
 * The first test calls the formatting functions directly, the second works through the developer
 * pages, and the third writes a file and reads it back. The order in the second matters: a sample
 * is taken, objects and sounds change, and only a further sample can name the difference.
 */
#include "devtools/pages/MemoryData.h"

#include "engine/base/Files.h"
#include "engine/base/KeptAssets.h"
#include "engine/draw/Camera.h"
#include "engine/sound/SoundClip.h"
#include "support/Developer.h"

#include <gtest/gtest.h>

namespace devtools {
namespace {

using test::Developer;

TEST(MemoryData, WritesSizesAndShares)
{
    // The values lie on both sides of each change of unit: 1048575 / 1024 is 1023.99902, which
    // still reads as kb. A negative size keeps its sign.
    for (const auto& [bytes, text] : {std::pair{1023, "1023 b"}, {1024, "1.000 kb"}, {1048575, "1023.999 kb"},
             {1048576, "1.000 mb"}, {-5, "-5 b"}})
        EXPECT_EQ(MemoryData::GetMemString(bytes), text);
    EXPECT_EQ(MemoryData::GetPercentString(1, 8), "12.50%");
    // A share of nothing is written as zero instead of dividing by zero.
    EXPECT_EQ(MemoryData::GetPercentString(0, 0), "0.00%");
}

TEST(MemoryData, ASampleNamesWhatHasChangedAndUnusedSoundsCanBeUnloaded)
{
    test::Program program;
    test::Hand hand(program);
    Developer developer(program, hand);
    program.Add("Tools + DebugView");
    const auto held = engine::SoundClip::Load("click_fail");
    // The returned reference is dropped at once, so this clip is unused, while the one above is
    // held until the test ends.
    engine::SoundClip::Load("level_up");
    developer.OpenPage("MemoryData");
    developer.Press("Sample");
    EXPECT_TRUE(Developer::Says("0002\tAudio\n"));

    program.Add("One\n    Two\n    AudioManager");
    developer.OpenPage("Performance");
    developer.Press("Unload unused Assets");
    developer.OpenPage("MemoryData");
    developer.Press("Sample");
    // Audio falls from two to one. AudioManager was not in the first sample, so its line has no
    // third column.
    EXPECT_TRUE(Developer::Says("0001\tAudio\t-1\n0001\tAudioManager\n"));
    EXPECT_TRUE(Developer::Says("\tSceneObject\t2\n"));
    EXPECT_EQ(engine::SoundClip::Load("click_fail"), held);
}

TEST(MemoryData, ADumpListsTheLargestFirstAndStaysInItsFolder)
{
    test::Program program;
    for (const char* const camera : {"a + Camera TargetWidth=16 TargetHeight=16",
             "b + Camera TargetWidth=16 TargetHeight=16", "Large + Camera TargetWidth=512 TargetHeight=512"})
        program.Add(camera).Get<engine::Camera>()->Target();
    const std::string scene = "scenes_../../away";
    MemoryData page;
    page.DumpData(scene);

    const std::filesystem::path file = MemoryData::GetFilename(scene);
    EXPECT_EQ(file.parent_path(), engine::DataFolder() / "memdump");
    // The part up to the first underscore is dropped and the slashes become underscores, so a
    // scene name cannot lead out of the folder. The report itself keeps the name unchanged.
    EXPECT_TRUE(file.string().ends_with(" .._.._away.log"));
    const std::string report = engine::ReadFile(file).value();
    EXPECT_TRUE(report.starts_with(scene + "\n--\n\n" + page.GetTotalMemString()));
    // The large target has 512 * 512 pixels of four bytes, exactly 1.000 mb. The small ones add 1
    // kb each, so its share is 1048576 / 1050624, about 99.8%.
    const size_t group = report.find("#### RenderTexture ####\n1.000 mb\t99.");
    ASSERT_NE(group, std::string::npos);
    EXPECT_LT(report.find("Texture\tb\n", group), report.find("Texture\ta\n", group));
}

}
}
