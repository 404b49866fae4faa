#pragma once

#include "engine/draw/Material.h"
#include "engine/scene/Object.h"

#include <optional>
#include <random>
#include <span>
#include <string>
#include <vector>

// Gives an actor a look of his own. The children of his object whose names end in "_geometry" hold slots,
// such as "hair", and the children of a slot are its variants, of which one is shown. A slot without any is
// skipped.
namespace animation::ActorFactory {

// Looks have their own source of chance: pictures draw from it whenever their frame comes, and must not
// change what the agents draw on the fixed step.
std::mt19937& Random();

// Returns nothing for an empty list.
std::optional<engine::Colour> PickRandom(std::span<const engine::Colour> colours);

// Shows one variant of each slot, none of those `without`, and returns their names.
std::vector<std::string> RandomizeVariants(
    engine::Object& instance, const std::vector<std::string>& without = {});
// Shows the named variants, and the first one in a slot of which none is named.
void CustomizeVariantWithPartNames(engine::Object& instance, const std::vector<std::string>& activePartNames);

// Merges the active skinned parts below the instance into its new child "baked_geometry", and destroys the
// children that held them. A merge beyond the limits of a mesh throws and leaves the parts alone.
void MeshBake(engine::Object& instance, const engine::Ref<engine::Material>& material);
// Returns the topmost of these bones above the first one, or null when there are none.
engine::Object* FindRoot(const std::vector<engine::Handle<engine::Object>>& combinedBones);

}
