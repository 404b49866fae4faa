#pragma once

#include "engine/base/Errors.h"

#include <string>

namespace world {

// The kind of an entity, such as "grounds". Each kind is declared once, as a constant of a derived class, and
// is equal to itself only; a GameEntityType() is none.
class GameEntityType {
public:
    GameEntityType() = default;
    static GameEntityType Of(const std::string& name); // throws when no kind has that name

    const std::string& TypeString() const
    {
        if (!_name)
            engine::ThrowNull(typeid(GameEntityType).name());
        return *_name;
    }
    explicit operator bool() const { return _name; }
    bool operator==(const GameEntityType&) const = default;

protected:
    explicit GameEntityType(const std::string& name); // throws when it is declared already

private:
    const std::string* _name = nullptr;
};

}
