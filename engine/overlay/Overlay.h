#pragma once

#include "engine/base/Colour.h"
#include "engine/base/Event.h"
#include "engine/scene/Runtime.h"

#include <glm/vec2.hpp>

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
    // While a text field of a page is written in, the keys go to it and leave the input.
    void TakeKeys();

private:
    struct Parts;
    std::unique_ptr<Parts> _parts;
};

// Sizes in pixels from the top left; 0 means as large as needed.
namespace overlay {

enum class Align { Left, Centre, Right };

struct Style {
    float FontSize = 16;
    bool IsBold = false;
    float Height = 0;
    overlay::Align Align = overlay::Align::Left;
    Colour Text{1, 1, 1, 1};
    Colour Background{0.125f, 0.212f, 0.373f, 1};
};

// What is used when a call names no style, and colours that everything is multiplied with. To be changed at
// will.
struct Look {
    Style Label, Button{.Align = Align::Centre}, TextField, Area{.Background = {0.09f, 0.16f, 0.29f, 0.92f}};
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

void Label(const std::string& text, const Style& style = Look::Current().Label, float width = 0);
bool Button(const std::string& text, const Style& style = Look::Current().Button, float width = 0);
// True when the text has changed.
bool TextField(std::string& text, const Style& style = Look::Current().TextField, float width = 0);
// True when another one was chosen.
bool SelectionGrid(int& selected, const std::vector<std::string>& names, int columns,
    const Style& style = Look::Current().Button);
void Space(float pixels); // may be negative
void FlexibleSpace(); // pushes what follows in this row or column to its end

}

}
