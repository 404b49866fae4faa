#pragma once

#include "engine/base/Colour.h"
#include "engine/base/Event.h"
#include "engine/input/Input.h"
#include "engine/scene/Runtime.h"

#include <glm/vec2.hpp>

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace engine {

// Pages for developers over everything else. A page is a handler of Pages that says anew in every frame what
// is there, with the functions below: if (overlay::Button("Reset")) ...
class Overlay {
public:
    explicit Overlay(Runtime& runtime);
    ~Overlay();

    static Overlay* Find(); // null when there is none

    Event<> Pages; // called while the overlay is shown
    void Show(bool isShown);
    bool IsShown() const;

    // A page lies there: what is behind it is not meant.
    bool Covers(const glm::vec2& pixels) const;
    // Hears each key before the game does, while the overlay is shown. A handler that uses it sets the flag.
    Event<const KeyPress&, bool&> KeyPressed;
    // While a text field of a page is written in, all keys go to it and leave the input. Otherwise only those
    // leave that a handler of KeyPressed uses.
    void TakeKeys();

private:
    struct Parts;
    std::unique_ptr<Parts> _parts;
};

// Sizes in pixels from the top left; 0 means as large as needed.
namespace overlay {

constexpr float kWholeWidth = -1; // A button or text field of this width fills the rest of its line.

enum class Align { Left, Centre, Right };

struct Style {
    float FontSize = 16;
    bool IsBold = false;
    float Height = 0;
    overlay::Align Align = overlay::Align::Left;
    Colour Text{1, 1, 1, 1};
    Colour Background{0.125f, 0.212f, 0.373f, 1};
    bool Wraps = true; // A label that is too long goes on in the next line.
};

// What is used when a call names no style, and colours that everything is multiplied with. To be changed at
// will.
struct Look {
    Style Label, Button{.Align = Align::Centre}, TextField, Area{.Background = {0.04f, 0.08f, 0.16f, 0.94f}};
    Colour All, Content, Background;

    static Look& Current();
};

// Each lasts as long as its variable.
struct Area {
    Area(const glm::vec2& place, const glm::vec2& size, const Style& style = Look::Current().Area);
    ~Area();
};
struct Row {
    explicit Row(float width = 0);
    ~Row();
};
struct Column {
    explicit Column(float width = 0);
    ~Column();
};
struct Scroll {
    // Keeps the position, which may be changed to scroll.
    explicit Scroll(glm::vec2& position, const glm::vec2& size = {0, 0});
    ~Scroll();

private:
    glm::vec2& _position;
    bool _isMoved = false; // by the page
};

// With true, the buttons are pale and cannot be pressed while it lasts.
struct Pale {
    explicit Pale(bool isPale);
    ~Pale();
};

void Label(const std::string& text, const Style& style = Look::Current().Label, float width = 0);
bool Button(const std::string& text, const Style& style = Look::Current().Button, float width = 0);
// True when the text has changed.
bool TextField(std::string& text, const Style& style = Look::Current().TextField, float width = 0);
// True when another one was chosen.
bool SelectionGrid(int& selected, const std::vector<std::string>& names, int columns,
    const Style& style = Look::Current().Button);
void Space(float pixels); // may be negative
void FlexibleSpace(); // pushes what follows in this row or column to its end
// Makes room for so many rows of equal height in a Scroll, and draws only those in sight.
void LongList(int count, const std::function<void(int index)>& drawRow);
// These are called behind the content of a Scroll. The first returns whether it stood at its end so far.
bool IsAtEnd();
void ScrollToStart();
void ScrollToEnd();
// Writes a text over the screen at half its height. It needs no Area, and pointers pass through it.
void Caption(const std::string& text, const Style& style);

// What the pages have put on the screen in the last frame, in their order. Tests read and use pages by it.
struct Item {
    enum class Kind { Label, Button, TextField };

    Kind What = Kind::Label;
    std::string Text;
    Colour Tint;
    glm::vec2 Middle{0};
    bool IsInSight = true, IsPale = false;
};
const std::vector<Item>& Items();

}

}
