#pragma once

#include "engine/movement/Clip.h"

#include <string>
#include <vector>

namespace engine {

struct Gltf;

// The clips that a model file brings, for any skeleton whose bones are called the same.
std::vector<Ref<Clip>> ReadModelClips(const Gltf& model);

}
