#pragma once

#include "engine/base/Handle.h"

#include <algorithm>
#include <vector>

namespace animation {

// Those who are told of something in every fixed step. Unlike an engine::Event, telling them allocates
// nothing. A listener that is gone or was removed hears no more, also in the middle of a round.
template <class Listener>
class Listeners {
public:
    void Add(engine::Handle<Listener> listener)
    {
        if (std::ranges::find(_all, listener) != _all.end())
            return;
        const auto free = std::ranges::find_if(_all, [](const auto& entry) { return !entry; });
        if (free == _all.end())
            _all.push_back(listener);
        else
            *free = listener;
    }

    void Remove(engine::Handle<Listener> listener)
    {
        std::ranges::replace(_all, listener, engine::Handle<Listener>());
    }

    template <class Call>
    void ForEach(Call call) const
    {
        for (size_t i = 0; i < _all.size(); ++i) {
            if (Listener* const listener = _all[i].Get())
                call(*listener);
        }
    }

private:
    std::vector<engine::Handle<Listener>> _all;
};

}
