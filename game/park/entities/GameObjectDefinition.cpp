#include "park/entities/GameObjectDefinition.h"

#include "resources/XmlHelper.h"

namespace park {
namespace {

int NumberOf(const resources::XmlHelper& node, const std::string& attribute)
{
    if (!node.HasAttribute(attribute))
        throw engine::Error("a " + node.Name() + " of a game object has no " + attribute);
    return node.GetAttribute(attribute, 0);
}

world::CellSet ReadCells(const resources::XmlHelper& node)
{
    world::CellSet cells;
    for (const resources::XmlHelper& rect : node.GetChildNodes("rect"))
        cells.Add(NumberOf(rect, "x"), NumberOf(rect, "y"), NumberOf(rect, "width"), NumberOf(rect, "height"),
            0, 1);
    for (const resources::XmlHelper& cell : node.GetChildNodes("cell"))
        cells.Add(world::Cell::GetCell(NumberOf(cell, "x"), NumberOf(cell, "y"), 0));
    return cells;
}

std::vector<geometry::LineSegment2D> ReadBarricades(const resources::XmlHelper& node)
{
    std::vector<geometry::LineSegment2D> segments;
    for (const resources::XmlHelper& line : node.GetChildNodes("barricade"))
        segments.emplace_back(line.GetAttribute("startx", 0.f), line.GetAttribute("starty", 0.f),
            line.GetAttribute("endx", 0.f), line.GetAttribute("endy", 0.f));
    return segments;
}

GameObjectComponentRef ReadComponent(const resources::XmlHelper& node)
{
    const std::string id = node.GetAttribute("id");
    return {
        .id = id,
        .type = node.GetAttribute("type"),
        .skin = node.GetAttribute("skin"),
        .resourcePack = node.GetAttribute("resourcepack"),
        .state = node.GetAttribute("state", id == "constructionsite" ? "under_construction" : ""),
        .animationBundleId = node.GetAttribute("animationBundleId"),
        .skin_shadow = node.GetAttribute("skin_shadow"),
        .visualstate = node.GetAttribute("visualstate"),
        .animation = node.GetAttribute("animation"),
        .animationcompletestate = node.GetAttribute("animationcompletestate"),
        .effect = node.GetAttribute("effect"),
        .interruptable = node.GetAttribute("interruptable", true),
    };
}

}

engine::Ref<GameObjectDefinition> GameObjectDefinition::Read(const resources::XmlHelper& node)
{
    const auto definition = engine::MakeRef<GameObjectDefinition>();
    definition->type = node.GetAttribute("type");
    if (const resources::XmlHelper occupation = node.GetChildNode("occupation"))
        definition->occupation = ReadCells(occupation);
    if (const resources::XmlHelper walkable = node.GetChildNode("walkableCells"))
        definition->WalkableCells = ReadCells(walkable);
    if (const resources::XmlHelper barricades = node.GetChildNode("barricades"))
        definition->Barricades = ReadBarricades(barricades);
    definition->ActionSpotType = node.GetAttribute("actionSpotType");
    definition->Ground = node.GetAttribute("ground");
    definition->GroundBorder = node.GetAttribute("groundBorder");
    definition->IsEntrance = node.GetAttribute("entrance", false);
    definition->NeedsPath = node.GetAttribute("needsPath", false);
    for (const resources::XmlHelper& component : node.GetChildNodes("component"))
        definition->Components.push_back(ReadComponent(component));
    return definition;
}

std::string GameObjectDefinition::AnimationActor() const
{
    for (const GameObjectComponentRef& component : Components) {
        if (!component.animationBundleId.empty())
            return component.animationBundleId;
    }
    return Components.empty() ? "" : Components.front().skin;
}

}
