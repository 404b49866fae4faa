#pragma once

#include "world/EntityManager.h"

#include <array>

namespace engine {
class Object;
}

namespace park_view {

// The bits of a transition code: towards which neighbours of a cell the ground changes. The diagonal ones are
// set only while none of the first four is.
enum Transition {
    kLowX = 1,
    kLowY = 2,
    kHighX = 4,
    kHighY = 8,
    kLowXLowY = 16,
    kHighXLowY = 32,
    kHighXHighY = 64,
    kLowXHighY = 128,
};

// A square of the ground that is drawn and rebuilt as one. Its functions take cells of the world.
class GroundRenderChunk {
public:
    static constexpr int kSize = 20;

    GroundRenderChunk(int x, int y)
        : X(x)
        , Y(y)
    {
    }

    const int X, Y; // its origin
    engine::Handle<engine::Object> SceneObject; // It has a child for each mesh.
    world::Entities Entities; // the tiles that reach into it; a later one covers an earlier one
    bool Dirty = false;

    bool Contains(world::Cell cell) const; // Only level 0 belongs to it.

    // Material and group 0 are those of a cell without ground.
    void ResetMaterialIds();
    void SetMaterialId(world::Cell cell, int materialId, int transitionGroupId);
    int GetMaterialIdAt(int x, int y) const { return _cells[IndexOf(x, y)].MaterialId; }
    int GetTransitionGroupIdAt(int x, int y) const { return _cells[IndexOf(x, y)].TransitionGroupId; }
    int GetMaterialCount(int materialId) const; // Returns how many cells have it.
    bool HasMaterial(int materialId) const { return GetMaterialCount(materialId) > 0; }

    int GetTransitionIdAt(int x, int y) const { return _cells[IndexOf(x, y)].TransitionId; }
    void SetTransitionIdAt(int x, int y, int code) { _cells[IndexOf(x, y)].TransitionId = code; }
    int GetTransitionIdCount(int materialId) const; // Returns how many cells of the material have a code.

private:
    struct Ground {
        int MaterialId = 0, TransitionGroupId = 0, TransitionId = 0;
    };

    size_t IndexOf(int x, int y) const { return static_cast<size_t>(x - X + (y - Y) * kSize); }

    std::array<Ground, kSize * kSize> _cells;
};

}
