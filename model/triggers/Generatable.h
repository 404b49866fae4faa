#pragma once

#include "engine/base/Values.h"

// What a server that generates tasks may choose from. Each record names its class by its "_id"; the classes
// are hidden, because the game only has to read them.
namespace triggers {

struct VOGeneratableCondition {
    virtual ~VOGeneratableCondition() = default;

    bool CalcStartCount = false;
    int Chance = 0; // percent

    virtual const char* GenerateType() const = 0; // Returns the class of the condition that is generated.
    static const engine::Table* ClassFor(const engine::JsonValue& json);
    static const engine::Table kTable;
};

struct VOGeneratableAction {
    virtual ~VOGeneratableAction() = default;

    int MinAmount = 0;
    int MaxAmount = 0;

    virtual const char* GenerateType() const = 0; // Returns the class of the action that is generated.
    static const engine::Table* ClassFor(const engine::JsonValue& json);
    static const engine::Table kTable;
};

}
