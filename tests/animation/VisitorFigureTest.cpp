/*
 * Runs visitors and a kiosk in a whole game and checks their merged meshes, their props, the cap
 * and the timing of animation events. The constructor loads a manifest made for the test and puts
 * the kiosk into the park. Add() then brings in a visitor with the modules he needs, and Order()
 * queues the two jobs through which a cup comes and goes. Tests let frames pass and look at the
 * result in the object tree, mostly through Props(), which counts the props there.
 */
#include "animation/actors/SkinnedMerge.h"
#include "animation/events/AnimationEventHandler.h"
#include "park/InstanceManager.h"
#include "park/agents/AttachmentModule.h"
#include "park/agents/BehaviourJobs.h"
#include "park/agents/SlaveAnimationJob.h"
#include "park/entities/AnimatedObject.h"
#include "park/entities/FactoryManager.h"
#include "park/walking/WalkerModule.h"
#include "resources/GameObjectPool.h"
#include "resources/ManifestLoader.h"
#include "support/Game.h"

#include <algorithm>
#include <set>

namespace park {
namespace {

using engine::MakeRef;
using Entity = engine::Ref<world::GameEntity>;

// The running game, with visitors who have no behaviours and a kiosk that has no model.
class VisitorFigures : public testing::Test {
protected:
    VisitorFigures()
    {
        std::string objects = R"(<gameobject id="stall" type="simpleobject">
            <component type="animatedobject" skin="None" animationBundleId="kiosk"/></gameobject>)";
        // The skin's name serves as the object's id too, so Add() needs only the one string.
        // "None" gives a visitor without a model.
        for (const std::string skin : {"VisitorMan", "VisitorWoman", "VisitorBoy", "VisitorGirl", "None"})
            objects += "<gameobject id='" + skin + "' type='simpleobject'><component type='agent' skin='"
                + skin + "' resourcepack='visitors' animationBundleId='visitor'/></gameobject>";
        game.Get<resources::IManifestLoader>()->LoadManifest(
            "<manifest><gameobjects>" + objects + "</gameobjects></manifest>");
        kiosk = Create("stall", world::LAYER_GAME_OBJECT);
        AddAnimatedObjectModules(*kiosk);
        Grounds().EntityManager->AddEntity(kiosk);
    }

    Instance& Grounds() { return game.Get<IInstanceManager>()->Current(); }
    Entity Create(const std::string& id, const std::string& layer)
    {
        return game.Get<IFactoryManager>()->GetFactory<SimpleEntityFactory>()->CreateEntity(id, layer);
    }
    Entity Add(const std::string& skin)
    {
        const Entity visitor = Create(skin, world::LAYER_AGENT);
        // The modules are added before the entity enters the park, and three frames then let the
        // figure be set up before a test looks at it.
        AddAgentModules(*visitor, game.Get<core::IMessageBus>());
        visitor->AddModule(MakeRef<WalkerModule>(*Grounds().PathManager));
        visitor->AddModule(
            MakeRef<AttachmentModule>(game.Get<resources::IGameObjectPool>(), game.Get<core::IMessageBus>()));
        Grounds().EntityManager->AddEntity(visitor);
        game.Frames(3);
        return visitor;
    }
    void Order(const Entity& visitor)
    {
        AgentModule& agent = *visitor->GetModule<AgentModule>();
        // The second job waits in the agent's queue until the first, which follows the kiosk, has
        // ended.
        agent.AddBehaviourJob(MakeRef<SlaveAnimationJob>(
            "serve", &kiosk->GetModule<AnimationModule>()->AAC(), nullptr, Begin::InTurn));
        agent.AddBehaviourJob(MakeRef<SpecialAnimationJob>("drink", "default", nullptr, Begin::InTurn));
    }
    std::vector<AttachmentTarget*> Props()
    {
        // Inactive objects count as well, so a prop that is merely hidden does not pass for one
        // that is gone.
        return game.Runtime.Root().GetAllBelow<AttachmentTarget>(engine::Inactive::Include);
    }

    test::LocalGame game;
    Entity kiosk;
};

TEST_F(VisitorFigures, TwentyDifferInPartsAndColoursAndEachIsOneMesh)
{
    std::set<size_t> shapes;
    std::set<float> colours;
    for (int i = 0; i < 5; ++i) {
        for (const char* skin : {"VisitorMan", "VisitorWoman", "VisitorBoy", "VisitorGirl"}) {
            const auto parts = park_view::ModelOf(*Add(skin))
                                   ->GetAllBelow<engine::SkinnedMeshRenderer>(engine::Inactive::Skip);
            // One renderer per figure shows that its parts were merged. It also makes parts[0]
            // valid below.
            ASSERT_EQ(parts.size(), 1u) << skin;
            shapes.insert(parts[0]->Mesh->Vertices.size());
            float sum = 0;
            // The factor 3 makes the order of the parts count: greens of 0.2 and 0.5 give 1.1, the
            // other way round 1.7. Equal colours on different parts thus rarely look alike.
            for (const std::string& name : parts[0]->Mesh->Parts)
                sum = 3 * sum + parts[0]->Material->Colours[name].G;
            colours.insert(sum);
        }
    }
    // Looks are drawn from a limited choice, so some of the twenty may coincide. Up to three
    // repeats of a colouring are allowed.
    EXPECT_GE(shapes.size(), 5u);
    EXPECT_GE(colours.size(), 17u);
}

TEST_F(VisitorFigures, TheCupComesAtItsFrameStaysInTheHandTiltsAndGoes)
{
    const Entity visitor = Add("VisitorWoman");
    Order(visitor);
    game.Frames(43);
    EXPECT_TRUE(Props().empty());
    game.Frames(3);
    ASSERT_EQ(Props().size(), 1u);
    // A handle turns false once its object is destroyed, so the cup can still be asked about at
    // the end, when a plain reference would dangle.
    const engine::Handle<engine::Object> cup = &Props()[0]->GetObject();
    const glm::vec3 taken = cup->Transform().Position();

    game.Frames(95);
    const auto hand = visitor->GetModule<AttachmentModule>()->GetAttachmentPosition("hand");
    EXPECT_LT(glm::distance(cup->Transform().Position(), hand->Transform().Position()), 1e-3);
    EXPECT_GT(cup->Transform().Position().y, taken.y + 0.1f);
    // The w of a rotation is the cosine of half its angle, so a value below 0.99 means a tilt of
    // more than about 16 degrees.
    EXPECT_LT(cup->FindChild("Model")->Transform().LocalRotation().w, 0.99f);

    game.Frames(100);
    EXPECT_FALSE(cup);
    EXPECT_TRUE(visitor->GetModule<AgentModule>()->IsIdle());
}

TEST_F(VisitorFigures, NoCupIsLeftWhateverHappensInTheMiddle)
{
    // Leaving the state by a transition, leaving it at once and vanishing from the park are three
    // different ways to miss the event that would take the cup away.
    const std::function<void(const Entity&)> mishaps[] = {
        [](const Entity& visitor) { visitor->GetModule<AnimationModule>()->SetVisualState("default"); },
        [](const Entity& visitor) {
            visitor->GetModule<AnimationModule>()->SetVisualState("default", nullptr, Transition::Skip);
        },
        [&](const Entity& visitor) { Grounds().EntityManager->RemoveEntity(visitor.Get()); }};
    for (const auto& mishap : mishaps) {
        // Both moments lie between steps 43 and 205, where the test of the frame rates below
        // expects the two events, so the cup is in use at each.
        for (const int steps : {60, 120}) {
            const Entity visitor = Add("VisitorBoy");
            Order(visitor);
            game.Frames(steps);
            // This also proves that the rounds before left no cup behind.
            ASSERT_EQ(Props().size(), 1u);
            // Jobs that still wait are dropped first, so that none of them can clear the cup away
            // in place of the mishap.
            visitor->GetModule<AgentModule>()->CancelPendingJobs();
            mishap(visitor);
            game.Frames(180);
            EXPECT_TRUE(Props().empty()) << steps << " " << &mishap - mishaps;
        }
    }
}

TEST_F(VisitorFigures, APropThatFindsNoPlaceGoesBack)
{
    const auto hands = Add("VisitorMan")->GetModule<AttachmentModule>();
    // Without a position the cup goes to the hand. That is why the next call finds the hand taken,
    // and why Detach() later finds this cup there.
    const auto cup = hands->Attach("Cup");
    EXPECT_FALSE(hands->Attach("Cup", "hand"));
    EXPECT_FALSE(hands->Attach("Cup", "tail"));
    EXPECT_FALSE(hands->Attach("../Visitors/Cup"));
    EXPECT_TRUE(hands->Attach("Cup", "head"));
    EXPECT_EQ(hands->Detach("Cup", "hand", Detached::Kept), cup);
    hands->DetachAll();
    game.Frames(1);
    // The cup that was kept is the only one left. Those that found no place and the one on the
    // head are gone from the tree, even as inactive objects.
    EXPECT_EQ(Props().size(), 1u);
    EXPECT_TRUE(cup->IsActive());
}

TEST_F(VisitorFigures, TheCapComesOffAndOnAndTheModulesListenersHearOfIt)
{
    const Entity visitor = Add("VisitorMan");
    const auto animations = visitor->GetModule<AnimationModule>();
    std::string heard;
    const auto listener = MakeRef<std::function<void(const AnimationModule::EventData&)>>(
        [&](const auto& data) { heard += data.at("OverrideSourceID") + " "; });
    animations->RegisterEventListener("visibility", listener);
    // The same listener may not be registered twice for one event.
    EXPECT_THROW(animations->RegisterEventListener("visibility", listener), engine::Error);
    const engine::Object& cap =
        *park_view::ModelOf(*visitor)->FindChild("Figure/visitor/hips/spine/chest/head/cap_on_head/cap");

    animations->PlayAnimation("applaud", "sitting", Begin::InTurn);
    game.Frames(40);
    EXPECT_FALSE(cap.IsActiveSelf());
    animations->UnRegisterEventListener("visibility", listener);
    game.Frames(230);
    EXPECT_TRUE(cap.IsActiveSelf());
    // Both names were heard while the cap came off. The listener was removed before it went back
    // on, so that change adds nothing.
    EXPECT_EQ(heard, "cap held_cap ");
    EXPECT_EQ(animations->AAC().CurrentStateName(), "sitting");

    // The event goes straight to the handler, twice. It must leave the cap alone and be logged the
    // first time only.
    for (int time = 0; time < 2; ++time)
        park_view::ModelOf(*visitor)->Get<animation::AnimationEventHandler>()->OnAnimationEvent(
            {"odd", 0, "visibility", {}, {{"OverrideSourceID", "cap"}, {"IsVisible", "0"}}});
    EXPECT_TRUE(cap.IsActiveSelf());
    EXPECT_EQ(std::ranges::count_if(game.Log.Entries(),
                  [](auto& entry) { return entry.Text.find("'odd'") != entry.Text.npos; }),
        1);
}

TEST_F(VisitorFigures, EventsFireInTheSameStepsAtAnyFrameRateAndWithoutAModel)
{
    // Notes the count of animation steps at each event. Frames would not do, since their number in
    // five seconds differs with the frame rate.
    struct Diary : world::Module, IAnimationStepListener, animation::IAnimationEventListener {
        int Step = 0;
        std::vector<int> Steps;
        void OnAnimationStep() override { ++Step; }
        void OnAnimationEvent(const animation::AnimationEventConfig&) override { Steps.push_back(Step); }
    };
    for (const char* skin : {"VisitorGirl", "None"}) {
        for (const int framesPerSecond : {20, 144}) {
            // Add() is not used here, because its three frames would pass before the order and
            // shift the expected steps.
            const Entity visitor = Create(skin, world::LAYER_AGENT);
            const auto diary = MakeRef<Diary>();
            AddAgentModules(*visitor, game.Get<core::IMessageBus>());
            visitor->AddModule(MakeRef<WalkerModule>(*Grounds().PathManager));
            visitor->AddModule(diary);
            visitor->GetModule<AnimationModule>()->Events().AnimationEvent.Add(diary.Get());
            Grounds().EntityManager->AddEntity(visitor);
            Order(visitor);
            // Five seconds are 100 frames at 20 per second and 720 at 144. The time passed is
            // equal, so the events must fall on the same steps.
            game.Frames(5 * framesPerSecond, 1.0 / framesPerSecond);
            EXPECT_EQ(diary->Steps, (std::vector{43, 205})) << skin << " at " << framesPerSecond;
        }
    }
}

}
}
