#pragma once

#include "core/MessageBus.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Ref.h"
#include "park/paths/NavRect.h"

#include <typeinfo>

namespace park {

// Where the agents of one instance can walk, and the spots at which they can do something. Modules of the
// entities add both. Wherever several answers are as good, the one that was added first wins.
class PathManager final : public engine::Living {
public:
    explicit PathManager(core::IMessageBus& bus);
    ~PathManager() override;

    // It is null while the grounds have no entrance, and becomes null when its rectangle is removed.
    engine::Handle<NavRect> ParkEntrance;

    // Returns whether the grounds have been loaded. Until then no listener is called.
    bool Initialized() const { return _parkInitialized; }
    void Unload() { _parkInitialized = false; } // The grounds go, and may be loaded again.
    void DeInitialize(); // They go for good.

    // Each of these tells the listeners once.
    void AddNavRect(const engine::Ref<NavRect>& rect) { AddNavRects({rect}); }
    void AddNavRects(const std::vector<engine::Ref<NavRect>>& rects);
    void RemoveNavRect(const engine::Ref<NavRect>& rect) { RemoveNavRects({rect}); }
    void RemoveNavRects(std::vector<engine::Ref<NavRect>> rects);

    // The listener is called inside each change of the rectangles, and when the grounds have been loaded.
    [[nodiscard]] engine::Subscription RegisterForPathNetworkChanges(std::function<void()> callback)
    {
        return _changed.Subscribe(std::move(callback));
    }
    void NotifyOfPathNetworkChange();

    const std::vector<engine::Ref<NavRect>>& GetNavRects() const { return _navRects; } // the live list
    NavRects GetNavRectsInPark(bool strollingAreasOnly) const;
    // These return null when there is none. Distances are measured to the centres.
    engine::Handle<NavRect> GetNavRectContainingCell(world::Cell cell) const;
    engine::Handle<NavRect> GetClosestNavRectToPosition(const glm::vec3& point) const;
    engine::Handle<NavRect> GetClosestNavRectToPosition(world::Cell cell) const;

    // A spot is filed at the cell that it has now, and stays there until it is registered again, is taken
    // out or is gone. Taking out an unknown one does nothing. The listeners are not told.
    void RegisterActionSpot(engine::Handle<IActionSpot> spot);
    void UnRegisterActionSpot(engine::Handle<IActionSpot> spot);
    ActionSpotList GetActionSpots() const;
    ActionSpotList GetActionSpotsInNavRect(const NavRect& rect) const; // column by column

    // Returns the first spot of the rectangle, column by column, for which the test is true.
    template <class Test>
    engine::Handle<IActionSpot> FindActionSpotIn(const world::Rectangle2D& area, Test test) const
    {
        for (int x = area.X; x < area.X2(); ++x) {
            const Column* const column = _actionSpotsByXByY.Find(x);
            for (int y = area.Y; column && y < area.Y2(); ++y) {
                const ActionSpotList* const spots = column->Find(y);
                for (size_t i = 0; spots && i < spots->size(); ++i) {
                    if (const auto& spot = (*spots)[i]; spot && test(*spot))
                        return spot;
                }
            }
        }
        return {};
    }

    // These two return a spot that is free for the entity and of exactly the class M, not of a derived one.
    template <class M>
    engine::Handle<M> GetActionSpot(const world::GameEntity& entity, int x, int y) const
    {
        return engine::HandleCast<M>(GetActionSpot(typeid(M), entity, x, y));
    }
    // This one searches the square rings 1 to range - 1 around the cell, each clockwise from its top left
    // corner. It never looks at the cell itself.
    template <class M>
    engine::Handle<M> GetNearestActionSpot(const world::GameEntity& entity, world::Cell cell, int range) const
    {
        return engine::HandleCast<M>(GetNearestActionSpot(typeid(M), entity, cell, range));
    }

private:
    using Column = engine::OrderedMap<int, ActionSpotList>;

    engine::Handle<IActionSpot> GetActionSpot(
        const std::type_info& kind, const world::GameEntity& entity, int x, int y) const;
    engine::Handle<IActionSpot> GetNearestActionSpot(
        const std::type_info& kind, const world::GameEntity& entity, world::Cell cell, int range) const;
    void OnCompleteParkHandled();

    std::vector<engine::Ref<NavRect>> _navRects;
    engine::OrderedMap<int, Column> _actionSpotsByXByY;
    engine::Event<> _changed;
    engine::Subscription _token;
    bool _parkInitialized = false;
};

}
