#include "Listener.h"

#include "core/TerminateGameMessage.h"
#include "engine/canvas/Image.h"
#include "engine/draw/Light.h"
#include "engine/movement/ClipPlayer.h"
#include "feedback/popups/PopupMessages.h"
#include "feedback/sound/SoundManager.h"
#include "guidance/cutscenes/CutsceneManager.h"
#include "guidance/cutscenes/WaitForPlayerClick.h"
#include "model/guidance/GuidanceChanges.h"
#include "net/Changes.h"
#include "triggers/Condition.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

namespace guidance {
namespace {

using engine::Key;

struct Cutscenes : testing::Test {
    Cutscenes()
    {
        player.Hear<CutsceneStartedMessage>(
            [this](auto& message) { heard += "+" + message.CutsceneId + " "; });
        player.Hear<CutsceneFinishedMessage>([this](auto& message) {
            heard += "-" + message.CutsceneId + " ";
            actors = message.Actors;
        });
    }

    void Start(const std::string& name) { player.Publish(StartCutsceneMessage{{this, name}}); }
    void ShowPopup() { player.Publish(feedback::ShowTextMessage(this, "Text", "Title", "")); }
    bool IsAskedToPress() { return player.InScene("UI/Cutscene/Prompt").IsActive(); }

    // Returns all that a cutscene may change and has to put back.
    std::string Stage()
    {
        const engine::Light& light = *engine::Light::All().front();
        const auto& fader = *player.InScene("UI/Fader").Get<engine::Image>();
        std::string stage = fmt::format("{} {} {} {} {}", light.Above.R, light.Around.R, light.Below.R,
            fader.IsEnabled(), player.InScene("Stadium/Striker").Get<engine::ClipPlayer>()->Length());
        for (const char* const actor : {"Stadium/Camera", "Stadium/Striker"}) {
            const engine::Transform& at = player.InScene(actor).Transform();
            stage += fmt::format(" {:.2f} {:.2f} {:.2f}", at.Position().x, at.Position().z, at.Forward().x);
        }
        return stage;
    }
    std::string Music() const { return player.Game.Get<feedback::IMusicManager>()->GetCurrentSoundLoop(); }

    void ExpectTheMenusToWork()
    {
        player.Wait(0.6);
        EXPECT_EQ(Stage(), before);
        EXPECT_EQ(Music(), "lr_menu_loop");
        for (const char* const button : {"Matches/Play", "Club/Team", "Club/Shop", "Club/Packs"})
            EXPECT_TRUE(player.CanPress(button)) << button;
        player.Look("after_cutscene");
        player.Click("Club/Team");
        EXPECT_EQ(player.Window(), "TeamWindow");
        player.Game.ExpectSameOnServer();
    }

    std::string heard;
    std::vector<CutsceneActorReference> actors;
    test::Listener player;
    core::Service<ICutsceneManager> cutscenes = player.Game.Get<ICutsceneManager>();
    const std::string before = Stage();
};

TEST_F(Cutscenes, TheWelcomeIsShortAndIsGoneThroughWithThePointer)
{
    triggers::Condition seen(engine::FromJson<engine::Ref<triggers::VOCondition>>(
        R"({"type": "CutsceneFinishedCondition", "cutscene_id": "welcome_cutscene"})"));
    seen.Register();
    Start("welcome_cutscene");
    EXPECT_TRUE(cutscenes->IsCutsceneFinished("welcome_cutscene"));
    EXPECT_FALSE(seen.Fulfilled());
    player.Wait(1.4);
    player.Look("welcome_1");
    EXPECT_NE(Stage(), before);
    EXPECT_NE(Music(), "lr_menu_loop");
    player.Wait(2.2);
    player.Look("welcome_2");
    player.Wait(1.7);
    for (int line = 0; line < 4; ++line) {
        player.Wait(1.2);
        player.Look(fmt::format("welcome_line_{}", line));
        ASSERT_NE(player.Line(), "");
        player.Hand.Click(player.InDialogue("ClickArea"));
    }
    player.Wait(0.7);
    EXPECT_EQ(heard, "+welcome_cutscene -welcome_cutscene ");
    EXPECT_TRUE(seen.Fulfilled());
    ExpectTheMenusToWork();
}

TEST_F(Cutscenes, ThePromotionTurnsToNightAndIsGoneThroughWithTheKeys)
{
    Start("promotion_cutscene");
    player.Wait(2.5);
    player.Look("promotion_1");
    EXPECT_FLOAT_EQ(engine::Light::All().front()->Around.B, 0.7f);
    player.Hand.Press(Key::Back);
    player.Hand.Press(Key::Return);
    player.Wait(2.5);
    player.Look("promotion_2");
    EXPECT_TRUE(player.InDialogue("Right/Speaker").IsActive());
    player.WaitUntil([&] { return IsAskedToPress(); });
    player.Hand.Press(Key::Back);
    player.Wait(3);
    player.Look("promotion_3");
    EXPECT_TRUE(cutscenes->IsCutscenePlaying());
    player.Hand.Press(Key::Space);
    player.Wait(1.5);
    EXPECT_EQ(player.Popup(), nullptr);
    ExpectTheMenusToWork();
}

TEST_F(Cutscenes, TheyWaitForTheMainWindowAndForAllElseAndPlayLastFirst)
{
    player.Open("TeamWindow");
    Start("promotion_cutscene");
    Start("welcome_cutscene");
    player.Click("Header/Back", 0);
    ShowPopup();
    player.Dialogues()->StartDialogue("dialogue_career_1");
    player.Wait(1);
    player.Popup()->Close();
    player.Wait(1);
    EXPECT_EQ(player.Window(), "MainWindow");
    EXPECT_EQ(heard, "");
    player.Hand.Press(Key::Back);
    player.WaitUntil([&] { return player.Line() != ""; });
    player.Hand.Press(Key::Back);
    player.Wait(0.5);
    EXPECT_EQ(heard, "+welcome_cutscene -welcome_cutscene +promotion_cutscene ");
}

TEST_F(Cutscenes, OneWaitsForTheTutorialAndLeavesItsFlagAlone)
{
    const auto setTutorial = [&](bool isFinished) {
        player.Game.Arrange([=](model::Club& club) { club.User->TutorialFinished = isFinished; });
        player.Wait(0.2);
    };
    const auto setFlag = [&](bool isSet) {
        player.Publish(
            feedback::SetPopupManagerFlagMessage{this, feedback::PopupFlag::HideEveryWhere, isSet});
        player.Wait(0.2);
    };
    setTutorial(false);
    Start("welcome_cutscene");
    setFlag(true);
    setTutorial(true);
    EXPECT_EQ(heard, "");
    setFlag(false);
    EXPECT_EQ(heard, "+welcome_cutscene ");
}

TEST_F(Cutscenes, OnlyItsOwnDialogueComesWhileOnePlays)
{
    Start("welcome_cutscene");
    ShowPopup();
    player.Dialogues()->StartDialogue("dialogue_career_1");
    player.WaitUntil([&] { return player.Line() != ""; });
    EXPECT_EQ(player.Line(), "dialogue_welcome_1_text");
    player.Dialogues()->DialoguePlayer()->StopDialogue(true);
    EXPECT_EQ(player.Popup(), nullptr);
    player.Wait(1);
    EXPECT_FALSE(cutscenes->IsCutscenePlaying());
    EXPECT_NE(player.Popup(), nullptr);
}

TEST_F(Cutscenes, AFatalErrorBreaksOneOffAndCanBeAnswered)
{
    Start("promotion_cutscene");
    player.Wait(1);
    player.Publish(core::TerminateGameMessage{this, core::TerminateError::ForceRestart});
    player.Wait(1);
    EXPECT_EQ(heard, "+promotion_cutscene ");
    EXPECT_EQ(Stage(), before);
    player.ClickWhenShown("Primary");
    player.Game.RunUntil([&] { return player.Game.Runtime.IsQuitting(); });
}

TEST_F(Cutscenes, ATimeOutGetsTheKeysAndTheCutsceneGoesOnAfterIt)
{
    Start("promotion_cutscene");
    player.WaitUntil([&] { return player.Line() != ""; });
    player.Hand.Press(Key::Back);
    player.WaitUntil([&] { return IsAskedToPress(); });
    player.Publish(core::TerminateGameMessage{this, core::TerminateError::CriticalCommunicationTimeout});
    player.Wait(0.5);
    player.Hand.Press(Key::Return);
    player.Wait(1);
    EXPECT_EQ(player.Popup(), nullptr);
    EXPECT_TRUE(IsAskedToPress());
    player.Hand.Click(player.InScene("UI/Cutscene"));
    player.Wait(1.5);
    ExpectTheMenusToWork();
}

TEST_F(Cutscenes, OneThatIsMissingOrOutsideItsFolderChangesNothing)
{
    for (const char* const name : {"panda_cutscene", "../Cutscenes/welcome_cutscene", ""}) {
        Start(name);
        EXPECT_EQ(player.Game.Log.TakeErrors().size(), 1U) << name;
        player.Publish(feedback::CloseCurrentPopupMessage{this, true});
    }
    EXPECT_EQ(heard, "");
    ExpectTheMenusToWork();
}

TEST_F(Cutscenes, AnActorOfTheRequestBeginsOnHisPlaceHolderAndIsPutBack)
{
    engine::Object& guest = player.Game.Add(R"(Guest at="1 2 3")");
    player.Publish(
        StartCutsceneMessage{{this, "promotion_cutscene", {10, 0, 0}, {{guest, CutsceneActor::Actor1}}}});
    EXPECT_EQ(guest.Transform().Position(), glm::vec3(16, 0, 13));
    player.WaitUntil([&] {
        player.Hand.Press(Key::Return);
        return !cutscenes->IsCutscenePlaying();
    });
    EXPECT_EQ(actors.at(0).FinalPosition, glm::vec3(11.5f, 0, 12));
    EXPECT_EQ(guest.Transform().Position(), glm::vec3(1, 2, 3));
}

TEST(WaitForPlayerClick, PlaysOnAtTheLastOfItsPressesAndOnlyOnce)
{
    test::Program program;
    engine::Object& scene = program.Add("Scene + Timeline + WaitForPlayerClick RequiredClicks=3");
    engine::Timeline& timeline = *scene.Get<engine::Timeline>();
    timeline.Play();
    program.Frames(2);
    for (int press = 1; press <= 4; ++press) {
        timeline.Pause();
        scene.Get<WaitForPlayerClick>()->OnClick();
        EXPECT_EQ(timeline.IsPlaying(), press == 3);
    }
}

TEST(GuidanceChanges, OnlyKnownIdsAndAHundredPlainNamesAreKept)
{
    test::LocalGame game;
    const auto changes = game.Get<net::IChanges>();
    EXPECT_THROW(changes->Make(DialogueFinishedCommand{"tip_keys"}), engine::Error);
    EXPECT_THROW(changes->Make(TipReadCommand{"dialogue_welcome"}), engine::Error);
    for (const std::string& name :
        {std::string("Big"), std::string("a/b"), std::string(65, 'a'), std::string()})
        EXPECT_THROW(changes->Make(CutsceneFinishedCommand{name}), engine::Error) << name;
    for (int i = 0; i < 150; ++i)
        changes->Make(CutsceneFinishedCommand{std::to_string(i % 100)});
    EXPECT_THROW(changes->Make(CutsceneFinishedCommand{"one_more"}), engine::Error);
    EXPECT_EQ(game.Club().User->FinishedCutscenes.size(), 100U);
    game.ExpectSameOnServer();
}

}
}
