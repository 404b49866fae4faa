#pragma once

#include "engine/base/Values.h"
#include "model/core/MongoId.h"
#include "model/economy/BalanceRules.h"

// Laying, moving and removing tiles and decorations. Only the developers' scene builds.
namespace park {

// The fields that the changes of both kinds share.
struct CreateEntityCommand {
    static constexpr bool kForDevelopers = true;

    core::MongoId PrototypeId;
    int CellX = 0, CellY = 0, CellZ = 0;
    float Rotation = 0;
    float Scale = 1;
    core::MongoId NewId; // The game makes one up when it is empty.

    static const engine::Table kTable;
};

struct CreateEntityFromInventoryCommand : CreateEntityCommand {
    core::MongoId UserProductId; // the warehouse's entry that gives a unit; without one the object is free

    static const engine::Table kTable;
};

struct UpdateEntityCommand {
    static constexpr bool kForDevelopers = true;

    core::MongoId InstanceId;
    int CellX = 0, CellY = 0;
    float Rotation = 0;
    float Scale = 1;

    static const engine::Table kTable;
};

// Puts a unit back into the warehouse, which does not count as built when it is placed again.
struct RemoveEntityCommand {
    static constexpr bool kForDevelopers = true;

    core::MongoId InstanceId;
    core::MongoId UserProductId; // the entry that has got the unit

    static const engine::Table kTable;
};

struct CreateGroundCommand : CreateEntityFromInventoryCommand {
    void Apply(model::Club& club);
    static const engine::Table kTable;
};

struct UpdateGroundCommand : UpdateEntityCommand {
    void Apply(model::Club& club);
    static const engine::Table kTable;
};

struct RemoveGroundCommand : RemoveEntityCommand {
    void Apply(model::Club& club);
    static const engine::Table kTable;
};

struct CreateDecorationCommand : CreateEntityFromInventoryCommand {
    void Apply(model::Club& club);
    static const engine::Table kTable;
};

struct UpdateDecorationCommand : UpdateEntityCommand {
    void Apply(model::Club& club);
    static const engine::Table kTable;
};

struct RemoveDecorationCommand : RemoveEntityCommand {
    void Apply(model::Club& club);
    static const engine::Table kTable;
};

// Notes whether a path leads from the entrance to a decoration. The server believes it: nothing depends on
// it.
struct PathConnectionChangedCommand {
    static constexpr bool kForDevelopers = true;

    core::MongoId InstanceId;
    bool Connected = false;

    void Apply(model::Club& club);
    static const engine::Table kTable;
};

// The answer to a paid end of building work. No work takes time yet, so nothing reads it.
struct FinishBuildingResponse : economy::PaymentResponse {
    engine::JsonText Data;

    static const engine::Table kTable;
};

}
