/*
 * Interns the names of kinds in one set, so that two kinds are equal exactly when they point at
 * the same stored string.
 */
#include "world/GameEntityType.h"

#include <set>

namespace world {
namespace {

std::set<std::string>& Names()
{
    static std::set<std::string> names;
    return names;
}

}

GameEntityType::GameEntityType(const std::string& name)
{
    const auto [place, isNew] = Names().insert(name);
    if (!isNew)
        throw engine::Error("GameEntityType " + name + " already exists!");
    // Later insertions do not move the elements of a std::set, so this address stays valid.
    _name = &*place;
}

GameEntityType GameEntityType::Of(const std::string& name)
{
    const auto found = Names().find(name);
    if (found == Names().end())
        throw engine::InvalidCast("Cannot cast " + name + " to GameEntityType!");
    GameEntityType type;
    type._name = &*found;
    return type;
}

}
