#pragma once

#include "engine/base/Table.h"

#include <string>
#include <string_view>
#include <vector>

namespace animation {

struct Property {
    std::string Name;
    std::string Value;
    std::string Type{}; // An example is "Integer".

    static const engine::Table kTable;
};

// A numbered record of an entity file: an actor, an animation or an event. It is no entity of the grounds.
struct Entity {
    int Id = 0;
    std::string SystemName;
    std::string Name; // Only JSON files have it.
    std::string Type;
    std::vector<Property> Properties;
    std::vector<int> Referencing; // the ids of related entities

    // Of two properties with one name the first counts. A value that cannot be read is like an absent one.
    bool HasProperty(std::string_view key) const;
    std::string GetStringProperty(std::string_view key, std::string defaultValue = {}) const;
    int GetIntProperty(std::string_view key, int defaultValue) const;
    float GetFloatProperty(std::string_view key, float defaultValue) const;
    bool GetBoolProperty(std::string_view key, bool defaultValue) const; // Any whole number but 0 is true.

    static const engine::Table kTable;
};

// The root of a JSON entity file.
struct EntityImport {
    std::vector<Entity> Entities;

    static const engine::Table kTable;
};

}
