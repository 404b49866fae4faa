#pragma once

#include "engine/base/Event.h"
#include "world/CellExtensions.h"

#include <string>

namespace feedback {

// What a floating text says and where it is. Words and place are asked for anew in each frame.
class IScrollingMessageStateProvider {
public:
    virtual ~IScrollingMessageStateProvider() = default;

    virtual std::string Text() const = 0; // a key, or a finished text
    virtual world::Cell Cell() const = 0; // Texts of one cell take turns.
    virtual glm::vec3 WorldPosition() const = 0;

    engine::Event<> Kill; // Ends the text early, also while it still waits for its turn.
};

// Words that stay the same over one cell.
class ScrollingMessageStateProvider final : public IScrollingMessageStateProvider {
public:
    ScrollingMessageStateProvider(std::string key, world::Cell cell)
        : _locakey(std::move(key))
        , _cell(cell)
    {
    }

    std::string Text() const override { return _locakey; }
    world::Cell Cell() const override { return _cell; }
    glm::vec3 WorldPosition() const override { return world::ToWorldPos(_cell); }

private:
    std::string _locakey;
    world::Cell _cell;
};

}
