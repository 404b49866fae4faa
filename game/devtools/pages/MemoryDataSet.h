#pragma once

#include "engine/base/Enum.h"

#include <cstdint>
#include <string>
#include <vector>

namespace devtools {

// Script is a component of the game, Components one of the engine. FindEngineObjects meets no Shader,
// AssetBundle or DataAsset.
NAMED_ENUM(MemoryDataType, Mesh, RenderTexture, Audio, AudioManager, Animation, Texture, Materials, Shader,
    AssetBundle, Script, SceneObject, Components, DataAsset, Other)

// One thing that the engine holds.
struct MemoryDataSet {
    MemoryDataType Type{};
    std::string Name, TypeName;
    int64_t Size = 0; // Bytes. Assets count with their data, and everything else with its own fields alone.
};

// Returns all assets and all that lives in a scene or a prefab, hidden or not.
std::vector<MemoryDataSet> FindEngineObjects();

}
