#pragma once

#include "animation/library/Entity.h"
#include "engine/base/Ref.h"

#include <map>
#include <string_view>

// Reads entity files into a map. A malformed file throws, and may have been stored in part.
namespace animation::EntityParser {

using Entities = std::map<int, engine::Ref<const Entity>>; // by id

// The strict reading wants the root "import" and every attribute, and warns of an id that is taken. The
// lenient one wants only the ids.
enum class Reading { Strict, Lenient };

struct Result {
    bool IsWhole = true; // It is false when a second actor has ended the reading.
    engine::Ref<const Entity> MainEntity; // the first actor
    engine::Ref<const Entity> PackageEntity; // the last of the type "exportpackage"
};

//     <import><entity id="7" systemname="gate" type="actor"><property key="Type" value="door" type="String"/>
// An entity replaces one with the same id and system name. Under another name it is dropped.
Result Parse(std::string_view xml, Entities& entities, Reading reading);

// All entities of a JSON file are events, whose owner is the first id that they reference.
void ParseJSON(std::string_view json, Entities& entities);

}
