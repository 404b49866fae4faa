#include "park_view/ground/MeshBuilder.h"

#include "park_view/ground/GroundRenderChunk.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <set>

namespace park_view {
namespace {

// A chunk with one cell of ground, the cell 22, 3.
GroundRenderChunk ChunkWith(int code)
{
    GroundRenderChunk chunk(20, 0);
    chunk.SetMaterialId(world::Cell::GetCell(22, 3, 0), 7, 1);
    chunk.SetTransitionIdAt(22, 3, code);
    return chunk;
}

TEST(MeshBuilder, GroundGivesWayToABorderButKeepsItsTexture)
{
    const engine::Ref<engine::Mesh> mesh = MeshBuilder::CreateGroundMesh(ChunkWith(kLowX | kHighX), 7);
    ASSERT_EQ(mesh->Vertices.size(), 4U);
    EXPECT_EQ(mesh->Bounds().Least, glm::vec3(2.2f, 0, 3));
    EXPECT_EQ(mesh->Bounds().Most, glm::vec3(2.8f, 0, 4));
    EXPECT_EQ(mesh->Vertices[0].Texture, glm::vec2(22, 3) / 8.f);
    EXPECT_EQ(mesh->Vertices[3].Texture, glm::vec2(23, 4) / 8.f);
}

// Each piece has its border at the corner with the lowest u and the highest v.
TEST(MeshBuilder, EachBorderPieceIsTurnedTowardsTheOtherGround)
{
    const struct {
        int Code, Row;
        glm::vec2 Corner;
    } cases[] = {{1, 1, {0, 0}}, {2, 1, {1, 0}}, {4, 1, {1, 1}}, {8, 1, {0, 1}}, {3, 2, {0, 0}},
        {6, 2, {1, 0}}, {12, 2, {1, 1}}, {9, 2, {0, 1}}, {16, 0, {0, 0}}, {32, 0, {1, 0}}, {64, 0, {1, 1}},
        {128, 0, {0, 1}}};
    for (const auto& [code, row, corner] : cases) {
        const engine::Ref<engine::Mesh> mesh = MeshBuilder::CreateGroundBorderMesh(ChunkWith(code), 7);
        const auto marked = std::ranges::min(
            mesh->Vertices, {}, [](auto& vertex) { return vertex.Texture.x - vertex.Texture.y; });
        EXPECT_EQ(glm::vec2(marked.Position.x - 2, marked.Position.z - 3), corner) << code;
        EXPECT_FLOAT_EQ(marked.Texture.y * 3, static_cast<float>(row + 1)) << code;
    }
    for (const int code : {0, 5, 7, 10, 15, 48})
        EXPECT_TRUE(MeshBuilder::CreateGroundBorderMesh(ChunkWith(code), 7)->Vertices.empty()) << code;
}

TEST(MeshBuilder, ABorderUsesAllThreeVariants)
{
    std::set<int> columns;
    for (int x = 0; x < 12; ++x)
        columns.insert(MeshBuilder::GetTransitionTexCell(kLowY, x, 24)->Column);
    EXPECT_EQ(columns, (std::set{0, 1, 2}));
}

TEST(MeshBuilder, ABoxStandsOnTheGroundAndFillsItsPicture)
{
    glm::vec3 size;
    const engine::Ref<engine::Mesh> box = MeshBuilder::CreateRenderBox(128, 160, {}, true, size);
    EXPECT_EQ(size, glm::vec3(2, 3, 2));
    EXPECT_EQ(box->Bounds().Least, glm::vec3(-1, 0, -1));
    EXPECT_EQ(box->Bounds().Most, glm::vec3(1, 3, 1));
    EXPECT_NEAR(box->Vertices[2].Texture.x, 0, 1e-4);
    EXPECT_NEAR(box->Vertices[4].Texture.x, 0.5, 1e-4);
    EXPECT_NEAR(box->Vertices[0].Texture.x, 1, 1e-4);
    EXPECT_EQ(MeshBuilder::CreateGroundTile()->Bounds().Size(), glm::vec3(2, 0, 2));
}

}
}
