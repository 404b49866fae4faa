/*
 * Checks that settings keep their value and kind from one Settings object to the next on the same
 * file. A second object on the path shows what has reached the disk, as opposed to what the first
 * one holds in memory. Unreadable files have to be moved aside with one warning, leaving the
 * settings usable.
 */
#include "engine/base/Settings.h"

#include "engine/base/Errors.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "support/TemporaryFolder.h"

#include <gtest/gtest.h>

#include <cmath>
#include <fstream>

namespace engine {

TEST(Settings, AreThereWithTheirKindAfterARestart)
{
    const test::TemporaryFolder folder;
    const auto file = folder / "settings.json";
    {
        Settings settings(file);
        settings.SetInt("launches", INT32_MIN);
        // A whole number must still be a float after the restart: GetInt below finds no int under
        // this name and returns its default, 7.
        settings.SetFloat("volume", 1);
        settings.SetFloat("tiny", 1e-10f);
        // The last byte is not valid UTF-8 and comes back as U+FFFD; the rest of the text
        // survives.
        settings.SetText("name", "\"Zo\u00eb\"\n\xff");
        settings.SetText("number", "5");
        settings.SetInt("gone", 1);
        settings.Delete("gone");
        EXPECT_THROW(settings.SetFloat("volume", NAN), ArgumentError);
    }
    Settings settings(file);
    EXPECT_EQ(settings.GetInt("launches"), INT32_MIN);
    EXPECT_EQ(settings.GetFloat("volume"), 1);
    EXPECT_EQ(settings.GetInt("volume", 7), 7);
    EXPECT_EQ(settings.GetFloat("tiny"), 1e-10f);
    EXPECT_EQ(settings.GetText("name"), "\"Zo\u00eb\"\n\uFFFD");
    EXPECT_EQ(settings.GetText("number"), "5");
    EXPECT_FALSE(settings.Has("gone"));

    settings.DeleteAll();
    EXPECT_FALSE(Settings(file).Has("launches"));
}

TEST(Settings, ADraggedSliderIsSavedAtItsEnd)
{
    const test::TemporaryFolder folder;
    const auto file = folder / "settings.json";
    Settings settings(file);
    settings.SetFloat("volume", 0.5f, Settings::Saving::Later);
    EXPECT_EQ(settings.GetFloat("volume"), 0.5f);
    // Until Save the value lives in the first object alone, so a fresh one does not find it.
    EXPECT_FALSE(Settings(file).Has("volume"));
    settings.Save();
    EXPECT_EQ(Settings(file).GetFloat("volume"), 0.5f);
}

TEST(Settings, ADamagedFileIsSetAside)
{
    int warnings = 0;
    const Subscription token =
        OnLog().Subscribe([&](const LogEntry& entry) { warnings += entry.Kind == LogKind::Warning; });
    // Empty, cut short, no object at the top, text after the end, and no UTF-8.
    for (const std::string damaged : {"", "{\"volume\": 0.", "[1]", "{\"a\": 1} x", "\xff\xfe"}) {
        SCOPED_TRACE(damaged);
        const test::TemporaryFolder folder;
        std::ofstream(folder / "settings.json") << damaged;
        warnings = 0;

        Settings settings(folder / "settings.json");
        EXPECT_EQ(warnings, 1);
        EXPECT_EQ(ReadFile(folder / "settings.damaged"), damaged);
        settings.SetInt("launches", 1);
        EXPECT_EQ(Settings(folder / "settings.json").GetInt("launches"), 1);
        // Still one: the file written by SetInt is read without a further warning.
        EXPECT_EQ(warnings, 1);
    }
}

}
