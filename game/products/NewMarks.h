#pragma once

#include "engine/base/Settings.h"
#include "engine/base/Text.h"
#include "model/core/MongoId.h"

#include <set>
#include <string>
#include <vector>

namespace products {

// The ids of things that the player has not looked at yet. This device keeps them in one stored setting.
class NewMarks {
public:
    explicit NewMarks(const char* setting)
        : _setting(setting)
    {
    }

    bool Has(const core::MongoId& id) const { return _ids.contains(id); }

    void Set(const core::MongoId& id, bool isNew)
    {
        if (isNew)
            _ids.insert(id);
        else
            _ids.erase(id);
    }

    void Load()
    {
        const std::string stored = engine::Settings::Stored().GetText(_setting);
        const std::vector<std::string_view> ids = engine::Split(stored, ',');
        _ids = {ids.begin(), ids.end()};
    }

    // Stores the marks of these records in their order. Marks of things that are gone are left out.
    template <class Record>
    void Store(const std::vector<engine::Ref<Record>>& records) const
    {
        std::vector<std::string> marked;
        for (const engine::Ref<Record>& record : records) {
            if (Has(record->Id))
                marked.push_back(record->Id.Value());
        }
        engine::Settings::Stored().SetText(_setting, engine::Join(marked, ","));
    }

private:
    const char* _setting;
    std::set<core::MongoId> _ids;
};

}
