#pragma once

#include "engine/base/Enum.h"
#include "engine/base/Ref.h"
#include "model/core/MongoId.h"

#include <string>
#include <vector>

namespace park {

constexpr int kTileSize = 4; // cells along each side of a ground tile, and the grid on which tiles lie

// Something that a club has built. Its cell is the corner of its footprint with the lowest x and y.
struct VOParkObject {
    virtual ~VOParkObject() = default;

    core::MongoId Id;
    int cell_x = 0, cell_y = 0, cell_z = 0;
    float Scale = 0;
    float Rotation = 0; // degrees

    virtual std::string TemplateId() const { return "0"; }

    static const engine::Table kTable;
};

struct VOGround : VOParkObject {
    core::MongoId ground_id;

    std::string TemplateId() const override { return ground_id.Value(); }

    static const engine::Table kTable;
};

struct VODecoration : VOParkObject {
    core::MongoId decoration_id;
    bool ConnectedToEntrance = false; // as the game has last reported it

    std::string TemplateId() const override { return decoration_id.Value(); }

    static const engine::Table kTable;
};

// One kind of thing that can be built. The product with the same id is its unit in the warehouse.
struct VOParkObjectTemplate {
    core::MongoId Id;
    int Width = 0, Height = 0; // cells, while it is not turned
    bool Rotatable = false;
    bool Unique = false; // A club has one at most.

    static const engine::Table kTable;
};

struct VOGroundTemplate : VOParkObjectTemplate {
    static const engine::Table kTable;
};

NAMED_ENUM(DecorationType, plant, object)

struct VODecorationTemplate : VOParkObjectTemplate {
    DecorationType Type{};

    static const engine::Table kTable;
};

struct GetGamePrototypesResponse {
    std::vector<engine::Ref<VOGroundTemplate>> Grounds;
    std::vector<engine::Ref<VODecorationTemplate>> Decorations;

    static const engine::Table kTable;
};

}
