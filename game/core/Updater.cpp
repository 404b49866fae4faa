/*
 * Drives the registered objects through one list and one loop, which the frame update and the
 * fixed step share. Each entry pairs a plain pointer with a weak reference to the object's life
 * token, so the loop can tell that an object is gone without touching it. Such an entry is dropped
 * when a pass reaches it.
 */
#include "core/Updater.h"
#include "engine/base/Log.h"

#include <algorithm>
#include <vector>

namespace core {

class ApplicationUpdater final : public IUpdater {
public:
    void AddUpdatable(IUpdatable& updatable) override
    {
        _updatetables.push_back({&updatable, updatable._life});
    }

    void RemoveUpdatable(IUpdatable& updatable) override
    {
        // Compares life tokens instead of addresses, since a new object may stand where a
        // destroyed one is still listed.
        const auto found = std::ranges::find_if(
            _updatetables, [&](const Entry& entry) { return entry.life.lock() == updatable._life; });
        if (found != _updatetables.end())
            _updatetables.erase(found);
    }

    void Update(float dtime) override { Pass(&IUpdatable::TimedUpdate, dtime); }
    void FixedUpdate(float dtime) override { Pass(&IUpdatable::OnFixedUpdate, dtime); }

private:
    struct Entry {
        IUpdatable* updatable;
        std::weak_ptr<void> life;
    };

    // Every call may change the list. Removing one that stands before the current one skips its neighbour.
    // One that throws is logged and stays.
    void Pass(bool (IUpdatable::*update)(float), float dtime)
    {
        for (size_t i = 0; i < _updatetables.size();) {
            // A copy, because the call may add updatables and so move the vector's storage.
            const Entry entry = _updatetables[i];
            bool stays = !entry.life.expired();
            if (stays)
                engine::Guard([&] { stays = (entry.updatable->*update)(dtime); });
            // The slot is compared before it is erased, since the call may have shifted the list.
            if (stays)
                ++i;
            else if (i < _updatetables.size() && _updatetables[i].updatable == entry.updatable)
                _updatetables.erase(_updatetables.begin() + static_cast<ptrdiff_t>(i));
            else if (!entry.life.expired())
                RemoveUpdatable(*entry.updatable); // it has moved up, or removed itself
        }
    }

    std::vector<Entry> _updatetables;
};

std::unique_ptr<IUpdater> MakeApplicationUpdater() { return std::make_unique<ApplicationUpdater>(); }

}
