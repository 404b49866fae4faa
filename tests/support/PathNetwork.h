#pragma once

#include "park/ParkManager.h"
#include "park/paths/PathFinder.h"
#include "support/Entities.h"
#include "world/CellExtensions.h"

namespace test {

// A spot at which nothing happens.
class PlainSpot : public engine::Living, public park::IActionSpot {
public:
    explicit PlainSpot(world::Cell cell)
        : Place(cell)
    {
    }

    glm::vec3 WorldPos() const override { return world::ToWorldPos(Place); }
    glm::vec3 OwnerPos() const override { return WorldPos(); }
    glm::vec3 CalcInteractionPos(park::IAgentController&, world::GameEntity&) const override
    {
        return WorldPos();
    }
    world::Cell Cell() const override { return Place; }
    float Chance() const override { return 1; }
    bool MayInteract(const world::GameEntity&) const override { return !Refuses; }
    bool Occupied() const override { return _isOccupied; }
    void Occupy() override { _isOccupied = true; }
    void UnOccupy() override { _isOccupied = false; }
    void ExecuteAction(world::GameEntity&, std::function<void()> onDone) override { onDone(); }

    world::Cell Place;
    bool Refuses = false;

private:
    bool _isOccupied = false;
};

// The paths of loaded grounds, which count their changes.
struct PathNetwork {
    PathNetwork() { Bus.Publish(park::CompleteParkHandledMessage{this}); }

    engine::Ref<park::NavRect> Add(int x, int y, int size = 4, bool isForStrolling = true)
    {
        const auto rect = engine::MakeRef<park::NavRect>(x, y, size, size, isForStrolling);
        Paths.AddNavRect(rect);
        return rect;
    }

    template <class Spot = PlainSpot>
    engine::Handle<Spot> AddSpot(int x, int y)
    {
        const auto spot = engine::MakeRef<Spot>(world::Cell::GetCell(x, y, 0));
        Spots.push_back(spot);
        Paths.RegisterActionSpot(spot.Get());
        return spot.Get();
    }

    engine::Ref<world::GameEntity> MakeEntity(int x, int y, int width = 1, int height = 1)
    {
        return world::MakeEntity(Bus, world::LAYER_GAME_OBJECT, world::Cell::GetCell(x, y, 0),
            world::CellSet(0, 0, width, height, 0, 1));
    }

    engine::Handle<park::NavRect> RectAt(int x, int y) const
    {
        return Paths.GetNavRectContainingCell(world::Cell::GetCell(x, y, 0));
    }

    core::MessageBus Bus;
    park::PathManager Paths{Bus};
    std::vector<engine::Ref<PlainSpot>> Spots;
    int Changes = 0;
    engine::Subscription Counting = Paths.RegisterForPathNetworkChanges([this] { ++Changes; });
};

}
