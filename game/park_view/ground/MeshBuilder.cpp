/*
 * Turns the cells of a chunk into flat meshes, and also makes two shapes for slanted pictures. One
 * walk over the chunk picks the cells of the wanted material and hands them to a callback, which
 * adds a quad or skips the cell. Ground and border read the same transition codes: the ground
 * draws back from a side that has one, and the border lays a turned piece of its picture over the
 * whole cell. The codes must therefore be up to date in the chunk before either mesh is made.
 */
#include "park_view/ground/MeshBuilder.h"

#include "geometry/RandomGenerator.h"
#include "park_view/ground/GroundRenderChunk.h"

#include <glm/gtc/quaternion.hpp>

#include <algorithm>
#include <numbers>

namespace park_view::MeshBuilder {
namespace {

constexpr float kInset = 0.2f;
constexpr float kCellsOfTexture = 8;

// The corners of a quad and of a piece, in their order.
constexpr glm::vec2 kCorners[] = {{0, 0}, {1, 0}, {0, 1}, {1, 1}};

// One turn of the pieces, and the codes that get the piece of each row in that turn.
struct Turn {
    // The place of a code in this array is the row of its piece: a corner, one side, two sides
    // that meet.
    std::array<int, TRANSITION_ROW_COUNT> Codes;
    std::array<int, 4> UvIndex;
};

// The twelve codes all differ, so a code belongs to one turn at most. In the last turn the corners
// stay where they are: v grows downwards in the picture, so its lower edge already lies at high y.
constexpr Turn kTurns[] = {
    {{kLowXLowY, kLowX, kLowX | kLowY}, {1, 3, 0, 2}},
    {{kHighXLowY, kLowY, kLowY | kHighX}, {3, 2, 1, 0}},
    {{kHighXHighY, kHighX, kHighX | kHighY}, {2, 0, 3, 1}},
    {{kLowXHighY, kHighY, kHighY | kLowX}, {0, 1, 2, 3}},
};

// The corners are given with the clock as seen from the front, and a mesh wants them against it.
void AddClockwise(engine::Mesh& mesh, uint32_t a, uint32_t b, uint32_t c) { mesh.AddTriangle(c, b, a); }

void AddQuad(
    engine::Mesh& mesh, const glm::vec2& least, const glm::vec2& most, const std::array<glm::vec2, 4>& uvs)
{
    // Indices count from the vertices that are already in the mesh, so this is read before the
    // corners are added.
    const auto first = static_cast<uint32_t>(mesh.Vertices.size());
    for (size_t corner = 0; corner < uvs.size(); ++corner) {
        const glm::vec2 place = glm::mix(least, most, kCorners[corner]);
        mesh.Vertices.push_back({.Position = {place.x, 0, place.y}, .Texture = uvs[corner]});
    }
    AddClockwise(mesh, first + 2, first + 1, first);
    AddClockwise(mesh, first + 2, first + 3, first + 1);
}

// Calls `add(mesh, x, y, corner)` for each cell of the material, with its corner within the chunk.
template <class Add>
engine::Ref<engine::Mesh> MeshOf(const GroundRenderChunk& chunk, int materialId, int mostQuads, Add add)
{
    const auto mesh = engine::MakeRef<engine::Mesh>();
    // The count only sizes the buffers, with 4 vertices and 6 indices for a quad. The callback may
    // add fewer.
    mesh->Vertices.reserve(4 * static_cast<size_t>(mostQuads));
    mesh->Indices.reserve(6 * static_cast<size_t>(mostQuads));
    for (int x = chunk.X; x < chunk.X + GroundRenderChunk::kSize; ++x) {
        for (int y = chunk.Y; y < chunk.Y + GroundRenderChunk::kSize; ++y) {
            if (chunk.GetMaterialIdAt(x, y) == materialId)
                add(*mesh, x, y, glm::vec2(x - chunk.X, y - chunk.Y));
        }
    }
    return mesh;
}

}

std::optional<BorderPiece> GetTransitionTexCell(int transitionId, int x, int y)
{
    for (const Turn& turn : kTurns) {
        if (const auto code = std::ranges::find(turn.Codes, transitionId); code != turn.Codes.end()) {
            // The cell seeds the choice, so a rebuilt chunk keeps its look. Cells with the same 2x
            // + y, such as (0, 2) and (1, 0), get the same variant.
            geometry::RandomGenerator variants(2 * x + y);
            return BorderPiece{static_cast<int>(code - turn.Codes.begin()),
                variants.Next(TRANSITION_COLUMN_COUNT), turn.UvIndex};
        }
    }
    return std::nullopt;
}

engine::Ref<engine::Mesh> CreateGroundMesh(const GroundRenderChunk& chunk, int materialId)
{
    return MeshOf(chunk, materialId, chunk.GetMaterialCount(materialId),
        [&](engine::Mesh& mesh, int x, int y, const glm::vec2& corner) {
            // Only the four sides move the quad, not the diagonals. With kLowX alone it reaches
            // from 0.2 to 1 in x and from 0 to 1 in y.
            const auto inset = [&](Transition side) {
                return chunk.GetTransitionIdAt(x, y) & side ? kInset : 0;
            };
            std::array<glm::vec2, 4> uvs;
            // These count from the world's origin and not the chunk's, so the pattern runs on
            // across the edges of chunks.
            for (size_t i = 0; i < uvs.size(); ++i)
                uvs[i] = (glm::vec2(x, y) + kCorners[i]) / kCellsOfTexture;
            AddQuad(mesh, corner + glm::vec2(inset(kLowX), inset(kLowY)),
                corner + 1.f - glm::vec2(inset(kHighX), inset(kHighY)), uvs);
        });
}

engine::Ref<engine::Mesh> CreateGroundBorderMesh(const GroundRenderChunk& chunk, int materialId)
{
    return MeshOf(chunk, materialId, chunk.GetTransitionIdCount(materialId),
        [&](engine::Mesh& mesh, int x, int y, const glm::vec2& corner) {
            const std::optional<BorderPiece> piece =
                GetTransitionTexCell(chunk.GetTransitionIdAt(x, y), x, y);
            if (!piece)
                return;
            std::array<glm::vec2, 4> uvs;
            // For kLowX with row 1 and column 2, the piece spans 2/3 to 1 across and 1/3 to 2/3
            // down. Its lower corners, 2 and 3, go to the quad's corners 0 and 2, which are the
            // side of low x.
            for (size_t i = 0; i < uvs.size(); ++i)
                uvs[static_cast<size_t>(piece->UvIndex[i])] =
                    (glm::vec2(piece->Column, piece->Row) + kCorners[i])
                    / glm::vec2(TRANSITION_COLUMN_COUNT, TRANSITION_ROW_COUNT);
            AddQuad(mesh, corner, corner + 1.f, uvs);
        });
}

engine::Ref<engine::Mesh> CreateGroundTile()
{
    const auto mesh = engine::MakeRef<engine::Mesh>();
    mesh->Vertices = {
        {.Position = {-0.5f, 0, 0.5f}, .Texture = {0.5f, 1}},
        {.Position = {1.5f, 0, 0.5f}, .Texture = {1, 0.75f}},
        {.Position = {-0.5f, 0, -1.5f}, .Texture = {0, 0.75f}},
        {.Position = {1.5f, 0, -1.5f}, .Texture = {0.5f, 0.5f}},
    };
    AddClockwise(*mesh, 0, 1, 2);
    AddClockwise(*mesh, 1, 3, 2);
    return mesh;
}

engine::Ref<engine::Mesh> CreateRenderBox(const glm::vec3& size, const UvRect& uvRect,
    const glm::vec2& uvOffset, bool generateNormals, const glm::vec2& normalizedUVSize)
{
    // Seven corners are enough for three faces: the one at low x, low y and high z belongs to none
    // of them.
    constexpr glm::vec3 kSides[] = {
        {1, -1, 1}, {1, -1, -1}, {-1, -1, -1}, {1, 1, 1}, {1, 1, -1}, {-1, 1, -1}, {-1, 1, 1}};
    constexpr glm::vec3 kNormals[] = {
        {1, 0, 1}, {1, 0, -1}, {-1, 0, 1}, {1, 1, 1}, {1, 1, -1}, {-1, 1, 1}, {-1, 1, -1}};
    constexpr uint32_t kTriangles[][3] = {{0, 1, 4}, {4, 3, 0}, {4, 1, 2}, {2, 5, 4}, {3, 4, 5}, {5, 6, 3}};
    const glm::quat toPicture = glm::inverse(glm::quat(glm::radians(glm::vec3(26.56505f, 315, 0))));

    const auto mesh = engine::MakeRef<engine::Mesh>();
    for (size_t i = 0; i < std::size(kSides); ++i) {
        const glm::vec3 corner = kSides[i] * size / 2.f;
        // The turned corner's x and y are its place in the picture, and its depth is dropped.
        const glm::vec2 seen(toPicture * (corner * std::numbers::sqrt2_v<float>));
        engine::MeshVertex& vertex = mesh->Vertices.emplace_back();
        // Only the position is raised to stand on height 0. The picture is laid out around the
        // middle of the box.
        vertex.Position = corner + glm::vec3(0, size.y / 2, 0);
        vertex.Texture = uvOffset + uvRect.Least + uvRect.Size * (seen / normalizedUVSize + 0.5f);
        if (generateNormals)
            vertex.Normal = glm::normalize(kNormals[i]);
    }
    for (const auto& [a, b, c] : kTriangles)
        AddClockwise(*mesh, a, b, c);
    return mesh;
}

engine::Ref<engine::Mesh> CreateRenderBox(
    float width, float height, const UvRect& uvRect, bool generateNormals, glm::vec3& boxSize)
{
    // A picture of 128 by 96 gives a box 2 wide, 1 high and 2 deep. The height must exceed half
    // the width, or nothing is left for the box's own height.
    boxSize = {width / 64, (height - width / 2) / 32, width / 64};
    return CreateRenderBox(boxSize, uvRect, glm::vec2(0), generateNormals, glm::vec2(width, height) / 32.f);
}

}
