#include "server/GameData.h"

#include "engine/base/Errors.h"
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "support/TemporaryFolder.h"

#include <gtest/gtest.h>

#include <cmath>
#include <functional>
#include <regex>
#include <set>

namespace server {
namespace {

namespace fs = std::filesystem;

const fs::path kData = engine::content::Folder().parent_path() / "data";

// The shipped data with one file changed.
struct ChangedData {
    ChangedData(const fs::path& file, std::string_view content)
    {
        fs::copy(kData, Folder.Path(), fs::copy_options::recursive);
        engine::WriteFile(Folder / file, content);
    }
    test::TemporaryFolder Folder;
};

TEST(GameData, FaultsAreNamedWithTheirFile)
{
    const struct {
        const char *file, *content, *complaint;
    } cases[] = {
        {"templates/user.getLevels.json", "[{", "no JSON"},
        {"templates/user.getLevels.json", R"([{"_id":"a"},{"_id":"a"}])", "two have the _id \"a\""},
        {"templates/user.getTips.json", R"({"Tips":[{"_id":1},{"id":2}]})", "has no _id"},
        {"templates/util.getGameConstantsTable.json", R"({"max_int_value":1})", "Constant 'random_util"},
        {"texts/de.json", "[]", ""},
        {"new_club.json", "", "is missing"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.content);
        const ChangedData data(c.file, c.content);
        try {
            const GameData read(data.Folder.Path());
            ADD_FAILURE() << "accepted";
        } catch (const engine::Error& error) {
            const std::string file = fs::path(c.file).stem();
            EXPECT_NE(std::string(error.what()).find(file), std::string::npos) << error.what();
            EXPECT_NE(std::string(error.what()).find(c.complaint), std::string::npos) << error.what();
        }
    }
}

TEST(GameData, ChangedDataMoveTheStamp)
{
    const int stamp = GameData(kData).Stamp();
    EXPECT_EQ(GameData(ChangedData("unused.txt", "").Folder.Path()).Stamp(), stamp);
    const ChangedData changed("texts/de.json", R"({"alert_button_ok":"Jo"})");
    EXPECT_GE(std::abs(GameData(changed.Folder.Path()).Stamp() - stamp), 120);
}

TEST(GameData, EveryLanguageHasEveryText)
{
    const GameData data(kData);
    const Texts& english = data.TextsIn("en");
    const Texts& german = data.TextsIn("de");
    ASSERT_EQ(english.All.size(), german.All.size());
    for (size_t i = 0; i < english.All.size(); ++i) {
        const auto& [key, text] = english.All[i];
        EXPECT_EQ(key, german.All[i].first);
        EXPECT_FALSE(text.empty() || german.All[i].second.empty()) << key;
        if (key.ends_with("_list")) {
            EXPECT_EQ(engine::Split(text, ',').size(), engine::Split(german.All[i].second, ',').size())
                << "both sides draw from " << key;
        }
    }
}

// Shows each text in the value with the key that it stands under.
using Visit = std::function<void(std::string_view key, std::string_view text)>;
void ForEachText(const engine::JsonValue& value, std::string_view key, const Visit& visit)
{
    if (value.GetKind() == engine::JsonValue::Kind::Text)
        visit(key, value.AsText());
    if (value.GetKind() == engine::JsonValue::Kind::List)
        value.ForEachItem([&](engine::JsonValue item) { ForEachText(item, key, visit); });
    if (value.GetKind() == engine::JsonValue::Kind::Object)
        value.ForEachMember(
            [&](std::string_view name, engine::JsonValue member) { ForEachText(member, name, visit); });
}

TEST(GameData, WhatItsRecordsNameExists)
{
    const std::set<std::string, std::less<>> references{"product_id", "item_id", "in_booster", "result",
        "booster_id", "template_id", "task_template_id", "dialogue_id", "offer_id", "equipment_id",
        "emblem_id", "league", "unlocked_avatar_parts", "unlocked_colours", "unlocked_emblem_parts"};
    std::set<std::string, std::less<>> ids;
    std::set<std::string, std::less<>> named;
    for (const fs::directory_entry& file : fs::recursive_directory_iterator(kData)) {
        if (file.path().extension() != ".json" || file.path().parent_path().filename() == "texts")
            continue;
        const engine::JsonDocument document(engine::ReadFile(file.path()).value_or(""));
        ForEachText(document.Root(), "", [&](std::string_view key, std::string_view text) {
            if (key == "_id")
                ids.emplace(text);
            else if (references.contains(key))
                named.emplace(text);
        });
    }
    EXPECT_GT(named.size(), 100U);
    for (const std::string& name : named)
        EXPECT_TRUE(ids.contains(name)) << name;
}

// Their keys are made of a beginning, the record's id and an ending.
TEST(GameData, RecordsHaveTheirTexts)
{
    const struct {
        const char *set, *list, *beginning;
        std::vector<const char*> endings;
    } cases[] = {
        {"products.getProducts", "Templates", "product_", {"_name", "_info_text"}},
        {"booster.getBoosterTemplates", "", "booster_", {"_name", "_description", "_description_content"}},
        {"employee.getEmployeeTemplates", "", "employee_", {"_name", "_bonus_text"}},
        {"game.getGameTemplates", "", "", {"_name", "_rules"}},
        {"tasks.getTaskData", "Templates", "task_", {"_name", "_description", "_redeem_text"}},
        {"tasks.getTaskData", "Daily", "daily_task_", {"_name", "_description", "_redeem_text"}},
        {"achievements.getAchievements", "Achievements", "achievement_", {"_title"}},
        {"payment.getSpecialOffers", "", "offer_", {"_title", "_description"}},
        {"user.getTips", "", "tips_", {"_name"}},
        {"user.getTips", "", "", {"_1_description"}},
        {"dialogues.getDialogues", "Dialogues", "", {"_1_text", "_1_1_text"}},
    };
    const GameData data(kData);
    for (const auto& c : cases) {
        const engine::JsonDocument document(*data.FindTemplates(c.set));
        const engine::JsonValue list = *c.list ? document.Root()[c.list] : document.Root();
        EXPECT_GT(list.Count(), 0U) << c.set;
        list.ForEachItem([&](engine::JsonValue record) {
            for (const char* ending : c.endings) {
                const std::string key = c.beginning + std::string(record["_id"].AsText()) + ending;
                EXPECT_NE(data.TextsIn("en").Get(key), key);
            }
        });
    }
}

// What the game asks for by a name in its code must be there.
TEST(GameData, TheRulesOfAMatchNameItsTurnsSecondsAndGoals)
{
    const engine::JsonDocument games(
        engine::ReadFile(kData / "templates/game.getGameTemplates.json").value());
    for (const char* const file : {"texts/en.json", "texts/de.json"}) {
        const engine::JsonDocument texts(engine::ReadFile(kData / file).value());
        games.Root().ForEachItem([&](engine::JsonValue game) {
            const std::string key = std::string(game["_id"].AsText()) + "_rules";
            const std::string rules(texts.Root()[key].AsText());
            std::string numbers;
            for (const char* const field : {"game_time", "turn_time", "required_goals"})
                numbers += std::to_string(game[field].AsInteger()) + " ";
            EXPECT_EQ(std::regex_replace(rules, std::regex("[^0-9]+"), " "), numbers) << file << " " << key;
        });
    }
}

TEST(GameData, TextsAndConstantsThatTheGameNamesExist)
{
    const GameData data(kData);
    const std::regex text(R"re(Loca::Get\(\s*"([^"]+)"\s*[,)])re");
    const std::regex constant(R"re(Const::Get\(\s*"([^"]+)"\))re");
    int found = 0;
    for (const fs::directory_entry& file : fs::recursive_directory_iterator(kData.parent_path() / "game")) {
        if (file.path().extension() != ".cpp")
            continue;
        const std::string code = engine::ReadFile(file.path()).value_or("");
        for (std::sregex_iterator i(code.begin(), code.end(), text), end; i != end; ++i, ++found)
            EXPECT_NE(data.TextsIn("en").Get((*i)[1].str()), (*i)[1].str()) << file.path();
        for (std::sregex_iterator i(code.begin(), code.end(), constant), end; i != end; ++i, ++found)
            EXPECT_NO_THROW(data.Constant((*i)[1].str())) << file.path();
    }
    EXPECT_GT(found, 10);
}

TEST(GameData, TextsThatPrefabsNameExist)
{
    const GameData data(kData);
    const std::regex text(R"re(Label Text=([a-z]+_[a-z_0-9]+))re");
    int found = 0;
    for (const fs::directory_entry& file :
        fs::recursive_directory_iterator(kData.parent_path() / "content")) {
        if (file.path().extension() != ".prefab")
            continue;
        const std::string prefab = engine::ReadFile(file.path()).value_or("");
        for (std::sregex_iterator i(prefab.begin(), prefab.end(), text), end; i != end; ++i, ++found) {
            for (const char* language : {"de", "en"})
                EXPECT_NE(data.TextsIn(language).Get((*i)[1].str()), (*i)[1].str()) << file.path();
        }
    }
    EXPECT_GT(found, 5);
}

}
}
