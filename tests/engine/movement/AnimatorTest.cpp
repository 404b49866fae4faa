/*
 * Plays clips and state machines on small object trees and checks the poses, the operations called
 * and the complaints. A machine is parsed from text and its placeholder states are given clips;
 * Stage then turns the clock in even frames, so the place in a clip is known beforehand. A Diary
 * beside the animator or player is both what clips move and the record of what they call. The last
 * tests read clips from a model and from the game's content, and hold the parsers to exact
 * messages for faulty text.
 */
#include "engine/movement/Animator.h"

#include "engine/base/Files.h"
#include "engine/draw/Gltf.h"
#include "engine/movement/ClipPlayer.h"
#include "engine/movement/ModelClips.h"
#include "engine/movement/Stage.h"
#include "engine/scene/Prefab.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

// When several arrows of a state fit, the upper one wins: with Animate on, Closed enters Opening
// at its start, and with it off only the second arrow fits, which enters at the end. The block
// under "any" holds for other states too, so Shake can break into Closing.
constexpr const char* kWindow = R"(
bool IsOpen
bool Animate on
trigger Shake
Closed = placeholder
    IsOpen and Animate -> Opening
    IsOpen -> Opening at 1
Opening = placeholder
    end -> Open
    not IsOpen -> Closing over 0.2
Open
    not IsOpen -> Closing
Closing = placeholder
    end -> Closed
Shaking = placeholder
    end -> Open
any
    Shake -> Shaking
)";

// A window with a body, whose animator opens and closes it within a second each.
struct Window {
    // The references below point into this stage's tree, so it must be declared before them.
    engine::Stage Stage;
    Object& Root = Stage.Runtime.Root().AddChild("Window");
    Object& Body = Root.AddChild("Body");
    Diary& Told = Root.AddComponent<Diary>();
    engine::Animator& Animator = Root.AddComponent<engine::Animator>();

    Window()
    {
        // The clips that follow fill placeholders which this machine declares, so it is set first.
        Animator.SetMachine(StateMachine::Parse(kWindow));
        Animator.ReplaceClip("Closed", Clip::Parse(":TestDiary.Alpha 0 0"));
        Animator.ReplaceClip("Opening", Clip::Parse(R"(
            :TestDiary.Alpha  0 0, 1 1
            Body:position     0 0 -40 0, 1 0 0 0 QuadOut
            at 0 Say(up)
            at 1 Opened
        )"));
        // Both calls stand at the same time and run in the order written. Closed hides the window,
        // and that must keep Say(never) from being called.
        Animator.ReplaceClip("Closing", Clip::Parse(R"(
            # From full to nothing.
            :TestDiary.Alpha  0 1, 1 0
            at 1 Closed
            at 1 Say(never)
        )"));
        Animator.ReplaceClip("Shaking", Clip::Parse("Body:angles.z 0 0, 0.1 10, 0.2 0\nat 0.1 Say(shake)"));
    }

    std::string Calls() const
    {
        std::string calls;
        for (const std::string& call : Told.Calls)
            calls += call + " ";
        return calls;
    }
};

}

TEST(Animator, OpensAndClosesAWindowAndCallsItsOperations)
{
    Window window;
    window.Stage.Pass(0.1);
    EXPECT_EQ(window.Told.Alpha, 0);
    window.Animator.SetBool("IsOpen", true);
    window.Stage.Pass(0.6);
    EXPECT_EQ(window.Animator.CurrentState(), "Opening");
    // Six frames have run, but the first only enters Opening at 0; the other five bring it to 0.5.
    EXPECT_NEAR(window.Animator.CurrentPlace(), 0.5, 1e-4);
    EXPECT_EQ(window.Animator.CurrentClip()->Length, 1);
    EXPECT_NEAR(window.Told.Alpha, 0.5, 1e-4);
    // At half time QuadOut has done 1 - 0.5 * 0.5 = 0.75 of the way, so a quarter of -40 is left.
    EXPECT_NEAR(window.Body.Transform().LocalPosition().y, -10, 1e-3);
    EXPECT_EQ(window.Calls(), "up ");
    window.Stage.Pass(1);
    EXPECT_EQ(window.Animator.CurrentState(), "Open");
    EXPECT_EQ(window.Told.Alpha, 1);
    EXPECT_EQ(window.Calls(), "up Opened ");

    window.Told.Alpha = 0.7f; // at rest others may move what it moved
    window.Stage.Pass(0.2);
    EXPECT_EQ(window.Told.Alpha, 0.7f);

    window.Animator.SetBool("IsOpen", false);
    window.Stage.Pass(2);
    EXPECT_EQ(window.Calls(), "up Opened Closed ") << "once it has hidden itself nothing more is called";
    EXPECT_FALSE(window.Root.IsActive());

    // Hidden, it is back at its start, and what is told to it now holds until it is shown.
    EXPECT_EQ(window.Animator.CurrentState(), "Closed");
    EXPECT_TRUE(window.Animator.GetBool("Animate"));
    // Both values are set while hidden, so the next two seconds must change nothing. The first
    // frame after showing uses them and enters Opening at 1, which passes over Say(up) at 0.
    window.Animator.SetBool("Animate", false);
    window.Animator.SetBool("IsOpen", true);
    window.Stage.Pass(2);
    EXPECT_EQ(window.Animator.CurrentState(), "Closed");
    window.Root.SetActive(true);
    window.Stage.Pass(0.1);
    EXPECT_EQ(window.Told.Alpha, 1) << "at its end at once";
    window.Stage.Pass(0.1);
    EXPECT_EQ(window.Calls(), "up Opened Closed Opened ") << "which is told all the same";
    EXPECT_TRUE(window.Stage.Complaints.empty());
}

TEST(Animator, HidingInTheMiddleOfAClipCallsNothing)
{
    Window window;
    window.Animator.SetBool("IsOpen", true);
    window.Stage.Pass(0.5);
    // Hiding puts the parameters back as well as the state. If IsOpen stayed true, the window
    // would open again once shown and "up" would be written twice.
    window.Root.SetActive(false);
    window.Stage.Pass(2);
    window.Root.SetActive(true);
    window.Stage.Pass(2);
    EXPECT_EQ(window.Calls(), "up ");
    EXPECT_EQ(window.Told.Alpha, 0);
    EXPECT_EQ(window.Body.Transform().LocalPosition().y, 0)
        << "no clip of this state moves it: as it was built";
}

TEST(Animator, FadesBetweenPosesAndUsesEachTriggerOnce)
{
    Window window;
    window.Animator.SetBool("IsOpen", true);
    window.Stage.Pass(0.7);
    // Seven frames, the first of them at place 0, make this about 0.6.
    const float before = window.Told.Alpha;
    window.Animator.SetBool("IsOpen", false);
    window.Stage.Pass(0.2);
    // The left pose counts with the value it had when the fade began. After 0.1 of the 0.2 seconds
    // Closing itself stands at 0.9, so Alpha is (0.6 + 0.9) / 2 = 0.75.
    EXPECT_NEAR(window.Told.Alpha, (before + 0.9f) / 2, 1e-3) << "half way into the closing clip";

    window.Animator.SetTrigger("Shake");
    window.Stage.Pass(0.2);
    EXPECT_NEAR(window.Body.Transform().LocalAngles().z, 10, 1e-3);
    // Shaking has no track for Alpha, which therefore returns to the 1 that Diary is built with.
    EXPECT_EQ(window.Told.Alpha, 1);
    EXPECT_FALSE(window.Animator.GetBool("Shake"));
    // An unknown parameter is complained about in the log and does not throw, unlike an unknown
    // state given to Play.
    window.Animator.SetBool("Shaek", true);
    EXPECT_EQ(window.Stage.Complaints.size(), 1u);
}

TEST(Animator, PlaysOneClipAfterTheOtherInAPlaceholder)
{
    Stage stage;
    Object& boy = stage.Runtime.Root().AddChild("Boy");
    Object& hips = boy.AddChild("Model").AddChild("Hips");
    Animator& animator = boy.AddComponent<Animator>();
    animator.SetMachine(StateMachine::Parse("SpecialA = placeholder"));
    // The clip writes a rotation as x, y, z, w, while glm::quat takes w first. The second key is
    // half a turn backwards about z, so one second in stands at -90.
    const Ref<Clip> run = Clip::Parse("@Hips:rotation 0 0 0 0 1, 2 0 0 -1 0\nloop");
    const Ref<Clip> kick = Clip::Parse("@Hips:scale 0 1, 0.5 2 None\nat 0.5 Missing");

    animator.ReplaceClip("SpecialA", run);
    animator.Play("SpecialA");
    // Advance moves the animator without a frame of the stage, so the times add up by hand: 0,
    // then 1, then 5 seconds.
    animator.Advance(0);
    EXPECT_EQ(hips.Transform().LocalRotation(), glm::quat(1, 0, 0, 0));
    animator.Advance(1);
    EXPECT_NEAR(hips.Transform().LocalAngles().z, -90, 1e-3);
    animator.Advance(4);
    // The place counts whole rounds too: 5 seconds of a clip of 2 are 2.5, half way through the
    // third round.
    EXPECT_NEAR(animator.CurrentPlace(), 2.5, 1e-6);
    EXPECT_NEAR(hips.Transform().LocalAngles().z, -90, 1e-3);

    animator.ReplaceClip("SpecialA", kick);
    // Place 0.9 of a clip of 0.5 seconds is 0.45. The None curve keeps the scale at 1 until the
    // key at 0.5, which the frame of 0.1 below passes.
    animator.Play("SpecialA", 0.9f);
    animator.Advance(0);
    // The new clip has no rotation track, so what the old one turned goes back to how it was
    // built.
    EXPECT_EQ(hips.Transform().LocalRotation(), glm::quat(1, 0, 0, 0));
    EXPECT_EQ(hips.Transform().LocalScale(), glm::vec3(1));
    stage.Pass(0.1);
    EXPECT_GE(animator.CurrentPlace(), 1);
    EXPECT_EQ(animator.CurrentClip(), kick);
    EXPECT_EQ(hips.Transform().LocalScale(), glm::vec3(2));
    EXPECT_EQ(stage.Complaints.size(), 1u) << "nobody had the operation that the clip calls";
    EXPECT_THROW(animator.Play("SpecialB"), ArgumentError);
}

TEST(ClipPlayer, PlaysOnceAndIgnoresBeingToldAgain)
{
    Stage stage;
    Object& button = stage.Runtime.Root().AddChild("Button");
    Diary& diary = button.AddComponent<Diary>();
    ClipPlayer& player = button.AddComponent<ClipPlayer>();
    player.Clip = Clip::Parse(":scale 0 1, 0.5 1.2, 1 1\nat 1 Opened");
    player.Play();
    stage.Pass(0.5);
    // If this started the clip over, the 0.6 seconds that follow would leave it still playing.
    player.Play();
    EXPECT_NEAR(button.Transform().LocalScale().x, 1.2, 1e-5);
    stage.Pass(0.6);
    EXPECT_FALSE(player.IsPlaying());
    EXPECT_EQ(player.Length(), 1);
    EXPECT_EQ(diary.Calls.size(), 1u);
    player.Play();
    // Hiding ends the play, and showing does not take it up again, so Opened is not called a
    // second time.
    button.SetActive(false);
    button.SetActive(true);
    stage.Pass(2);
    EXPECT_EQ(diary.Calls.size(), 1u);

    player.Clip = Clip::Parse("Icno:scale 0 1, 1 2");
    player.Play();
    stage.Pass(2);
    player.Play();
    EXPECT_EQ(stage.Complaints.size(), 1u) << "a misspelt path is told once";
}

TEST(Clip, OfAModelMovesItsBones)
{
    Gltf model;
    model.Nodes = {{"footballer"}, {"hips"}};
    // The leading 1 is the index of hips in Nodes. Cubic takes three values for each key: slope
    // in, value, slope out. With slopes of zero the share of the way is 3t² - 2t³, which is
    // 0.15625 at 0.25 and 0.84375 at 0.75.
    Gltf::Channel jump{1, Gltf::Path::Position, Gltf::Between::Cubic, {0, 1}};
    // At rest at both ends, so that it gathers speed and loses it again.
    jump.Values = {{}, {0, 1, 0, 0}, {}, {}, {0, 2, 0, 0}, {}};
    Gltf::Channel flip{1, Gltf::Path::Scale, Gltf::Between::Step, {0, 0.5f}, {{1, 1, 1, 0}, {1, -1, 1, 0}}};
    model.Animations = {{"jump", 1, {jump, flip}}};
    const std::vector<Ref<Clip>> clips = ReadModelClips(model);

    Stage stage;
    Object& hips = stage.Runtime.Root().AddChild("Boy").AddChild("footballer").AddChild("hips");
    ClipPlayer& player = hips.Parent()->Parent()->AddComponent<ClipPlayer>();
    player.Clip = clips.at(0);
    player.Play();
    stage.Pass(0.25, 0.25);
    EXPECT_NEAR(hips.Transform().LocalPosition().y, 1.15625, 1e-3);
    EXPECT_EQ(hips.Transform().LocalScale().y, 1);
    stage.Pass(0.5, 0.25);
    EXPECT_NEAR(hips.Transform().LocalPosition().y, 1.84375, 1e-3);
    EXPECT_EQ(hips.Transform().LocalScale().y, -1);
    stage.Pass(0.25, 0.25);
    EXPECT_EQ(hips.Transform().LocalPosition().y, 2);
}

TEST(Clip, OfAModelGoesRoundWhenTheListBesideItSaysSo)
{
    Stage stage;
    // The part before the # names the model that the clip is played on. After two and a half
    // lengths only a clip that goes round is still playing.
    const auto isPlayingLater = [&](const std::string& clip) {
        const auto figure = Prefab::Parse("Figure < " + clip.substr(0, clip.find('#')) + " + ClipPlayer");
        ClipPlayer& player = *Instantiate(*figure, stage.Runtime.Root()).Get<ClipPlayer>();
        player.Clip = Asset<Clip>(clip);
        player.Play();
        stage.Pass(2.5 * player.Length(), 0.25);
        return player.IsPlaying();
    };
    for (const char* const clip : {"models/footballer#idle", "models/footballer#run", "models/stand#idle"})
        EXPECT_TRUE(isPlayingLater(clip)) << clip;
    EXPECT_FALSE(isPlayingLater("models/footballer#header"));
}

TEST(Clip, AllThatTheGameShipsCanBeRead)
{
    const auto nameOf = [](const std::string& path) { return path.substr(0, path.rfind('.')); };
    const std::vector<std::string> clips = content::List("clips", ".clip");
    EXPECT_FALSE(clips.empty());
    // sizeof counts the closing null, which makes up for the slash: sizeof "clips" is 6, the
    // length of "clips/".
    for (const std::string& path : clips)
        EXPECT_TRUE(Clip::Load(nameOf(path).substr(sizeof "clips"))) << path;
    for (const std::string& path : content::List("animators", ".animator"))
        EXPECT_TRUE(StateMachine::Load(nameOf(path).substr(sizeof "animators"))) << path;
}

TEST(Clip, MistakesAreToldWithTheirLine)
{
    // Messages name the source and the line; a call after the clip's end, or a machine without
    // states, is told without a line.
    const struct {
        const char* text;
        const char* message;
    } clips[] = {
        {"loop\nscale 0 1", "text:2: 'scale' lacks its ':'"},
        {":Nobody.Alpha 0 1", "text:1: 'Nobody.Alpha' is no component and field"},
        {":TestDiary.Calls 0 1", "text:1: TestDiary has no 'Calls' that can move"},
        {":scale 0 1, 0.5 2 Backout2", "text:1: there is no curve 'Backout2'"},
        {":scale 1 1, 0.5 2", "text:1: times must rise"},
        {":scale 0 1 2", "text:1: the value has 3 parts"},
        {":scale 0", "text:1: a key is a time and a value, not '0'"},
        {"length 1\nat 2 Opened", "text: Opened comes after the end"},
    };
    // Text that parses gives "none", which matches no row, so a mistake that goes unnoticed fails
    // the test.
    const auto messageOf = [](auto parse) -> std::string {
        try {
            parse();
        } catch (const MovementError& error) {
            return error.what();
        }
        return "none";
    };
    for (const auto& c : clips)
        EXPECT_EQ(messageOf([&] { Clip::Parse(c.text); }), c.message);

    const struct {
        const char* text;
        const char* message;
    } machines[] = {
        {"bool IsOpen", "text: there is no state"},
        {"Closed\n  IsOpen -> Closed", "text:2: there is no parameter 'IsOpen'"},
        {"Closed\n  end -> Open", "text:2: there is no state 'Open'"},
        {"Closed\nClosed", "text:2: there are two states 'Closed'"},
        {"Closed = no/such", "text:1: there is no clip 'no/such'"},
    };
    for (const auto& c : machines)
        EXPECT_EQ(messageOf([&] { StateMachine::Parse(c.text); }), c.message);
}

}
