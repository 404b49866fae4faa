#pragma once

#include "engine/draw/Mesh.h"

#include <array>
#include <optional>

namespace park_view {

class GroundRenderChunk;

// Makes the meshes of the ground. Those of a chunk lie at height 0 around its origin, with one quad for a
// cell.
namespace MeshBuilder {

// The picture of a border holds three variants, side by side, of three pieces. From the top: the border only
// touches the lower left corner; it runs along the lower edge; it runs along that and the left edge.
constexpr int TRANSITION_COLUMN_COUNT = 3, TRANSITION_ROW_COUNT = 3;

struct BorderPiece {
    int Row = 0, Column = 0;
    std::array<int, 4> UvIndex{}; // for each corner of the piece, the corner of the quad that gets it
};

// Returns the piece of the cell x, y, which is always the same. Codes with opposite sides or several
// diagonals have none.
std::optional<BorderPiece> GetTransitionTexCell(int transitionId, int x, int y);

// A quad gives way where the ground changes. The texture repeats every 8 cells of the world.
engine::Ref<engine::Mesh> CreateGroundMesh(const GroundRenderChunk& chunk, int materialId);
engine::Ref<engine::Mesh> CreateGroundBorderMesh(const GroundRenderChunk& chunk, int materialId);

// The functions below serve slanted pictures. Nothing uses them yet.
struct UvRect {
    glm::vec2 Least{0}, Size{1};
};

engine::Ref<engine::Mesh> CreateGroundTile();

// Returns the three faces of a box that such a picture shows. The box stands on height 0.
engine::Ref<engine::Mesh> CreateRenderBox(const glm::vec3& size, const UvRect& uvRect,
    const glm::vec2& uvOffset, bool generateNormals, const glm::vec2& normalizedUVSize);
// The same for a picture of so many pixels, 32 to a unit. It fills `boxSize`.
engine::Ref<engine::Mesh> CreateRenderBox(
    float width, float height, const UvRect& uvRect, bool generateNormals, glm::vec3& boxSize);

}

}
