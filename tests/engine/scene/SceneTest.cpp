/*
 * Checks the life of objects and components: the order of callbacks, copying, messages, poses,
 * several scenes and the errors of the text format. Tellers append each callback to one shared
 * string, and a test takes and empties it after every action, so that a comparison covers just
 * what that action caused. Because the string is shared by the tests, whatever was left in it has
 * to be taken before the first comparison.
 */
#include "engine/base/Table.h"
#include "engine/scene/Operations.h"
#include "support/Program.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

std::string story;

// Tells each step of its life.
class Teller : public Component {
public:
    void Created() override { Tell("created"); }
    void Enabled() override { Tell("enabled"); }
    void Started() override { Tell("started"); }
    // Silent unless Loud, as a line for each frame would drown the others.
    void Update(float) override
    {
        if (Loud)
            Tell("updated");
    }
    void Disabled() override { Tell("disabled"); }
    void Destroyed() override { Tell("destroyed"); }

    void Ring(int times) { story += GetObject().Name + " rang " + std::to_string(times) + "; "; }
    void Ring() { story += GetObject().Name + " rang; "; }

    bool Loud = false;
    Handle<Teller> Friend;
    std::vector<Handle<Object>> Others;
    Binding OnRing;

    static const Table kTable;

private:
    void Tell(const char* what) { story += GetObject().Name + " " + what + "; "; }
};

// Ring is listed twice, and the casts pick the overload. Which one is called depends on the
// argument given in the text or message.
const Table Teller::kTable = Describe<Teller, Component>("Teller",
    {
        {"Loud", &Teller::Loud},
        {"Friend", &Teller::Friend},
        {"Others", &Teller::Others},
        {"OnRing", &Teller::OnRing},
    },
    {
        {"Ring", static_cast<void (Teller::*)(int)>(&Teller::Ring)},
        {"Ring", static_cast<void (Teller::*)()>(&Teller::Ring)},
    });

std::string TakeStory() { return std::exchange(story, {}); }

// Paths start at the object that holds the component: .. is its parent, / the top of this text and
// @ a search by name. A field for a component takes the fitting one on the object found. OnRing
// makes two calls, one with a number and one without.
constexpr std::string_view kFamily = R"(
Parent
    + Teller Friend=Child Others=[Child, Hidden, /]
    Child
        + Teller Loud=true Friend=.. OnRing="../:Teller.Ring(3); @Hidden:Teller.Ring"
    Hidden inactive
        + Teller
)";

}

TEST(Scene, LifeOfComponents)
{
    // Drops what earlier tests left behind.
    TakeStory();
    test::Program program;
    Object& parent = program.Add(kFamily);
    // All are created before the first is enabled, parents before children. The inactive object is
    // not even created in this sense.
    EXPECT_EQ(TakeStory(), "Parent created; Child created; Parent enabled; Child enabled; ");
    program.Frames(1);
    // Starting waits for the next frame, and all are started before the first update.
    EXPECT_EQ(TakeStory(), "Parent started; Child started; Child updated; ");

    // Hidden is switched off again before a frame has passed, so its start comes only after the
    // parent returns. The others are not started a second time.
    parent.FindChild("Hidden")->SetActive(true);
    EXPECT_EQ(TakeStory(), "Hidden created; Hidden enabled; ");
    parent.SetActive(false);
    EXPECT_EQ(TakeStory(), "Parent disabled; Child disabled; Hidden disabled; ");
    program.Frames(1);
    EXPECT_EQ(TakeStory(), "");
    parent.SetActive(true);
    program.Frames(1);
    EXPECT_EQ(TakeStory(), "Parent enabled; Child enabled; Hidden enabled; Hidden started; Child updated; ");

    const Handle<Teller> child = parent.FindChild("Child")->Get<Teller>();
    // Destruction is put off: the handle stays valid and the child gets one more update. Then all
    // are disabled before the first is destroyed.
    parent.Destroy();
    EXPECT_TRUE(child);
    program.Frames(1);
    EXPECT_EQ(TakeStory(),
        "Child updated; Parent disabled; Child disabled; Hidden disabled; "
        "Parent destroyed; Child destroyed; Hidden destroyed; ");
    EXPECT_FALSE(child);
    // A handle to something destroyed throws when used, rather than reaching freed memory.
    EXPECT_THROW(child->Ring(), NullReference);
}

TEST(Scene, HiddenCopyIsCreatedButNotEnabledAndPointsIntoItself)
{
    test::Program program;
    Object& original = program.Add(kFamily);
    program.Frames(1);
    TakeStory();
    Object& copy = Instantiate(original, program.Runtime.Root(), Start::Hidden);
    EXPECT_EQ(TakeStory(), "Parent created; Child created; ");
    const Teller* teller = copy.Get<Teller>();
    // References within the original must point to their counterparts in the copy; the third of
    // Others was / and so is the copy itself.
    EXPECT_EQ(teller->Friend, Handle<Teller>(copy.FindChild("Child")->Get<Teller>()));
    EXPECT_EQ(teller->Others[2], Handle<Object>(&copy));
    copy.SetActive(true);
    EXPECT_EQ(TakeStory(), "Parent enabled; Child enabled; ");
    // Hidden answers although it has not been activated: operations do not depend on that.
    copy.FindChild("Child")->Get<Teller>()->OnRing();
    EXPECT_EQ(TakeStory(), "Parent rang 3; Hidden rang; ");
}

TEST(Scene, RequestsReachEveryFittingComponentOnTheWayUp)
{
    test::Program program;
    Object& child = *program.Add(kFamily).FindChild("Child");
    TakeStory();
    // The search begins at the object itself. Every component on the way that can take the
    // argument is called, not just the first.
    EXPECT_TRUE(child.SendUpwards("Ring", 2));
    // No Ring takes a string, so the one without arguments is called instead.
    EXPECT_TRUE(child.SendUpwards("Ring", std::string("no number")));
    EXPECT_FALSE(child.SendUpwards("Knock"));
    EXPECT_EQ(TakeStory(), "Child rang 2; Parent rang 2; Child rang; Parent rang; ");
    EXPECT_TRUE(program.Log.TakeErrors().empty());
    // An unanswered request is an error only if an answer was required.
    child.SendUpwards("Knock", Receiver::Required);
    EXPECT_EQ(program.Log.TakeErrors().size(), 1u);
}

TEST(Scene, CallbacksMayTurnTheSceneUpsideDown)
{
    // Changes the tree from inside the callbacks that walk it: it switches off its parent, adds a
    // sibling there, destroys itself and puts a copy below itself when disabled.
    struct Rebel : Component {
        void Enabled() override
        {
            GetObject().Parent()->SetActive(false);
            GetObject().Parent()->AddChild("Late").AddComponent<Teller>();
            GetObject().Destroy();
        }
        void Disabled() override { Instantiate(GetObject(), GetObject(), Start::Active); }
        void Update(float) override { throw Error("never reached"); }
        // A local class may not have static data members, so the table lives in a function and is
        // passed to AddComponent by hand.
        static const engine::Table& Table()
        {
            static const engine::Table table = Describe<Rebel, Component>("Rebel");
            return table;
        }
    };
    test::Program program;
    Object& parent = program.Runtime.Root().AddChild("Parent");
    parent.AddChild("Rebel").AddComponent(Rebel::Table());
    program.Frames(2);
    EXPECT_FALSE(parent.IsActive());
    EXPECT_EQ(parent.FindChild("Rebel"), nullptr);
    // Late was added under an inactive parent and becomes active along with it.
    parent.SetActive(true);
    program.Frames(2);
    EXPECT_TRUE(parent.FindChild("Late")->Get<Teller>()->IsActiveAndEnabled());
}

TEST(Scene, PoseIsKeptOrFollowsTheParent)
{
    test::Program program;
    Object& root = program.Add(
        "Root\n    A at=\"10 0 0\" turned=\"0 90 0\" scale=2\n        B at=\"0 0 3\"\n    C at=\"0 5 0\"\n");
    Object& b = *root.FindChild("A/B");
    const auto near = [](const glm::vec3& a, const glm::vec3& b) { return glm::distance(a, b) < 1e-4f; };
    // The local 3 is doubled by the parent's scale, so 10 + 6 = 16.
    EXPECT_TRUE(near(b.Transform().Position(), {16, 0, 0})); // turned by 90 it looks along +x
    const uint32_t version = b.Transform().Version();
    b.SetParent(*root.FindChild("C"), Keep::WorldPose);
    EXPECT_TRUE(near(b.Transform().Position(), {16, 0, 0}));
    EXPECT_TRUE(near(b.Transform().Forward(), {1, 0, 0}));
    // Without Keep the local pose stays and the world pose follows the new parent. The local
    // position is still the one from under C: 16, 0 - 5, 0.
    b.SetParent(*root.FindChild("A"));
    EXPECT_TRUE(near(b.Transform().LocalPosition(), {16, -5, 0}));
    EXPECT_NE(b.Transform().Version(), version);
    b.Transform().SetPosition({1, 2, 3});
    // The target is 10 behind along z, so the world direction is -z, whatever the turn and scale
    // of A.
    b.Transform().LookAt({1, 2, -7});
    EXPECT_TRUE(near(b.Transform().Position(), {1, 2, 3}));
    EXPECT_TRUE(near(b.Transform().Forward(), {0, 0, -1}));
    // Angles must read back as they were set, even at a pitch of 90, where turns about two axes
    // coincide and many triples describe the same pose.
    for (const glm::vec3& angles : {glm::vec3(46.3f, 90, 0), glm::vec3(-20, 170, 35), glm::vec3(90, 30, 0)}) {
        b.Transform().SetLocalAngles(angles);
        EXPECT_TRUE(near(b.Transform().LocalAngles(), angles)) << b.Transform().LocalAngles().y;
    }
}

TEST(Scene, ScenesStandBesideEachOtherAndWhatPersistsOutlivesItsOwn)
{
    test::Program program;
    engine::Runtime& runtime = program.Runtime;
    Object& first =
        runtime.LoadScene(*Prefab::Parse("First\n    Captain at=\"1 2 3\"\n        + Teller\n    Bench\n"));
    runtime.LoadScene(*Prefab::Parse("Second\n    Crowd\n"));
    TakeStory();
    // Takes Captain out of the first scene, so this has to come before the unloading.
    runtime.Persist(*runtime.FindObject("Captain"));
    runtime.UnloadScene(first);
    program.Frames(1);
    // Neither disabled nor destroyed is told: the object itself survived, it was not made anew.
    EXPECT_EQ(TakeStory(), "Captain started; ");
    EXPECT_EQ(runtime.FindObject("Captain")->Transform().Position(), glm::vec3(1, 2, 3));
    EXPECT_FALSE(runtime.FindObject("Bench"));
    EXPECT_TRUE(runtime.FindObject("Crowd"));
}

TEST(Prefabs, MistakesAreToldWithFileAndLine)
{
    const struct {
        const char* text;
        const char* message;
    } cases[] = {
        {"A\n    + Nothing", "text:2: there is no component 'Nothing'"},
        {"A\n    + Teller Friendly=B", "text:2: Teller has no field 'Friendly'"},
        {"A\n    + Teller\n        Friend=B/C", "text:3: Friend: there is no object"},
        {"A\n    + Teller Friend=B\n    B", "text:2: Friend: nothing on 'B'"},
        {"A\n    + Teller Loud=maybe", "text:2: Loud='maybe' is no value that fits"},
        {"A\n    + Teller OnRing=.:Teller.Sing", "text:2: Teller has no operation 'Sing'"},
        {"A\n    + Teller OnRing=.:Teller.Ring(loud)", "text:2: Teller.Ring does not take 'loud'"},
        {"A\n    + Teller\n        B", "text:3: 'B' should be a field"},
        {"A\n    +Teller", "text:2: a component needs a blank"},
        {"A\n    B tag=\"x", "text:2: a quote or bracket is not closed"},
        {"A\n    B inactive=false", "text:2: 'inactive=' means nothing"},
        {"A\n        B\n    C", "text:3: it is indented like no line above"},
        {"A\n\tB", "text:2: a tab"},
        {"A\n    B < ui/Missing", "text:2: there is no prefab or model 'ui/Missing'"},
        {"A\n    B loud", "text:2: 'loud' means nothing"},
        {"A\nB", "text:2: only one object"},
        {"A\n    B\n    B\n    + Teller Friend=@B", "text:4: 2 objects are called 'B'"},
    };
    for (const auto& c : cases) {
        try {
            Prefab::Parse(c.text);
            // Does not end the test, so the remaining cases are still tried.
            ADD_FAILURE() << c.text << " was accepted";
        } catch (const PrefabError& error) {
            // Only part of the message is compared, so it may say more than the table does.
            EXPECT_NE(std::string(error.what()).find(c.message), std::string::npos) << error.what();
        }
    }
}

}
