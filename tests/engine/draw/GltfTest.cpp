#include "engine/draw/Gltf.h"

#include "engine/base/Files.h"
#include "engine/draw/MeshRenderer.h"
#include "support/Program.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

TEST(Gltf, DamagedFilesAreRefused)
{
    const std::string whole = *content::Read("models/ball.glb");
    EXPECT_EQ(Gltf::Parse(whole)->Meshes.size(), 1u);
    for (size_t size = 0; size < whole.size(); size += 97)
        EXPECT_THROW(Gltf::Parse(std::string_view(whole).substr(0, size)), Error) << size;

    // Any wrong number in the description: refused or read, never out of bounds.
    for (size_t place = 20; place < 3000; ++place) {
        if (!std::isdigit(static_cast<unsigned char>(whole[place])))
            continue;
        std::string damaged = whole;
        damaged[place] = damaged[place] == '9' ? '0' : '9';
        try {
            Gltf::Parse(damaged);
        } catch (const Error&) {
        }
    }
}

TEST(Model, MeshFollowsItsBones)
{
    test::Program program;
    Object& scene = program.Add("Scene\n    Man < models/footballer\n    Twin < models/footballer\n");
    const SkinnedMeshRenderer& skin = *scene.GetBelow<SkinnedMeshRenderer>();
    EXPECT_EQ(skin.Mesh.Get(), scene.FindChild("Twin")->GetBelow<SkinnedMeshRenderer>()->Mesh.Get());
    std::vector<glm::mat4> joints;
    skin.CollectJoints(joints);
    ASSERT_EQ(joints.size(), skin.Bones.size());
    for (const glm::mat4& joint : joints) // at rest no bone moves anything
        EXPECT_LT(glm::length(joint * glm::vec4(1, 2, 3, 1) - glm::vec4(1, 2, 3, 1)), 1e-3f);

    const Bounds before = skin.Bounds();
    EXPECT_GT(before.Size().y, 1);
    skin.Bones[0]->Transform().SetPosition(skin.Bones[0]->Transform().Position() + glm::vec3(5, 0, 0));
    EXPECT_NEAR(skin.Bounds().Centre().x, before.Centre().x + 5, 1e-3f);
}

}
}
