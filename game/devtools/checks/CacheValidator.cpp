/*
 * Tests the disk cache by reading its tables, writing the records back and comparing a second read
 * with the first. StartValidation waits until the cache is idle, keeps the records in
 * _currentCache and notes problems in _failedReads. TestWrites then empties the cache, inserts the
 * kept records and adds its own failures to the same map. The final state depends only on whether
 * that map is empty. DrawStatus can run between any two frames of the routine and shows what has
 * been gathered so far.
 */
#include "devtools/checks/CacheValidator.h"

#include "engine/overlay/Overlay.h"
#include "net/LocalizationResponses.h"

#include <fmt/format.h>

#include <algorithm>

namespace devtools {
namespace {

using resources::DBCacheConfig;
using resources::GenericCache;

// Returns whether the record of the first read has all that the one of the second has.
bool Covers(const GenericCache::AnyRecord& first, const GenericCache::AnyRecord& second)
{
    using TextPart = net::GetLocalizationTableResponse;
    // Only two localization records are compared by content. All other pairs, also those of
    // different types, must be equal as they stand.
    if (first.Type != TextPart::kTable.Name || second.Type != first.Type)
        return first == second;
    // std::ranges::includes needs both sides sorted. Texts a, b, c cover a and c, but not the
    // other way round.
    return std::ranges::includes(engine::FromJson<TextPart>(first.Json).Loca.Texts,
        engine::FromJson<TextPart>(second.Json).Loca.Texts);
}

}

bool CacheValidator::AreEqual(const Records& second, const Records& first)
{
    Records unpaired = first;
    for (const GenericCache::AnyRecord& record : second) {
        const auto partner =
            std::ranges::find_if(unpaired, [&](const auto& other) { return Covers(other, record); });
        if (partner == unpaired.end())
            return false;
        // A record can be partner only once. Otherwise a first read of A, B would match a second
        // read of A, A.
        unpaired.erase(partner);
    }
    return unpaired.empty();
}

// Entries that wait would keep the cache busy for good unless somebody starts to write them.
engine::Routine CacheValidator::WaitForCache()
{
    while (_cache->CacheIsBusy()) {
        _cache->WriteCache();
        co_await engine::NextFrame();
    }
}

engine::Routine CacheValidator::StartValidation()
{
    _currentValidationState = ValidationState::waiting;
    co_await WaitForCache();
    _currentValidationState = ValidationState::testing;
    _currentCache = {};
    _failedReads = {};
    for (const std::string& table : DBCacheConfig::Tables()) {
        // A table that cannot be read gets no entry in _currentCache, so TestWrites does not try
        // it and its reason stays as it is.
        if (std::optional<Records> records = _cache->CacheHandler().FetchAny(table))
            _currentCache[table] = std::move(*records);
        else
            _failedReads[table] = "could not be read";
    }
    if (AlsoTestWrites)
        co_await TestWrites();
    _currentValidationState = _failedReads.empty() ? ValidationState::success : ValidationState::error;
}

engine::Routine CacheValidator::TestWrites()
{
    GenericCache& cache = _cache->CacheHandler();
    // The cache is emptied before the inserts, so that the second read cannot find the old entries
    // beside the new ones.
    cache.ClearCache();
    // The subscription has to live in this routine until the writes are done, because errors may
    // be reported during the wait below.
    const engine::Subscription writeErrors =
        cache.OnCacheWriteError.Subscribe([this](const std::string& table, const std::string& identifier) {
            _failedReads[table + "/" + identifier] = " could not be written";
        });
    for (const auto& [table, records] : _currentCache) {
        // The position makes the identifiers unique within a table: the third record of a table
        // "x" becomes "x2".
        for (size_t i = 0; i < records.size(); ++i)
            cache.InsertAny(table, records[i], table + std::to_string(i));
    }
    // Reading before the cache is idle could miss entries that still wait to be written.
    co_await WaitForCache();

    for (const auto& [table, records] : _currentCache) {
        const std::optional<Records> again = cache.FetchAny(table);
        if (!again)
            _failedReads[table] = " could not be loaded twice";
        else if (!AreEqual(*again, records))
            _failedReads[table] = " was different after second serialization";
    }
    cache.ClearCache();
}

void CacheValidator::DrawStatus() const
{
    DrawLine("Cache:", ValidationStyle::normal);
    if (_currentValidationState == ValidationState::error)
        DrawLine("failed", ValidationStyle::error);
    else if (_currentValidationState == ValidationState::success)
        DrawLine("success", ValidationStyle::success);
    else if (_currentValidationState != ValidationState::none)
        engine::overlay::Label(engine::NameOf(_currentValidationState));

    if (!_currentCache.empty())
        DrawLine("cached data:", ValidationStyle::success);
    for (const auto& [table, records] : _currentCache)
        DrawLine(fmt::format("-{}({})", table, records.size()), ValidationStyle::success);
    if (!_failedReads.empty())
        DrawLine("Failed reads:", ValidationStyle::error);
    for (const auto& [key, reason] : _failedReads)
        DrawLine(fmt::format("-{} {}", key, reason), ValidationStyle::error);
}

}
