/*
 * Runs the program beside the test's own executable once for each scene, headless, and fails on
 * lines that begin like an error or on an exit status other than 0.
 */
#include "support/TemporaryFolder.h"

#include <array>
#include <cstdio>

namespace start {
namespace {

// Starts the program as README.md tells a developer to.
class ScenesOfTheReadme : public testing::TestWithParam<const char*> { };

TEST_P(ScenesOfTheReadme, RunWithoutAnError)
{
    const test::TemporaryFolder data;
    const auto program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "touchline";
    const std::string command = program.string() + " --headless --frames 3000 --data " + data.Path().string()
        + " --scene scenes/" + GetParam() + " 2>&1";
    FILE* const output = popen(command.c_str(), "r");
    for (std::array<char, 4096> part{}; fgets(part.data(), part.size(), output);) {
        const std::string_view line = part.data();
        for (const char* const kind : {"Error: ", "Exception: ", "Assert: "})
            EXPECT_FALSE(line.starts_with(kind)) << line;
    }
    EXPECT_EQ(pclose(output), 0);
}

// The command takes the whole value, so `--dev` becomes an option of its own. Test names allow no
// spaces, so the name stops at the first one: grounds.
INSTANTIATE_TEST_SUITE_P(, ScenesOfTheReadme,
    testing::Values("kit", "controls", "lists", "effects", "gallery", "portraits", "grounds --dev"),
    [](const auto& scene) { return std::string(scene.param).substr(0, std::string(scene.param).find(' ')); });

}
}
