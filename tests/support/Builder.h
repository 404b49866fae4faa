#pragma once

#include "support/Game.h"
#include "support/Hand.h"
#include "world/EntityManager.h"

namespace test {

// Plays the developers' scene of the club grounds with the pointer. It begins when the loading screen has
// gone; the grounds of a new club show the sample then.
class Builder {
public:
    Builder();

    world::IEntityManager& Entities() const;
    engine::Handle<world::GameEntity> At(
        int x, int y) const; // Returns the tile or object on that cell, or null.

    engine::Object& Panel(const std::string& path) const; // Returns that object of the panel, or throws.
    void Press(const std::string& path); // a button of the panel
    void Choose(
        const std::string& kind); // Opens the shelf of a kind of tile or object, and presses its button.
    void PressInMenu(const std::string& icon); // a button of the open context menu

    glm::vec2 PixelOf(int x, int y) const; // Returns the middle of that cell on the screen.
    void Tap(int x, int y);
    void Drag(int fromX, int fromY, int toX, int toY);

    void Wait(double seconds) { Hand.Wait(seconds); }
    void Look(const std::string& name); // as Visitor::Look

    LocalGame Game;
    test::Hand Hand{Game};
};

}
