/*
 * Runs the sample scene and reads the animation off the models themselves: angles, scales, colours
 * and texture offsets of single parts. The constructor clears the visitors away and lets the scene
 * settle, so what moves afterwards is either set off by the test or moves by itself. Things are
 * found by their tile through the builder, and their parts by a path within the model.
 */
#include "engine/draw/MeshRenderer.h"
#include "park/agents/AnimationModule.h"
#include "park/agents/Attachments.h"
#include "park/entities/SoundModule.h"
#include "park_view/entities/MeshRenderModule.h"
#include "resources/ManifestLoader.h"
#include "support/Builder.h"
#include "support/Sounds.h"
#include "world/GameEntity.h"
#include "world/GameEntityComponent.h"

#include <fmt/format.h>
#include <glm/gtc/quaternion.hpp>

#include <set>

namespace park {
namespace {

using engine::MakeRef;

// The sample of the developers' scene, without its visitors.
class AnimatedGrounds : public testing::Test {
protected:
    AnimatedGrounds()
    {
        // A visitor left in the scene could open the gate at a moment that the tests do not
        // control.
        builder.Entities().RemoveEntities(builder.Entities().GetEntitiesOfRendererLayer(world::LAYER_AGENT));
        builder.Game.Frames(25, 0.1);
    }

    engine::Object& Part(int x, int y, const std::string& path)
    {
        return *engine::Handle(park_view::ModelOf(*builder.At(x, y))->FindChild(path));
    }

    // It is declared before the builder and therefore destroyed after it, because the gate's sound
    // module goes on using it as long as the scene exists.
    test::HeardSounds sounds;
    test::Builder builder;
};

TEST_F(AnimatedGrounds, TheGateOpensForAVisitorSoundsOnceAndClosesBehindHim)
{
    world::GameEntity& gate = *builder.At(28, 18);
    // The gate's own sound module gives way to one that reports to the list of heard sounds.
    gate.RemoveModules<SoundModule>();
    gate.AddModule(MakeRef<SoundModule>(sounds));
    const auto opening = [&] {
        // This is the size of the turn whatever its axis, so the test does not depend on the
        // direction in which the wing swings.
        return glm::degrees(glm::angle(Part(28, 18, "gate/wing_right").Transform().LocalRotation()));
    };
    EXPECT_NEAR(opening(), 0, 1);

    const auto agent = MakeRef<world::GameEntity>();
    agent->AddModule(MakeRef<AgentModule>(builder.Game.Get<core::IMessageBus>()));
    // The gate is to react to a body in its way, so the visitor needs a collider, and the
    // component that leads from the collider to an entity with an agent module.
    engine::Object& visitor = builder.Game.Add("Visitor at=\"30 1 21\" + BoxCollider + GameEntityComponent");
    visitor.Get<world::GameEntityComponent>()->SetGameEntity(agent.Get());
    builder.Game.Frames(8);
    // The wing has to be caught on its way; a gate that jumped open would fail here.
    EXPECT_GT(opening(), 5);
    EXPECT_LT(opening(), 80);
    builder.Game.Frames(10, 0.05);
    // For 2.5 seconds the gate must stand still at its full angle, neither closing nor starting
    // again while the visitor is there.
    for (int frame = 0; frame < 50; ++frame) {
        builder.Game.Frames(1, 0.05);
        ASSERT_NEAR(opening(), 88, 1) << frame;
    }

    visitor.Destroy();
    builder.Game.Frames(40, 0.05);
    EXPECT_NEAR(opening(), 0, 1);
    // One entry for the whole visit shows that neither the waiting nor the closing made another
    // sound.
    EXPECT_EQ(sounds.Played, std::vector<std::string>{"open"});
}

TEST_F(AnimatedGrounds, FlagLampAndWaterMoveUnaskedAndSignAndStatueAreComplete)
{
    const auto look = [&](int x, int y, const std::string& path) -> engine::Material& {
        return *Part(x, y, path).Get<engine::MeshRenderer>()->Material;
    };
    std::set<float> cloth, lamp, water;
    for (int moment = 0; moment < 6; ++moment) {
        // Each moment lies 7 * 0.07 = 0.49 seconds after the last one.
        builder.Game.Frames(7, 0.07);
        cloth.insert(Part(26, 19, "flag/cloth").Transform().LocalRotation().y);
        lamp.insert(look(24, 48, "kiosk/lamp").Colours["_ColorLamp"].B);
        water.insert(look(29, 48, "fountain/water").TextureOffset.y);
    }
    // Four different values out of six prove movement and leave room for a cycle that returns to a
    // value.
    EXPECT_GE(std::min({cloth.size(), lamp.size(), water.size()}), 4u);

    const engine::Texture& sign = *look(24, 48, "kiosk/sign").Texture;
    // The middle of the sign differs from its corner, so something has been drawn on it.
    EXPECT_NE(sign.Pixels()[sign.Height() / 2 * sign.Width() + sign.Width() / 2], sign.Pixels()[0]);
    const auto* const statue = builder.Game.Runtime.Root().GetBelow<AttachmentController>();
    EXPECT_EQ(statue->AttachedAssetIds(), std::vector<std::string>{"GoldenBall"});
    for (const engine::LogEntry& entry : builder.Game.Log.Entries())
        EXPECT_NE(entry.Kind, engine::LogKind::Warning) << entry.Text;
}

TEST_F(AnimatedGrounds, TheGateShowsTheClipsThatAManifestDelivers)
{
    // Every resource is a gate that opens further than the last one.
    struct Delivery : resources::IResourceLoader {
        void LoadResource(const engine::Ref<resources::ResourceDefinition>& def) override
        {
            // Both keys of the clip have the same angle, so it does not matter which moment is
            // shown. The first resource gives 10 degrees, the next 20 and the third 30, which
            // tells the clips apart.
            const std::string clip = fmt::format("@wing_right:angles.y  0 {0}, 1 {0}", Angle += 10);
            def->typeHandler->Handle(*def, {{"opening", clip}}, resources::Source::Collection);
        }
        int Angle = 0;
    } delivery;
    builder.Game.Get<resources::IResourceManager>()->AddResourceLoader("test", delivery);
    animation::AutoAnimationController& gate = builder.At(28, 18)->GetModule<AnimationModule>()->AAC();
    // The rows are three ways to name the same clips: by the name of a bundle, by a base beside
    // another name, and by a path.
    for (const std::string row : {R"(name="gate_spring" assetbundle="true")",
             R"(name="spring" base="gate" assetbundle="true")", R"(url="clips/gate/opening")"}) {
        builder.Game.Get<resources::IManifestLoader>()->LoadManifest("<manifest><resources><resource " + row
            + R"( loader="test" type="animations" preload="true"/></resources></manifest>)");
        // The gate has already played the opening of the row before, so it is reset before it
        // plays again.
        gate.Reset();
        gate.PlayAnimation("opening", nullptr, animation::Begin::Immediately);
        builder.Game.Frames(10);
        EXPECT_NEAR(Part(28, 18, "gate/wing_right").Transform().LocalAngles().y, delivery.Angle, 1) << row;
    }
}

TEST_F(AnimatedGrounds, AFigureHoldsAPropAtThePointThatIsNamed)
{
    // The prop names its point by the AttachmentId, not by the name of the object. The second
    // point is there to show that it stays empty.
    engine::Object& figure =
        builder.Game.Add(R"(Figure + CutsceneAttachmentComponent Props=["GoldenBall head"]
    Head + AttachmentController AttachmentId=head
    Hand + AttachmentController AttachmentId=hand)");
    builder.Game.Frames(2);
    const auto held = [&](const char* part) {
        return figure.FindChild(part)->Get<AttachmentController>()->AttachedAssetIds().size();
    };
    EXPECT_EQ(held("Head"), 1u);
    EXPECT_EQ(held("Hand"), 0u);
    figure.SendUpwards("DetachAll");
    EXPECT_EQ(held("Head"), 0u);
}

TEST_F(AnimatedGrounds, SettingTheRenderStateAgainReplaysItsAnimation)
{
    world::GameEntity& kiosk = *builder.At(24, 48);
    const auto renderer = engine::RefCast<park_view::MeshRenderModule>(kiosk.Renderer());
    const animation::AnimationPlayer& player = kiosk.GetModule<AnimationModule>()->AAC().Player();
    renderer->AddStateInfo({.RenderState = "busy", .Animation = "serve"});
    renderer->SetState("busy");
    builder.Game.Frames(30);
    EXPECT_LT(Part(24, 48, "kiosk/hatch").Transform().LocalScale().y, 0.5f)
        << "the model without a state stands in";
    // The clip must be well under way here, or the later check for a frame below 1 would prove
    // nothing.
    EXPECT_GT(player.CurrentFrame(), 10);
    // The state does not change, yet the clip has to start over; without that it would be past
    // frame 10 two frames later.
    renderer->SetState("busy");
    builder.Game.Frames(2);
    EXPECT_LT(player.CurrentFrame(), 1);
}

}
}
