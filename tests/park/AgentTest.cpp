#include "animation/AnimationRepository.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/movement/Animator.h"
#include "park/InstanceManager.h"
#include "park/agents/AnimationModule.h"
#include "park/agents/BehaviourJobs.h"
#include "park/agents/ColorSchemeModule.h"
#include "park/entities/FactoryManager.h"
#include "park_view/entities/MeshRenderModule.h"
#include "resources/ManifestLoader.h"
#include "resources/PrefabRepository.h"
#include "support/Game.h"

#include <algorithm>

namespace park {
namespace {

using engine::MakeRef;

// The running game, with footballers who stand on the grounds outside any match.
class Agents : public testing::Test {
protected:
    Agents()
    {
        game.Get<resources::PrefabRepository>()->Add("Figure",
            engine::Prefab::Parse(
                "Figure < models/footballer + Animator Machine=footballer + VisitorAnimatorController"));
        game.Get<resources::IManifestLoader>()->LoadManifest(R"(<manifest><gameobjects>
            <gameobject id="seen" type="simpleobject"><component type="agent" skin="Figure" animationBundleId="footballer"/></gameobject>
            <gameobject id="unseen" type="simpleobject"><component type="agent" skin="None" animationBundleId="footballer"/></gameobject>
            </gameobjects><animations><actor name="footballer">
            <state name="default"><animation name="without_clip" StopFrame="5"/></state>
            </actor></animations></manifest>)");
    }

    engine::Ref<world::GameEntity> Add(const std::string& id)
    {
        const auto entity = game.Get<IFactoryManager>()->GetFactory<SimpleEntityFactory>()->CreateEntity(
            id, world::LAYER_AGENT);
        AddAgentModules(*entity, game.Get<core::IMessageBus>());
        entity->AddModule(MakeRef<ColorSchemeModule>());
        Entities().AddEntity(entity);
        return entity;
    }
    world::IEntityManager& Entities() { return *game.Get<IInstanceManager>()->Current().EntityManager; }

    static engine::Animator& AnimatorOf(const world::GameEntity& entity)
    {
        return *park_view::ModelOf(entity)->Get<engine::Animator>();
    }

    test::LocalGame game;
};

TEST_F(Agents, AFootballerRunsPassesCheersAndReturnsToRest)
{
    const auto entity = Add("seen");
    const auto agent = entity->GetModule<AgentModule>();
    const auto shown = [&](int frames) {
        game.Frames(frames);
        return AnimatorOf(*entity).CurrentClip()->Name;
    };
    const auto clip = [](const std::string& name) {
        return engine::Clip::Load("models/footballer#" + name)->Name;
    };
    EXPECT_EQ(shown(2), clip("idle"));

    entity->GetModule<VisitorMotionModule>()->Override(0, 1);
    EXPECT_EQ(shown(30), clip("run"));
    entity->GetModule<VisitorMotionModule>()->Override(0, 0);

    agent->AddBehaviourJob(MakeRef<ChangeVisualStateJob>("ready"));
    agent->AddBehaviourJob(MakeRef<SpecialAnimationJob>("ready_pass", "cheer", nullptr, Begin::Immediately));
    EXPECT_EQ(shown(10), clip("ready_pass"));
    EXPECT_EQ(shown(200), clip("cheer"));

    agent->AddBehaviourJob(MakeRef<ChangeVisualStateJob>("default"));
    EXPECT_EQ(shown(30), clip("idle"));
    EXPECT_TRUE(agent->IsIdle());
}

TEST_F(Agents, AnimationsLastEquallyLongAtAnyFrameRateWithAndWithoutAModel)
{
    // Counts the steps until it is cancelled.
    struct Stopwatch : IBehaviourJob {
        int Steps = 0;
        void Update(world::GameEntity&, IAgentController&, float) override { ++Steps; }
        bool IsDone(world::GameEntity&, IAgentController&) override { return DoneForced; }
    };
    for (const char* id : {"seen", "unseen"}) {
        for (const int framesPerSecond : {20, 144}) {
            const auto stopwatch = MakeRef<Stopwatch>();
            const auto entity = Add(id);
            entity->GetModule<AgentModule>()->AddBehaviourJob(stopwatch);
            entity->GetModule<AnimationModule>()->PlaySpecialAnimation(
                "catch_F_success", [=](auto) { stopwatch->DoneForced = true; }, Begin::InTurn);
            game.Frames(2 * framesPerSecond, 1.0 / framesPerSecond);
            EXPECT_EQ(stopwatch->Steps, 2 * 26 + 2) << id << " at " << framesPerSecond;
        }
    }
    EXPECT_EQ(
        std::ranges::count(game.Log.Entries(), "the model None is missing", &engine::LogEntry::Text), 1);
}

TEST_F(Agents, EveryJobEndsAndReportsOnceWhateverIsMissing)
{
    int callbacks = 0, finished = 0;
    const auto count = [&] { ++callbacks; };
    const auto token =
        game.Get<core::IMessageBus>()->Subscribe<AllJobsFinishedMessage>([&](auto&) { ++finished; });
    const auto agent = Add("seen")->GetModule<AgentModule>();
    const std::vector<AgentModule::Job> jobs{
        MakeRef<SpecialAnimationJob>("unknown", count, Begin::InTurn),
        MakeRef<SpecialAnimationJob>("unknown", count, Begin::InTurn),
        MakeRef<SpecialAnimationJob>("without_clip", count, Begin::InTurn),
        MakeRef<ChangeVisualStateJob>("nowhere"),
        MakeRef<ChangeStateJob>("nowhere"),
        MakeRef<LoopAnimationJob>("unknown"),
        MakeRef<WaitForSecondsJob>(0.1f, count),
    };
    for (const AgentModule::Job& job : jobs)
        agent->AddBehaviourJob(job);
    game.Frames(50);

    EXPECT_TRUE(agent->IsIdle());
    EXPECT_EQ(callbacks, 4);
    EXPECT_EQ(finished, 1);
    const auto isAboutUnknown = [](auto& entry) { return entry.Text.starts_with("Animation 'unknown'"); };
    EXPECT_EQ(std::ranges::count_if(game.Log.Entries(), isAboutUnknown), 1);
}

TEST_F(Agents, AGroupKeepsTheRendererAwayAndAResetIsSilent)
{
    int callbacks = 0;
    const auto entity = Add("seen");
    const auto agent = entity->GetModule<AgentModule>();
    const auto tackle = [&] {
        agent->AddBehaviourJob(MakeRef<SpecialAnimationJob>(
            "attack_win_var01", [&] { ++callbacks; }, Begin::InTurn));
    };
    {
        AgentGroup match({entity.Get()});
        tackle();
        game.Frames(5);
        EXPECT_FALSE(agent->HasActiveJob());
        match.Step();
        EXPECT_TRUE(agent->HasActiveJob());

        agent->DropJobs();
        entity->GetModule<AnimationModule>()->Reset();
        for (int step = 0; step < 200; ++step)
            match.Step();
        EXPECT_EQ(callbacks, 0);
    }
    tackle();
    game.Frames(5);
    const engine::Handle<engine::Object> model = park_view::ModelOf(*entity);
    Entities().RemoveEntity(entity.Get());
    game.Frames(1);
    EXPECT_EQ(callbacks, 1);
    EXPECT_FALSE(model);
}

TEST_F(Agents, EachFigureHasHisOwnColours)
{
    const engine::Colour red{1, 0, 0, 1}, blue{0, 0, 1, 1};
    const auto early = Add("seen"), late = Add("seen");
    early->GetModule<ColorSchemeModule>()->SetColor(ColorPart::Shirt, red);
    game.Frames(1);
    late->GetModule<ColorSchemeModule>()->SetColor(ColorPart::Shirt, blue);

    const auto shirtOf = [](const world::GameEntity& entity) {
        return park_view::ModelOf(entity)
            ->GetBelow<engine::SkinnedMeshRenderer>()
            ->Material->Colours["_ColorShirt"];
    };
    EXPECT_EQ(shirtOf(*early), red);
    EXPECT_EQ(shirtOf(*late), blue);
}

TEST(VisitorAnimatorState, EasesTowardsItsTargetAndNeverPassesIt)
{
    const VisitorAnimatorState target{2, -1};
    const auto after = [&](double seconds) {
        const auto state = VisitorAnimatorState::Towards({0, 1}, target, 6, engine::Fixed(seconds));
        return std::pair(static_cast<float>(state.Velocity), static_cast<float>(state.Direction));
    };
    EXPECT_NEAR(after(0.02).first, 0.24, 1e-6);
    EXPECT_NEAR(after(0.02).second, 0.76, 1e-6);
    EXPECT_EQ(after(0.2), std::pair(2.f, -1.f));
}

TEST(FootballerAnimations, LastAsLongAsTheirClips)
{
    test::LocalGame game;
    const auto repository = game.Get<animation::AnimationRepository>();
    const auto footballer = repository->GetConfig("footballer");
    ASSERT_FALSE(footballer->States.empty());
    for (const auto& state : footballer->States) {
        for (const auto& animation : state.Animations) {
            const auto& clip = repository->GetAnimation(*footballer, animation);
            ASSERT_TRUE(clip) << animation.Name;
            EXPECT_NEAR(clip->Length, animation.StopFrame * animation::kStepsPerFrame * kStepSeconds, 0.01)
                << animation.Name;
        }
    }
}

}
}
