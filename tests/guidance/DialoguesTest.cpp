#include "Listener.h"

#include "core/Localization.h"
#include "core/TerminateGameMessage.h"
#include "economy/BalanceWidget.h"
#include "engine/base/Json.h"
#include "engine/canvas/Image.h"
#include "feedback/effects/VisualEffects.h"
#include "feedback/popups/PopupMessages.h"
#include "guidance/dialogues/DialogueDebugText.h"
#include "guidance/dialogues/DialogueSpeakerModule.h"
#include "match_flow/GameManager.h"
#include "model/guidance/GuidanceChanges.h"
#include "model/triggers/VOAction.h"
#include "net/Changes.h"
#include "triggers/Condition.h"
#include "world/GameEntity.h"
#include "world/InputManager.h"

#include <gtest/gtest.h>

#include <list>

namespace guidance {
namespace {

using engine::Key;
using Strings = std::vector<std::string>;

constexpr const char* kScripts = R"([
    {"_id": "fork", "text": {"texts": [{}, {"texts": [{}]}]}},
    {"_id": "debug", "type": "Debug", "text": {}},
    {"_id": "two", "text": {"speaker": "Advisor", "texts": [
        {"speaker": "Countess", "position": "right", "texts": [{"speaker": "Owner"}]}]}},
    {"_id": "alone", "auto_progress": true, "text": {"texts": [{}]}}])";

struct Dialogues : testing::Test {
    Dialogues()
    {
        player.Game.Arrange([](model::Club& club) {
            for (const auto& script :
                engine::FromJson<std::vector<engine::Ref<VODialogueTemplate>>>(kScripts))
                club.Templates->Dialogues->Dialogues.push_back(script);
        });
        player.Hear<DialogueFinishedMessage>(
            [this](auto& m) { heard.push_back("finished " + m.Dialogue->Id.Value()); });
        player.Hear<DialogueStoppedMessage>(
            [this](auto& m) { heard.push_back("stopped " + m.Dialogue->Id.Value()); });
    }

    void Start(const std::string& id) { player.Dialogues()->StartDialogue(id); }
    void ShowPopup() { player.Publish(feedback::ShowTextMessage(this, "Text", "Title", "")); }
    void SetFlag(feedback::PopupFlag flag, bool isSet)
    {
        player.Publish(feedback::SetPopupManagerFlagMessage{this, flag, isSet});
    }
    void ReadOn()
    {
        player.Wait(1.5);
        player.Hand.Press(Key::Return);
    }

    Strings heard;
    test::Listener player;
};

TEST(DialogueScript, TheKeysOfItsLinesFollowFromTheirPlaces)
{
    const auto first = DialogueLine::FirstOf(
        engine::FromJson<std::vector<engine::Ref<VODialogueTemplate>>>(kScripts).front());
    const std::vector<DialogueLine> next = first.Following();
    EXPECT_EQ(Strings({first.TextKey(), next.at(0).TextKey(), next.at(1).TextKey(),
                  next.at(1).Following().at(0).TextKey()}),
        Strings({"fork_1_text", "fork_1_1_text", "fork_1_2_text", "fork_1_2_1_text"}));
}

TEST(DialogueScript, OneThatIsNestedTooDeeplyIsRefused)
{
    std::string line = "{}";
    for (int depth = 1; depth < 65; ++depth)
        line = R"({"texts": [)" + line + "]}";
    EXPECT_THROW(engine::FromJson<VODialogueTemplate>(R"({"text": )" + line + "}"), engine::Error);
}

TEST_F(Dialogues, APressCompletesTheLineAndTheNextOneGoesOn)
{
    Start("dialogue_career_1");
    EXPECT_TRUE(player.Dialogues()->IsDialogueFinished("dialogue_career_1"));
    const auto& text = *player.InDialogue("Left/Bubble/Text").Get<engine::Label>();
    player.Wait(0.2);
    EXPECT_NEAR(text.VisibleCharacters(), 20, 2);
    EXPECT_FALSE(player.InDialogue("Left/Bubble/Continue").IsActive());

    player.Hand.Click(player.InDialogue("ClickArea"));
    player.Wait(0.1);
    EXPECT_EQ(player.Line(), "dialogue_career_1_1_text");
    EXPECT_EQ(text.VisibleCharacters(), -1);
    EXPECT_TRUE(player.InDialogue("Left/Bubble/Continue").IsActive());
    EXPECT_FALSE(player.InDialogue("Left/Bubble/Pointer").IsActive());
    player.Wait(3.1);
    EXPECT_TRUE(player.InDialogue("Left/Bubble/Pointer").IsActive());
    player.Look("dialogue");

    player.Hand.Click(player.InDialogue("Left/Bubble"));
    EXPECT_EQ(text.Text(), core::Loca::Get("dialogue_career_1_1_1_text"));
    EXPECT_FALSE(player.InDialogue("Left/Bubble/Pointer").IsActive());
    player.Wait(1);
    player.Hand.Click(player.InDialogue("Left/Bubble"));
    EXPECT_EQ(heard, Strings({"finished dialogue_career_1", "stopped dialogue_career_1"}));
    EXPECT_TRUE(player.CanPress("Club/Team"));
    player.Game.ExpectSameOnServer();
}

TEST_F(Dialogues, EachSpeakerHasHisSideAndColourAndOneWithoutAPictureShowsNone)
{
    Start("two");
    EXPECT_TRUE(player.InDialogue("Left/Speaker").IsActive());
    ReadOn();
    EXPECT_FALSE(player.InDialogue("Left").IsActive());
    EXPECT_FALSE(player.InDialogue("Right/Speaker").IsActive());
    EXPECT_EQ(player.InDialogue("Right/Bubble").Get<engine::Image>()->Colour(),
        player.Dialogues()->GetSpeaker(SpeakerName::Countess)->SpeakerColor());
    ReadOn();
    player.Wait(1);
    EXPECT_FALSE(player.InDialogue("Right").IsActive());
    EXPECT_FALSE(player.InDialogue("Left/Speaker").IsActive());
    EXPECT_EQ(player.InDialogue("Left/Bubble").Transform().LocalScale().x, 1);
}

TEST_F(Dialogues, EveryEndGivesTheTurnToWhateverAskedNext)
{
    Start("fork");
    Start("unknown");
    Start("two");
    ShowPopup();
    EXPECT_TRUE(player.Dialogues()->InDialogue());
    ReadOn();
    EXPECT_EQ(player.Line(), "two_1_text");
    EXPECT_EQ(player.Popup(), nullptr);
    player.Hand.Click(player.InDialogue("Skip"));
    EXPECT_EQ(heard, Strings({"stopped fork", "finished two", "stopped two"}));
    EXPECT_FALSE(player.Dialogues()->InDialogue());
    EXPECT_NE(player.Popup(), nullptr);
}

TEST_F(Dialogues, OneWithAutoProgressMovesOnTwoSecondsAfterEachLine)
{
    Start("alone");
    EXPECT_FALSE(player.Dialogues()->InDialogue());
    EXPECT_FALSE(player.InDialogue("ClickArea").IsActive());
    player.Wait(2);
    EXPECT_FALSE(player.CanPress("Club/Team"));
    EXPECT_EQ(player.Line(), "alone_1_text");
    player.Wait(0.4);
    EXPECT_EQ(player.Line(), "alone_1_1_text");
    player.Wait(2.3);
    EXPECT_EQ(heard, Strings({"finished alone", "stopped alone"}));
}

TEST_F(Dialogues, NoKeyReachesTheWindowBehind)
{
    player.Hand.TabTo(player.At("Club/Team"));
    Start("two");
    player.Wait(1);
    player.Hand.Press(Key::Space);
    EXPECT_EQ(player.Line(), "two_1_1_text");
    player.Hand.Press(Key::Back);
    player.Wait(0.6);
    EXPECT_EQ(player.Line(), "");
    EXPECT_EQ(player.Popup(), nullptr);
    EXPECT_EQ(player.Window(), "MainWindow");
    EXPECT_EQ(player.Hand.Marked(), &player.At("Club/Team"));
}

TEST_F(Dialogues, OneWaitsForTheMainWindow)
{
    player.Open("TeamWindow");
    Start("two");
    player.Wait(1);
    EXPECT_EQ(player.Line(), "");
    player.Click("Header/Back");
    player.Wait(0.6);
    EXPECT_EQ(player.Window(), "MainWindow");
    EXPECT_EQ(player.Line(), "two_1_text");
}

TEST_F(Dialogues, TheyWaitWithThePopupsAndKeepTheirPlaceAmongThem)
{
    SetFlag(feedback::PopupFlag::ShowDuringMatch, true);
    ShowPopup();
    Start("debug");
    player.Publish(feedback::ShowTextMessage(this, "Another text", "Title", ""));
    EXPECT_EQ(player.Line(), "");
    SetFlag(feedback::PopupFlag::ShowDuringMatch, false);
    EXPECT_EQ(player.Line(), "");
    player.Popup()->Close();
    player.Wait(0.6);
    EXPECT_EQ(player.Line(), "debug_1_text");
    EXPECT_EQ(player.Popup(), nullptr);
    ReadOn();
    EXPECT_NE(player.Popup(), nullptr);
}

TEST_F(Dialogues, OneLetsFlyingMoneyReachThePurseAndNothingOvertakesIt)
{
    economy::PlayMoneyEffect(
        *player.Game.Get<core::IMessageBus>(), economy::Currency::Default, 250, feedback::kScreenMiddle);
    Start("debug");
    ShowPopup();
    player.Wait(1);
    EXPECT_EQ(player.Line(), "");
    EXPECT_EQ(player.Popup(), nullptr);
    player.Wait(1.5);
    EXPECT_EQ(player.Line(), "debug_1_text");
}

TEST_F(Dialogues, OneWaitsForTheEndOfAnInputMode)
{
    struct Busy final : world::InputMode {
        void Start() override { }
        bool ShouldScrollAtBorder() const override { return false; }
        void CommitInternal() override { }
        void CancelInternal() override { }
        void CleanUp() override { }
    };
    const auto input = player.Game.Get<world::IInputManager>();
    input->StartInputMode(engine::MakeRef<Busy>());
    Start("debug");
    EXPECT_TRUE(player.Dialogues()->DialoguesBlocked());
    EXPECT_EQ(player.Line(), "");
    input->StopInputMode(world::InputModeStop::Cancel);
    EXPECT_EQ(player.Line(), "debug_1_text");
}

TEST_F(Dialogues, NoneStartsFromTheCountDownToTheEndOfTheResult)
{
    player.Click("Matches/Training");
    Start("debug");
    player.PlayMatch();
    player.WaitUntil([&] { return player.Find("Continue"); });
    EXPECT_FALSE(player.Dialogues()->IsDialogueFinished("debug"));
    player.ClickWhenShown("Continue");
    player.WaitUntil([&] {
        if (player.Popup())
            player.Popup()->Close();
        return player.Line() == "debug_1_text";
    });
}

TEST_F(Dialogues, AnEntitySpeaksTheLinesOfTheOwnerUntilItIsDisposed)
{
    const auto entity = engine::MakeRef<world::GameEntity>();
    entity->AddModule(
        engine::MakeRef<DialogueSpeakerModule>(engine::Colour{}, SpeakerName::Owner, player.Dialogues()));
    DialoguePlayer own;
    const DialogueDebugText log(own);
    const DialogueLine second =
        DialogueLine::FirstOf(player.Dialogues()->GetDialogueById("two")).Following().at(0);
    own.StartDialogue(second, player.Dialogues()->GetSpeaker(SpeakerName::Owner));
    ReadOn();
    ReadOn();
    EXPECT_EQ(log.GetDebugText(),
        "-------------------------------\nBeginning New Player:\n"
        "[No Speaker]->\n[starting: two|two_1_1_text]->\n"
        "[new speaker:  Is undefined]->\n[starting: two|two_1_1_1_text]->\n[Stopped]->\n[Finished]");
    entity->Dispose();
    EXPECT_FALSE(player.Dialogues()->GetSpeaker(SpeakerName::Owner));
}

TEST_F(Dialogues, ConditionsHearOfTheirEndAndNotOfTheirStart)
{
    std::list<triggers::Condition> conditions;
    for (const char* const json : {R"({"type": "DialogueFinishedCondition", "dialogue_id": "two"})",
             R"({"type": "AnyDialogueFinishedCondition", "dialogue_ids": ["fork", "debug", "two", "two"]})",
             R"({"type": "NotInDialogueCondition"})"})
        conditions.emplace_back(engine::FromJson<engine::Ref<triggers::VOCondition>>(json)).Register();
    std::string seen;
    const auto note = [&] {
        for (const triggers::Condition& condition : conditions)
            seen += std::to_string(condition.Progress());
        seen += " ";
    };
    for (const char* const id : {"fork", "debug", "two"}) {
        Start(id);
        note();
        while (player.Line() != "")
            ReadOn();
        note();
    }
    EXPECT_EQ(seen, "000 001 000 001 000 121 ");
}

TEST_F(Dialogues, AnActionStartsOneAfterItsDelay)
{
    const auto action = engine::FromJson<engine::Ref<triggers::VOAction>>(
        R"({"type": "PlayDialogueAction", "dialogue_id": "two", "delay_seconds": 2})");
    player.Game.Get<net::IChanges>()->Adopt([&](model::Club& club) {
        triggers::ActionParams params;
        triggers::RunActions(club, {action}, params);
    });
    player.Wait(1.8);
    EXPECT_EQ(player.Line(), "");
    player.Wait(0.4);
    EXPECT_EQ(player.Line(), "two_1_text");
}

TEST_F(Dialogues, AFatalErrorEndsThemAndCanBeAnswered)
{
    Start("two");
    Start("debug");
    player.Wait(0.5);
    player.Publish(core::TerminateGameMessage{this, core::TerminateError::ForceRestart});
    player.Wait(1);
    EXPECT_EQ(heard, Strings({"stopped two"}));
    EXPECT_EQ(player.PopupType(), "ErrorNotification");
    player.Hand.Press(Key::Return);
    player.Game.RunUntil([&] { return player.Game.Runtime.IsQuitting(); });
}

}
}
