/*
 * Plays the grounds scene through the pointer. Its methods turn panel paths, icons and cells into
 * objects or places on the screen, let the Hand press there and then wait, so that the scene can
 * answer before the next step. At and Entities read the world itself, which lets a test compare it
 * with what was pressed.
 */
#include "support/Builder.h"

#include "engine/base/Text.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/draw/Camera.h"
#include "model/park/VOParkObject.h"
#include "park/InstanceManager.h"
#include "park_view/marks/ContextMenuBase.h"
#include "support/Pictures.h"
#include "ui/over_world/WorldGUIUtils.h"
#include "world/GameEntity.h"

namespace test {

Builder::Builder()
    : Game(MakePatientTransport, LocalGame::Run::Development, server::Beginning::Settled, "scenes/grounds")
{
    UsePictureSize();
    Game.Frames(15, 0.2); // The loading screen fades.
}

world::IEntityManager& Builder::Entities() const
{
    return *Game.Get<park::IInstanceManager>()->Current().EntityManager;
}

engine::Handle<world::GameEntity> Builder::At(int x, int y) const
{
    // Agents can stand on the same cell, so they are passed over; the first other entity is
    // returned.
    for (const auto& entity : Entities().GetEntitiesAt(world::Cell::GetCell(x, y, 0))) {
        if (entity->Renderer()->Layer != world::LAYER_AGENT)
            return entity;
    }
    return nullptr;
}

engine::Object& Builder::Panel(const std::string& path) const
{
    return *engine::Handle(engine::Runtime::Current().Root().FindChild("Grounds/UI/Tools/" + path));
}

void Builder::Press(const std::string& path)
{
    EXPECT_TRUE(Panel(path).IsActive()) << path;
    Hand.Click(Panel(path));
    Wait(0.2);
}

void Builder::Choose(const std::string& kind)
{
    const bool isTile = static_cast<bool>(core::FindById(Game.Club().Templates->Prototypes->Grounds, kind));
    const auto find = [&]() -> engine::Handle<engine::Object> {
        for (const engine::Label* const name : Panel("Building/Tools/Shelf").GetAllBelow<engine::Label>()) {
            // An id some_tree is looked for as `some tree:`. The colon keeps a kind from matching
            // a longer name that begins alike.
            if (name->Text().starts_with(engine::ReplaceAll(kind, "_", " ") + ":"))
                return name->GetObject().Parent();
        }
        return nullptr;
    };
    // The shelf button is pressed just when the kind is not already on show, and the search is
    // then made again.
    if (!find())
        Press(isTile ? "Building/Tools/Buttons/Paint" : "Building/Tools/Buttons/Place");
    Hand.Click(*find());
    Wait(0.5);
}

void Builder::PressInMenu(const std::string& icon)
{
    const engine::Handle menu(Game.Runtime.FindFirst<park_view::ContextMenuBase>());
    for (engine::Image* const image : menu->GetObject().GetAllBelow<engine::Image>()) {
        if (image->Sprite() == ui::IconUtils::GetIcon(icon)) {
            Hand.Click(image->GetObject());
            Wait(0.5);
            return;
        }
    }
    // This does not stop the test, which goes on with nothing pressed.
    ADD_FAILURE() << "the menu has no " << icon;
}

glm::vec2 Builder::PixelOf(int x, int y) const
{
    // The cell's y lies along the world's z axis: cell (3, 5) has its middle at (3.5, 0, 5.5).
    return ui::WorldGUIUtils::MainCamera().WorldToScreen(glm::vec3(x + 0.5, 0, y + 0.5));
}

void Builder::Tap(int x, int y)
{
    Hand.Down(PixelOf(x, y));
    Hand.Up();
    Wait(0.2);
}

void Builder::Drag(int fromX, int fromY, int toX, int toY)
{
    Hand.Down(PixelOf(fromX, fromY));
    Hand.MoveBy(PixelOf(toX, toY) - PixelOf(fromX, fromY), 12);
    Hand.Up();
    Wait(0.2);
}

void Builder::Look(const std::string& name) { TakePicture(Game.Runtime, name); }

}
