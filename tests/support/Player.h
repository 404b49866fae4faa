#pragma once

#include "support/Game.h"
#include "support/Hand.h"

#include <functional>
#include <string>

namespace test {

// Somebody who sits before a whole game and uses its windows and popups with the mouse.
class Player {
public:
    explicit Player(LocalGame& game)
        : Hand(game)
        , _game(game)
    {
    }

    std::string Window() const; // Returns the class of the open window; it is empty when there is none.
    std::string Popup() const; // Likewise.
    // Returns the first object of that name which is shown in the open popup, or else in the open window.
    engine::Object* Find(const std::string& name) const;

    // Lets up to a minute pass in long frames. Throws when the condition does not come true.
    void WaitUntil(const std::function<bool()>& condition);
    void WaitFor(const std::string& window);
    void Click(const std::string& name); // Waits until it is shown and has come to rest.
    void Type(const std::string& text);

    // Waits for the match to begin, and lets the computer play both sides without frames up to the whistle.
    void PlayMatch();

    test::Hand Hand;

private:
    engine::Object* Screen() const;

    LocalGame& _game;
};

}
