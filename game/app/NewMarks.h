#pragma once

#include "engine/base/Settings.h"
#include "engine/base/Text.h"
#include "model/core/MongoId.h"

#include <algorithm>
#include <string>
#include <vector>

namespace app {

// The things that the player has got and not yet looked at. This device keeps their ids under one key.
struct NewMarks {
    void Add(const core::MongoId& id) const
    {
        const std::string marked = engine::Settings::Stored().GetText(Key);
        engine::Settings::Stored().SetText(Key, marked.empty() ? id.Value() : marked + "," + id.Value());
    }

    bool Has(const core::MongoId& id) const
    {
        const std::string marked = engine::Settings::Stored().GetText(Key);
        return std::ranges::count(engine::Split(marked, ','), id.Value()) > 0;
    }

    // Replaces all marks by those of the things for which `isNew` holds, in their order.
    template <class T, class F>
    void Set(const std::vector<engine::Ref<T>>& things, F isNew) const
    {
        std::vector<std::string> marked;
        for (const engine::Ref<T>& thing : things) {
            if (isNew(thing))
                marked.push_back(thing->Id.Value());
        }
        engine::Settings::Stored().SetText(Key, engine::Join(marked, ","));
    }

    void Reset() const
    {
        if (!engine::Settings::Stored().GetText(Key).empty())
            engine::Settings::Stored().SetText(Key, "");
    }

    // Returns those that are marked, in the order in which they came.
    template <class T>
    std::vector<engine::Ref<T>> Among(const std::vector<engine::Ref<T>>& owned) const
    {
        const std::string marked = engine::Settings::Stored().GetText(Key);
        std::vector<engine::Ref<T>> found;
        for (const std::string_view id : engine::Split(marked, ',')) {
            if (const engine::Ref<T> thing = core::FindById(owned, id))
                found.push_back(thing);
        }
        return found;
    }

    const char* Key;
};

}
