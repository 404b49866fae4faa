#include "engine/desktop/DesktopEntry.h"
#include "engine/base/Files.h"
#include "support/TemporaryFolder.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

TEST(DesktopEntry, IsFoundByItsIdAndItsCommandIsReadWithoutAShell)
{
    const test::TemporaryFolder home, system;
    setenv("XDG_DATA_HOME", home.Path().c_str(), 1);
    setenv("XDG_DATA_DIRS", ("/nowhere:" + system.Path().string()).c_str(), 1);
    WriteFile(system / "applications/maker/game.desktop", R"([Desktop Entry]
Exec = "/opt/my game"  "say \\"hi\\" \\$HOME" %U 100%% "" a;b
[Desktop Action New]
Exec=other)");
    WriteFile(system / "applications/removed.desktop", "[Desktop Entry]\nExec=true");
    WriteFile(home / "applications/removed.desktop", "[Desktop Entry]\nHidden=true");
    WriteFile(home / "outside.desktop", "[Desktop Entry]\nExec=true");

    const std::optional<DesktopEntry> game = DesktopEntry::Find("maker-game");
    ASSERT_TRUE(game);
    EXPECT_EQ(
        game->Command, (std::vector<std::string>{"/opt/my game", "say \"hi\" $HOME", "100%", "", "a;b"}));
    EXPECT_FALSE(game->Launch());
    EXPECT_FALSE(DesktopEntry().Launch());
    for (const char* id : {"removed", "../outside", "maker/game", ""})
        EXPECT_FALSE(DesktopEntry::Find(id)) << id;
}

}
}
