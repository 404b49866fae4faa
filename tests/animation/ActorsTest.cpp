/*
 * Checks how figures are merged, dressed and coloured, and the small tools around them: paths,
 * texture scaling and the restoring of animator parameters. The merge tests compare what would be
 * drawn rather than how the meshes are built, so a merge may reorder bones as it likes. Each test
 * gets a fresh program, adds its objects to it from a line of text and lets frames pass before it
 * looks at them.
 */
#include "animation/AnimParamRestorer.h"
#include "animation/actors/ActorFactory.h"
#include "animation/actors/MeshCombiner.h"
#include "animation/actors/Path.h"
#include "animation/actors/SkinnedMerge.h"
#include "animation/actors/TextureHelpers.h"
#include "support/Program.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace animation {
namespace {

using engine::Pixel;

class Actors : public testing::Test {
protected:
    // The figure plays its clip as soon as it is shown, so its pose depends on the frames that
    // have passed. With these variants it shows six parts, a number on which the merge tests rely.
    engine::Object& AddFigure()
    {
        engine::Object& figure =
            *program.Add("Figure < models/visitor + ClipPlayer Clip=models/visitor#drink PlaysWhenShown=true")
                 .FindChild("visitor");
        ActorFactory::CustomizeVariantWithPartNames(figure, {"beard", "curls", "jeans"});
        return figure;
    }

    // Returns all that the graphics card would make of each corner: its place in the world and its colour.
    static std::vector<std::pair<glm::vec3, std::string>> Drawn(const engine::Object& figure)
    {
        std::vector<std::pair<glm::vec3, std::string>> corners;
        for (const engine::SkinnedMeshRenderer* const part : ShownPartsOf(figure)) {
            std::vector<glm::mat4> joints;
            part->CollectJoints(joints);
            // Going through the indices instead of the vertices makes the list follow the order of
            // drawing, so two meshes compare equal even if their vertices are numbered
            // differently.
            for (const uint32_t index : part->Mesh->Indices) {
                const engine::MeshVertex& vertex = part->Mesh->Vertices[index];
                glm::vec4 place(0);
                // Weights are bytes, where 255 stands for a whole. A corner with the weights 255,
                // 0, 0, 0 follows its first joint alone.
                for (int i = 0; i < 4; ++i)
                    place += joints[vertex.Joints[i]] * glm::vec4(vertex.Position, 1)
                        * (vertex.Weights[i] / 255.f);
                corners.emplace_back(glm::vec3(place), part->Mesh->Parts[vertex.Part]);
            }
        }
        return corners;
    }

    test::Program program;
};

TEST_F(Actors, AMergedFigureInTheMiddleOfAClipIsDrawnAsItsParts)
{
    for (const bool isBaked : {false, true}) {
        engine::Object& figure = AddFigure();
        program.Frames(40);
        // One part lists its bones backwards.
        engine::SkinnedMeshRenderer& odd = *ShownPartsOf(figure).back();
        // The part gets its own copy of the mesh, so that the reversal does not reach others that
        // use the same one. Bones and ToJoint are turned round together, because they belong to
        // each other by index.
        odd.Mesh = engine::MakeRef<engine::Mesh>(engine::Mesh(*odd.Mesh));
        std::ranges::reverse(odd.Bones);
        std::ranges::reverse(odd.Mesh->ToJoint);
        // The picture is taken after the reversal and with no frame between it and the merge;
        // otherwise the clip would move on and the places would differ.
        const auto parts = Drawn(figure);
        if (isBaked) {
            ActorFactory::MeshBake(figure, engine::Material::Load("models/visitor"));
        } else {
            auto& combiner = figure.AddComponent<MeshCombiner>();
            combiner.Combine(nullptr);
            EXPECT_EQ(ShownPartsOf(figure).size(), 6u) << "it waits until the parts are complete";
            // Announcing the set as complete carries out the merge that was asked for before.
            combiner.SetComponentsSet(true);
        }
        ASSERT_EQ(ShownPartsOf(figure).size(), 1u);
        const auto& bones = ShownPartsOf(figure).front()->Bones;
        EXPECT_EQ(bones.size(), 16u);
        EXPECT_EQ(ActorFactory::FindRoot(bones)->Name, "hips");
        // The comparison is exact, with no tolerance: the same corners in the same order, at the
        // same places and with the same colours.
        EXPECT_TRUE(Drawn(figure) == parts);
    }
}

TEST_F(Actors, AMergeBeyondTheLimitsDestroysNothingAndATaggedPartStays)
{
    engine::Object& figure = AddFigure();
    engine::SkinnedMeshRenderer& gaudy = *ShownPartsOf(figure).back();
    gaudy.Mesh = engine::MakeRef<engine::Mesh>(engine::Mesh(*gaudy.Mesh));
    // Fills the copied mesh up to the limit by itself, so that the other five parts push any merge
    // beyond it.
    for (char name = 'a'; gaudy.Mesh->Parts.size() < engine::kMostParts; ++name)
        gaudy.Mesh->Parts.emplace_back(1, name);
    auto& combiner = figure.AddComponent<MeshCombiner>();
    combiner.SetComponentsSet(true);
    EXPECT_THROW(combiner.Combine(nullptr), engine::Error);
    EXPECT_THROW(ActorFactory::MeshBake(figure, nullptr), engine::Error);
    // Parts might be destroyed with a delay, so a frame passes before they are counted.
    program.Frames(1);
    EXPECT_EQ(ShownPartsOf(figure).size(), 6u);

    gaudy.GetObject().Tag = "ignoreMeshCombine";
    combiner.Combine(nullptr);
    // The two are the merged mesh and the tagged part, which no longer counts towards the limit.
    EXPECT_EQ(ShownPartsOf(figure).size(), 2u);
}

TEST_F(Actors, AnEmptySlotIsSkippedAndNoColourIsDrawnFromNone)
{
    // The slot hat has no variants. In top, coat is excluded, which leaves shirt as the sole
    // choice and makes the random pick certain.
    engine::Object& figure =
        program.Add("Figure\n    a_geometry\n        hat\n        top\n            coat\n            shirt");
    EXPECT_EQ(ActorFactory::RandomizeVariants(figure, {"coat"}), std::vector<std::string>{"shirt"});
    EXPECT_FALSE(figure.FindChild("a_geometry/top/coat")->IsActive());
    EXPECT_FALSE(ActorFactory::PickRandom({}));
}

TEST_F(Actors, MaterialsFollowTheirCurves)
{
    // At 2.5 seconds a duration of 2 is a quarter into its second round. Repeating gives 0.25,
    // Ping runs back and gives 1 - 0.25 = 0.75, and Once stays at 1. A duration of 0 goes straight
    // to the end of the curve, here 0.4.
    const std::pair<std::string, float> cases[] = {{"Duration=2", 0.25f},
        {"Duration=2 TypeOfAnimation=Ping", 0.75f}, {"Duration=2 TypeOfAnimation=Once", 1},
        {"Duration=0 Curve=\"0 0, 1 0.4\"", 0.4f}};
    for (const auto& [fields, factor] : cases) {
        const engine::Object& box = program.Add(
            "Box + MeshRenderer Mesh=box Material=models/visitor + MaterialTextureOffset Speed=\"2 0\" "
            + fields + " + MaterialPulsing Value=_ColorHair StartValue=#000000 EndValue=#FFFFFF " + fields);
        program.Frames(51, 0.05); // The last one shows the time of 2.5 seconds.
        engine::Material& material = *box.Get<engine::MeshRenderer>()->Material;
        EXPECT_NEAR(material.TextureOffset.x, 2 * factor, 1e-3) << fields;
        EXPECT_NEAR(material.Colours["_ColorHair"].R, factor, 1e-3) << fields;
        // The box must animate a material of its own, or everything that shares the loaded one
        // would change with it.
        EXPECT_NE(&material, engine::Material::Load("models/visitor").Get());
    }
}

TEST_F(Actors, AParameterIsRestoredAfterTheAnimatorForgotIt)
{
    engine::Object& figure = program.Add("Figure + Animator Machine=prop");
    engine::Animator& animator = *figure.Get<engine::Animator>();
    animator.SetBool("animate", true);
    animator.SetTrigger("special");
    // Each restorer takes the value at its construction, so both parameters are set before and the
    // figure is switched off after.
    const AnimParamRestorer kept(animator, "animate", engine::StateMachine::Kind::Bool);
    const AnimParamRestorer lost(animator, "special", engine::StateMachine::Kind::Trigger);
    figure.SetActive(false);
    kept.Restore(animator);
    lost.Restore(animator);
    EXPECT_TRUE(animator.GetBool("animate"));
    // A trigger is not brought back, unlike a bool.
    EXPECT_FALSE(animator.GetBool("special"));
}

TEST_F(Actors, APathSkipsWhatIsNearAndIgnoresHeights)
{
    const glm::vec3 points[] = {{0, 0, 0}, {0.04f, 0, 0}, {3, 5, 4}};
    Path path = Path::Create(points);
    // The second point is 0.04 from the first and is dropped. The length from (0, 0, 0) to (3, 5,
    // 4) is the root of 9 + 16, which is 5; with the height it would be about 7.07.
    EXPECT_EQ(path.Nodes.size(), 2u);
    EXPECT_EQ(path.Length(), 5);
    const auto teleport = engine::MakeRef<TeleportNode>();
    teleport->FromPosition = {9, 0, 0};
    // The node is not part of the path yet, so nothing follows it.
    EXPECT_FALSE(path.GetNext(*teleport));
    path.Nodes.insert(path.Nodes.begin(), teleport);
    path.JoinFront({9, 0, 0});
    // Joining from the very place of the teleport adds no node. Had it added one, index 1 would
    // hold the teleport itself.
    EXPECT_EQ(path.GetNext(*teleport), path.Nodes.at(1));
    // A distance of 0.06 is enough for a new node in front, which makes four.
    path.JoinFront({9.06f, 0, 0});
    EXPECT_EQ(path.Nodes.size(), 4u);
}

TEST_F(Actors, TexturesAreScaledAndCombinedWithinTheirEdges)
{
    engine::Texture source(4, 4);
    for (uint8_t i = 0; i < 16; ++i)
        source.Edit()[i].R = static_cast<uint8_t>(10 * i);
    const auto half = TextureScale::ScalePoint(source, 2, 2);
    // Halving takes every second pixel of every second row, which are the pixels 0, 2, 8 and 10.
    EXPECT_TRUE(std::ranges::equal(half->Pixels(), std::vector{0, 20, 80, 100}, {}, &Pixel::R));
    // Pixel 9 is at (1, 1) and falls on (0.5, 0.5) of the source, the mean of 0, 10, 40 and 50.
    EXPECT_EQ(TextureScale::ScaleBilinear(source, 8, 8)->Pixels()[9].R, 25);
    EXPECT_THROW(TextureScale::ScalePoint(source, 0, 1), engine::ArgumentError);
    EXPECT_THROW(TextureScale::ScaleBilinear(source, 1, 8193), engine::ArgumentError);

    const Pixel black{0, 0, 0, 255}, glass{200, 0, 0, 51};
    engine::Texture board(2, 2, black);
    // The offset 1.9 is cut to 1, so only the pixel at (1, 0) is covered; Copy takes it over with
    // its alpha.
    TextureCombine::Combine(board, engine::Texture(2, 2, glass), {1.9f, -1}, TextureCombine::Alpha::Copy);
    TextureCombine::Combine(board, engine::Texture(2, 2, glass), {-1, 1}, TextureCombine::Alpha::Merge);
    // Merge covers (0, 1) with an alpha of 51 / 255 = 0.2. Red becomes 200 * 0.2 = 40, and alpha
    // 51 * 0.2 + 255 * 0.8 = 214.2, cut to 214.
    EXPECT_TRUE(std::ranges::equal(board.Pixels(), std::vector{black, glass, Pixel{40, 0, 0, 214}, black}));
}

}
}
