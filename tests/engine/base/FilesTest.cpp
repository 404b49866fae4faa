#include "engine/base/Files.h"

#include "engine/base/Errors.h"
#include "engine/base/Log.h"
#include "support/TemporaryFolder.h"

#include <gtest/gtest.h>

#include <fstream>

namespace engine {
namespace {

using std::filesystem::perms;

perms ModeOf(const std::filesystem::path& file) { return std::filesystem::status(file).permissions(); }

void Put(const std::filesystem::path& file, std::string_view text) { std::ofstream(file) << text; }

}

TEST(Files, WrittenWholeOrNotAtAll)
{
    const test::TemporaryFolder folder;
    const auto file = folder / "club/save.json";
    const std::string bytes("new\0\xff", 5);
    EXPECT_TRUE(WriteFile(file, "old"));
    Put(folder / "club/save.json.new", "left half wri"); // by a game killed while it saved

    EXPECT_EQ(ReadFile(file), "old");
    EXPECT_TRUE(WriteFile(file, bytes));
    EXPECT_EQ(ReadFile(file), bytes);
    EXPECT_FALSE(std::filesystem::exists(folder / "club/save.json.new"));

    int warnings = 0; // no errors, which the player would be shown: he can go on
    const Subscription token =
        OnLog().Subscribe([&](const LogEntry& entry) { warnings += entry.Kind == LogKind::Warning; });
    EXPECT_FALSE(WriteFile(file / "below a file", "x"));
    EXPECT_FALSE(WriteFile(folder / "club", "x"));
    EXPECT_EQ(warnings, 2);
    EXPECT_EQ(ReadFile(file), bytes);
    EXPECT_EQ(ReadFile(folder / "club"), std::nullopt);
}

TEST(Files, ASecretIsMadeOnceAndForItsOwnerOnly)
{
    const test::TemporaryFolder folder;
    const auto file = folder / "install-secret";
    int warnings = 0;
    const Subscription token =
        OnLog().Subscribe([&](const LogEntry& entry) { warnings += entry.Kind == LogKind::Warning; });

    Put(folder / "install-secret.new", "readable by all"); // its mode must not be inherited
    const std::string secret = StoredSecret(file);
    EXPECT_EQ(secret.size(), 64u);
    EXPECT_EQ(ModeOf(file), perms(0600));
    EXPECT_EQ(StoredSecret(file), secret);
    EXPECT_NE(StoredSecret(folder / "another"), secret);
    EXPECT_EQ(warnings, 0);

    std::filesystem::permissions(file, perms(0644));
    EXPECT_EQ(StoredSecret(file), secret);
    EXPECT_EQ(ModeOf(file), perms(0600));
    EXPECT_EQ(warnings, 1);

    std::filesystem::resize_file(file, 10);
    EXPECT_THROW(StoredSecret(file), Error);
    EXPECT_EQ(ReadFile(file), secret.substr(0, 10));
    EXPECT_THROW(StoredSecret(file / "below a file"), Error);
    EXPECT_THROW(StoredSecret(folder.Path()), Error);
}

TEST(Files, ADataFolderThatCannotBeMadeSaysWhatStandsInTheWay)
{
    SetDataFolder("/sys/touchline"); // Not even root can make a folder there.
    try {
        ClaimDataFolder();
        ADD_FAILURE();
    } catch (const Error& error) {
        const std::string text = error.what();
        EXPECT_TRUE(text.starts_with("nothing can be kept in /sys/touchline: ")) << text;
        EXPECT_EQ(text.find("No such file"), std::string::npos) << text;
    }
}

TEST(Files, ContentStaysInItsFolder)
{
    const test::TemporaryFolder folder;
    Put(folder / "secret", "x");
    std::filesystem::create_directories(folder / "content/ui");
    Put(folder / "content/ui/b.prefab", "b");
    Put(folder / "content/ui/a..1.prefab", "a");
    Put(folder / "content/ui/a.png", "");
    setenv("TOUCHLINE_CONTENT", (folder / "content").c_str(), 1);

    EXPECT_EQ(content::Read("ui/b.prefab"), "b");
    for (const std::string& path : {std::string("../secret"), std::string("ui/../../secret"),
             (folder / "secret").string(), std::string("ui"), std::string()}) {
        EXPECT_EQ(content::Read(path), std::nullopt) << path;
        EXPECT_FALSE(content::Exists(path)) << path;
    }
    EXPECT_EQ(content::List("ui", ".prefab"), (std::vector<std::string>{"ui/a..1.prefab", "ui/b.prefab"}));
    EXPECT_EQ(content::List("").size(), 3u);
    EXPECT_TRUE(content::List("..").empty());
    EXPECT_TRUE(content::List("missing").empty());
    EXPECT_FALSE(content::Exists(std::string(5000, 'x')));
    unsetenv("TOUCHLINE_CONTENT");
}

}
