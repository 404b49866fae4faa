#pragma once

#include "devtools/editor/SnappableObject.h"
#include "engine/base/Ref.h"

#include <string>
#include <vector>

namespace devtools {

struct ContainedItem {
    std::string Identifier;
    int Amount = 0;
    bool Collected = false;

    static const engine::Table kTable;
};

// What stands where on the grounds. A cell's y is the depth of the ground, and its z the height.
struct IDBInfo {
    virtual ~IDBInfo() = default;

    std::string identifier;
    int cell_x = 0, cell_y = 0, cell_z = 0;

    static const engine::Table kTable;
};

// The record of a placed object.
struct DBInfo : IDBInfo {
    std::string type;
    float rotation = 0; // degrees
    float scale = 1;
    std::vector<std::string> extension_ids;
    std::vector<ContainedItem> items;

    static const engine::Table kTable;
};

struct EnclosureDBInfo : DBInfo {
    std::string animal_id;
    int animal_amount = 0, play = 0, food = 0, care = 0;

    static const engine::Table kTable;
};

class IDatabaseComponent {
public:
    virtual ~IDatabaseComponent() = default;
    virtual engine::Ref<IDBInfo> GetDBInfo() const = 0; // Returns a new record.
    virtual engine::Object& SceneObject() const = 0;
};

// Describes a placed object in the prefab of a layout. The object's first child is its model, whose turn is
// the rotation. While the debug view is shown, icons mark its place.
//     Gate at="4 0 7" + DatabaseComponent Identifier=gate Type=building
//         Model turned="0 90 0"
class DatabaseComponent : public SnappableObject, public IDatabaseComponent {
public:
    std::string Identifier, Type;
    std::vector<ContainedItem> ContainedItems;
    std::vector<std::string> IgnoreExtensions;

    // These return the position in the world, rounded to whole numbers.
    int X() const { return Rounded(0); }
    int Y() const { return Rounded(1); }
    int Z() const { return Rounded(2); }

    engine::Ref<IDBInfo> GetDBInfo() const override;
    engine::Object& SceneObject() const override { return GetObject(); }

    void Update(float) override;

    static const engine::Table kTable;

protected:
    void Fill(DBInfo& info) const;

private:
    int Rounded(int axis) const;
};

class EnclosureDatabaseComponent final : public DatabaseComponent {
public:
    std::string AnimalId;
    int AnimalAmount = 0, NeedPlayDelta = 0, NeedFoodDelta = 0, NeedCareDelta = 0;

    engine::Ref<IDBInfo> GetDBInfo() const override;

    static const engine::Table kTable;
};

}
