#pragma once

#include "core/Services.h"
#include "devtools/checks/IValidation.h"
#include "engine/base/OrderedMap.h"
#include "resources/DBCache.h"

#include <vector>

namespace devtools {

// Reads every table of the disk cache, writes it back, reads it again and compares. It leaves the cache
// empty, because what it has written back has other identifiers than the game looks for.
class CacheValidator final : public IValidation {
public:
    using Records = std::vector<resources::GenericCache::AnyRecord>;

    bool AlsoTestWrites = true;

    engine::Routine StartValidation() override;
    void DrawStatus() const override;

    // Returns whether two reads of a table hold the same, in whatever order.
    static bool AreEqual(const Records& second, const Records& first);

private:
    engine::Routine WaitForCache();
    engine::Routine TestWrites();

    ValidationState _currentValidationState = ValidationState::none;
    engine::OrderedMap<std::string, Records> _currentCache; // by table
    engine::OrderedMap<std::string, std::string> _failedReads; // reasons, by table or by "table/identifier"
    core::EnsuredService<resources::DBCache> _cache;
};

}
