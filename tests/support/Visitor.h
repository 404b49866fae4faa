#pragma once

#include "support/Game.h"
#include "support/Hand.h"

#include <functional>
#include <string>

namespace feedback {
class BaseNotification;
}

namespace test {

// Plays a local game through its screens, with the pointer. It begins on whatever follows the loading screen.
class Visitor {
public:
    explicit Visitor(LocalGame::Run run = LocalGame::Run::Normal,
        server::Beginning beginning = server::Beginning::Settled);

    void Open(const std::string& window);
    std::string Window() const; // Returns the class of the window that is shown, or nothing.
    feedback::BaseNotification* Popup() const; // Returns null while none is open.
    std::string PopupType() const;

    // Returns the object of that path in the open popup, or else in the window. "Cards/#2" is the third
    // active child of Cards. An unknown path throws.
    engine::Object& At(const std::string& path) const;
    std::string TextAt(const std::string& path) const;
    engine::Object* Find(
        const std::string& name) const; // Returns the first one there that is shown, or null.

    void Wait(double seconds);
    void Click(const std::string& path, double thenWait = 0.6);
    void Answer(int button, double thenWait = 0.6); // Clicks that button of the open popup.
    void Type(const std::string& text);

    // These let up to a minute pass, and then throw.
    void WaitUntil(const std::function<bool()>& condition);
    void WaitFor(const std::string& window);
    void ClickWhenShown(const std::string& name);
    // Waits for the match to begin, and lets the computer play both sides up to the whistle, mostly without
    // frames.
    void PlayMatch();

    // With $TOUCHLINE_PICTURES set to a folder, this writes the screen there as NAME.png. The size is that of
    // $TOUCHLINE_PICTURE_SIZE, such as 960x720.
    void Look(const std::string& name);

    LocalGame Game;
    test::Hand Hand{Game};

private:
    engine::Object& Screen() const;
};

}
