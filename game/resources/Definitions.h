#pragma once

#include "core/MessageBus.h"
#include "engine/base/Errors.h"

#include <map>
#include <string>

namespace resources {

// Base of the repositories: what was loaded, by name.
template <class TKey, class TValue>
class Definitions {
public:
    bool Contains(const TKey& key) const { return _defs.contains(key); }
    const std::map<TKey, TValue>& GetEntries() const { return _defs; }
    const TValue& GetEntry(const TKey& key) const
    {
        const auto found = _defs.find(key);
        if (found == _defs.end())
            throw engine::Error("Key " + key + " not found");
        return found->second;
    }

protected:
    void AddDefinition(const TKey& key, TValue def) { _defs.insert_or_assign(key, std::move(def)); }

private:
    std::map<TKey, TValue> _defs;
};

}
