/*
 * Follows the references in the game's data and checks that texts, pictures, sounds and clips
 * exist for them. The fixture loads both languages and a new club afresh for each test. Dialogues
 * and tips come from the club's templates, whereas triggers and cutscene scripts are searched as
 * raw text. Expectations carry the offending key or name, so one run can report many gaps.
 */
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "engine/draw/Texture.h"
#include "engine/movement/Clip.h"
#include "engine/scene/Prefab.h"
#include "model/guidance/GuidanceChanges.h"
#include "support/Clubs.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <map>
#include <regex>

namespace guidance {
namespace {

// Whatever the data names for the advisor has to be there.
struct AdvisorsContent : testing::Test {
    void ExpectText(const std::string& key) const
    {
        // Both languages need the key, and the message does not say which of them lacks it.
        EXPECT_TRUE(english.contains(key) && german.contains(key)) << key;
    }

    void ExpectWords(const DialogueLine& line) const
    {
        const std::string speaker = engine::NameOf(line.Text->Speaker);
        ExpectText(line.TextKey());
        // Pictures are named in lower case, while sounds keep the speaker's own spelling.
        EXPECT_TRUE(engine::Sprite::Exists("char_" + engine::ToLower(speaker))) << speaker;
        EXPECT_TRUE(engine::content::Exists("sounds/" + speaker + "_hi.ogg")) << speaker;
        // Follows all branches of the conversation. A dialogue that led back to one of its own
        // lines would recurse without end.
        for (const DialogueLine& next : line.Following())
            ExpectWords(next);
    }

    // Returns what follows each `before` in the text, up to the end of that name.
    static std::vector<std::string> Named(const std::string& text, const std::string& before)
    {
        // A name is a run of letters, digits, underscores, slashes and hash signs, so a quote, a
        // dot or a space ends it. The text before it becomes part of the pattern unescaped, so
        // characters such as dots or brackets in it would act as regex syntax.
        const std::regex pattern(before + R"(([\w/#]+))");
        std::vector<std::string> names;
        for (std::sregex_iterator found(text.begin(), text.end(), pattern), end; found != end; ++found)
            names.push_back((*found)[1]);
        return names;
    }

    static std::string Data(const std::string& file)
    {
        // The data folder lies beside the content folder, not in it.
        return engine::ReadFile(engine::content::Folder().parent_path() / "data" / file).value();
    }

    using Texts = std::map<std::string, std::string>;
    // The text members call Data() and FromJson() while the fixture is built, before the body of a
    // test runs.
    const Texts english = engine::FromJson<Texts>(Data("texts/en.json"));
    const Texts german = engine::FromJson<Texts>(Data("texts/de.json"));
    const model::Club club = test::NewClub();
};

TEST_F(AdvisorsContent, EachLineHasWordsAndASpeakerWithPictureAndVoice)
{
    for (const auto& dialogue : club.Templates->Dialogues->Dialogues)
        ExpectWords(DialogueLine::FirstOf(dialogue));
}

TEST_F(AdvisorsContent, EachTipHasItsWordsAndPictures)
{
    for (const auto& tip : club.Templates->Tips) {
        ExpectText(tip->NameKey());
        ExpectText("tip_category_" + engine::ToLower(engine::NameOf(tip->Category)) + "_name");
        // Without this, a tip that has no steps would pass, since the loop below would check
        // nothing.
        EXPECT_FALSE(tip->Steps.empty());
        for (const VOTipStep& step : tip->Steps) {
            ExpectText(step.DescriptionKey());
            // Works both ways: an image tip needs its sprite, and a tip of another type must not
            // have one under that name.
            EXPECT_EQ(engine::Sprite::Exists("Sprites/Icons/Tips/" + step.Image), tip->Type == TipType::Image)
                << step.StepId;
        }
    }
}

TEST_F(AdvisorsContent, TheTipsAndCutscenesOfTriggersAreThereWithAllThatTheyName)
{
    const std::string triggers = Data("templates/triggers.getTriggers.json");
    // The search depends on the exact spacing after the colon. If the data were written
    // differently, both lists would be empty and the loops below would pass without a check.
    EXPECT_FALSE(
        Named(triggers, R"("tip_id": ")").empty() || Named(triggers, R"("cutscene_name": ")").empty());
    for (const std::string& id : Named(triggers, R"("tip_id": ")"))
        EXPECT_TRUE(FindTip(club, id)) << id;
    for (const std::string& name : Named(triggers, R"("cutscene_name": ")")) {
        // The cutscene's name is also that of its prefab, whose text is searched for dialogues,
        // text keys, music and clips in turn.
        const std::string script = engine::content::Read("Prefabs/Cutscenes/" + name + ".prefab").value();
        for (const std::string& id : Named(script, "DialogueId="))
            EXPECT_TRUE(FindDialogue(club, id)) << id;
        for (const std::string& key : Named(script, "loca="))
            ExpectText(key);
        for (const std::string& music : Named(script, "MusicID="))
            EXPECT_TRUE(engine::content::Exists("sounds/" + music + ".ogg")) << music;
        for (const std::string& clip : Named(script, "Clip="))
            EXPECT_TRUE(engine::Clip::Exists(clip)) << clip;
    }
}

}
}
