/*
 * Operates the developers' overlay the way a person would: finds items by kind and text in the
 * list that the overlay shows, then moves, clicks and types through the Hand. Places in that list
 * hold for what is shown at the moment, so each call searches again. Methods that change something
 * run frames afterwards, which lets the next reading see the result.
 */
#include "support/Developer.h"

#include "devtools/view/DebugView.h"
#include "engine/draw/Screen.h"

#include <algorithm>

namespace test {
namespace {

using engine::overlay::Item;
using engine::overlay::Items;

std::vector<std::string> TextsOf(Item::Kind kind)
{
    std::vector<std::string> texts;
    for (const Item& item : Items()) {
        if (item.What == kind)
            texts.push_back(item.Text);
    }
    return texts;
}

size_t Find(
    Item::Kind kind, const std::function<bool(const Item&)>& fits, const std::string& what, size_t from = 0)
{
    // The first fit at or after `from` wins, so of two equal texts the earlier is taken. Without a
    // fit it throws, so callers need not check the index.
    for (size_t i = from; i < Items().size(); ++i) {
        if (Items()[i].What == kind && fits(Items()[i]))
            return i;
    }
    throw engine::Error("the overlay does not show '" + what + "'");
}

size_t Find(Item::Kind kind, const std::string& text)
{
    return Find(
        kind, [&](const Item& item) { return item.Text == text; }, text);
}

size_t FindField(const std::string& label)
{
    // The field is the first one listed after the label; an empty label means the first field of
    // all.
    const size_t from = label.empty() ? 0 : Find(Item::Kind::Label, label);
    return Find(
        Item::Kind::TextField, [](const Item&) { return true; }, "a field behind " + label, from);
}

}

Developer::Developer(Program& program, Hand& hand)
    : _program(program)
    , _hand(hand)
{
}

void Developer::OpenPage(const std::string& name)
{
    devtools::DebugView& view = *devtools::DebugView::Instance;
    if (!view.IsShown())
        _hand.Press(engine::Key::F11);
    const auto page = std::ranges::find(view.Modes(), name, [](const auto& mode) { return mode->Name; });
    if (page == view.Modes().end())
        throw engine::Error("there is no page " + name);
    view.SetMode(**page);
    _program.Frames(2);
}

std::vector<std::string> Developer::Labels() { return TextsOf(Item::Kind::Label); }

std::vector<std::string> Developer::Buttons() { return TextsOf(Item::Kind::Button); }

bool Developer::Says(const std::string& part)
{
    return std::ranges::any_of(
        Labels(), [&](const auto& text) { return text.find(part) != std::string::npos; });
}

std::string Developer::LabelAfter(const std::string& start)
{
    const size_t label = Find(
        Item::Kind::Label, [&](const Item& item) { return item.Text.starts_with(start); }, start);
    return Items()[label].Text.substr(start.size());
}

bool Developer::IsPale(const std::string& button) { return Items()[Find(Item::Kind::Button, button)].IsPale; }

std::string Developer::FieldAfter(const std::string& label) { return Items()[FindField(label)].Text; }

void Developer::Press(const std::string& button) { Click(Find(Item::Kind::Button, button)); }

void Developer::PressButton(size_t number)
{
    // The count runs down through the captured number: with 2, two buttons are refused and the
    // third is pressed, so numbers start at 0.
    Click(Find(
        Item::Kind::Button, [&](const Item&) { return number-- == 0; }, "so many buttons"));
}

void Developer::Write(const std::string& label, const std::string& text)
{
    Click(FindField(label));
    engine::Input& input = engine::Input::Current();
    // Control and A select the old text, so that the typed text replaces it. An empty text types
    // nothing, so Backspace has to delete the selection.
    input.Keys.push_back({.Key = engine::Key::A, .Control = true});
    _hand.Hover(input.Pointer);
    input.Typed = text;
    if (text.empty())
        input.Keys.push_back({engine::Key::Backspace});
    _hand.Hover(input.Pointer);
    _program.Frames(1);
    _hand.Press(engine::Key::Return); // The field lets go of the keys.
    _program.Frames(2);
}

void Developer::Click(size_t item)
{
    const float bottom = engine::Screen::Current().Size.y - 40;
    // Turns the wheel until the item is in sight, reading its place anew after each frame because
    // scrolling moves it. It gives up after 100 turns and clicks where the item then is.
    for (int turn = 0; turn < 100 && !Items().at(item).IsInSight; ++turn) {
        _hand.Hover({100, bottom});
        _hand.Wheel(Items().at(item).Middle.y > bottom ? -2 : 2);
        _program.Frames(1);
    }
    const glm::vec2 place = Items().at(item).Middle;
    _hand.Hover(place);
    _hand.Down(place);
    _hand.Up();
    _program.Frames(1);
}

}
