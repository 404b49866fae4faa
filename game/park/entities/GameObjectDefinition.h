#pragma once

#include "geometry/LineSegment2D.h"
#include "world/EntityModules.h"

#include <optional>
#include <string>
#include <vector>

namespace resources {
class XmlHelper;
}

namespace park {

// One model of an object, shown in one of the object's render states.
struct GameObjectComponentRef {
    std::string id;
    std::string type;
    std::string skin; // The name of the model's prefab.
    std::string resourcePack; // The resource that brings the prefab.
    std::string state; // Empty for the models of all states that have none of their own.
    std::string animationBundleId; // The actor in the manifest's section "animations".
    std::string skin_shadow{};
    // What the object does in this state: see park_view::MeshRenderInfo.
    std::string visualstate{};
    std::string animation{};
    std::string animationcompletestate{};
    std::string effect{};
    bool interruptable = true;
};

// What the manifest says of one kind of object. All entities of that kind share it as a module.
//     <gameobject id="player" type="player">
//         <occupation><cell x="0" y="0"/><rect x="1" y="0" width="2" height="2"/></occupation>
//         <component type="agent" skin="Footballer" resourcepack="entities" animationBundleId="footballer"/>
class GameObjectDefinition final : public world::Module {
public:
    std::string type; // Selects the factory.
    std::optional<world::CellSet> occupation; // Relative to the object's anchor.
    std::optional<world::CellSet> WalkableCells; // Those of its cells that belong to the paths.
    std::vector<GameObjectComponentRef> Components;
    std::string ActionSpotType; // the kind of spot that the cells around it have, if any
    std::optional<std::vector<geometry::LineSegment2D>> Barricades; // Nothing reads them yet.

    // Which modules a decoration gets besides.
    std::string Ground, GroundBorder; // the textures of the ground that it paints under itself, if it does
    bool IsEntrance = false; // Its walkable cells are the entrance of the grounds.
    bool NeedsPath = false; // It shows a pin while no path leads to it from the entrance.

    static engine::Ref<GameObjectDefinition> Read(const resources::XmlHelper& node);

    // Returns the actor whose animations the object plays: the first that a component names, or else the name
    // of the first model.
    std::string AnimationActor() const;
};

}
