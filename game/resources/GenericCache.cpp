#include "resources/GenericCache.h"

#include "core/DateUtils.h"
#include "engine/base/Bytes.h"
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/Settings.h"
#include "engine/base/Table.h"
#include "engine/base/Text.h"

#include <algorithm>
#include <cstdlib>

namespace fs = std::filesystem;

namespace resources {
namespace {

constexpr const char* VersionPlayerprefsKey = "GENERIC_DBCache_";
constexpr const char* GameVersionKey = "LastGameVersionCached";

// What a file holds, so that it is read as nothing else: "VOPlayer[]".
std::string Describe(const engine::ValueType& type)
{
    if (type.Class)
        return type.Class->Name;
    if (type.Item)
        return Describe(*type.Item) + (type.Key ? "{}" : "[]");
    return std::to_string(type.Kind);
}

}

bool GenericCache::CheckVersion()
{
    if (!_valid) {
        const engine::Settings& stored = engine::Settings::Stored();
        const int64_t moved = int64_t{stored.GetInt(VersionPlayerprefsKey)} - CacheVersionKey;
        _valid = stored.Has(VersionPlayerprefsKey) && stored.GetText(GameVersionKey) == _gameVersion
            && std::abs(moved) < CacheTolerance;
        if (!*_valid)
            ClearOutdatedCache();
    }
    return *_valid;
}

void GenericCache::Insert(
    const std::string& table, const engine::ValueType& type, const void* input, std::string_view identifier)
{
    engine::JsonWriter json(engine::JsonStyle::Compact, engine::JsonClasses::Named);
    InsertAny(table, {Describe(type), json.Value(type, input).Take()}, identifier);
}

void GenericCache::InsertAny(const std::string& table, const AnyRecord& record, std::string_view identifier)
{
    engine::JsonWriter json;
    json.BeginObject().Key("type").Text(record.Type).Key("value").Raw(record.Json).EndObject();
    _entries.push_back({table, std::string(identifier), json.Take()});
}

bool GenericCache::Fetch(const std::string& table, const engine::ValueType& type,
    const std::function<void*()>& add, std::string_view identifier)
{
    return ReadEntries(table, identifier, [&](std::string_view stored, const engine::JsonValue& value) {
        if (stored == Describe(type))
            engine::ReadJson(value, type, add(), engine::Existing::Replace);
    });
}

std::optional<std::vector<GenericCache::AnyRecord>> GenericCache::FetchAny(const std::string& table)
{
    std::vector<AnyRecord> records;
    const bool isWhole = ReadEntries(table, {}, [&](std::string_view type, const engine::JsonValue& value) {
        records.push_back({std::string(type), value.ToText()});
    });
    return isWhole ? std::optional(std::move(records)) : std::nullopt;
}

bool GenericCache::ReadEntries(const std::string& table, std::string_view identifier,
    const std::function<void(std::string_view, const engine::JsonValue&)>& read) const
{
    std::vector<fs::path> files;
    std::error_code error;
    if (!identifier.empty())
        files.push_back(PathOf(table, identifier));
    else
        for (const fs::directory_entry& file : fs::directory_iterator(_folder / table, error))
            files.push_back(file.path());
    std::ranges::sort(files);

    const auto fail = [this](const fs::path& file, const std::string& why) {
        engine::Log(engine::LogKind::Warning, "[Cache] " + file.string() + ": " + why);
        OnCacheReadError(file.string(), why);
        return false;
    };
    const core::DeviceTimes times;
    for (const fs::path& file : files) {
        const std::optional<std::string> text = engine::ReadFile(file);
        if (!text && identifier.empty())
            return fail(file, "it cannot be read");
        if (!text)
            continue; // An entry that was never written is no fault.
        try {
            const engine::JsonDocument document(*text);
            read(document.Root()["type"].AsText(), document.Root()["value"]);
        } catch (const engine::JsonError& damage) {
            return fail(file, damage.what());
        }
    }
    return true;
}

bool GenericCache::WriteNext()
{
    if (_entries.empty()) {
        if (!std::exchange(_hasFailed, false))
            SetVersion();
        OnCacheWriteFinished();
        return false;
    }
    if (engine::Settings::Stored().Has(GameVersionKey))
        engine::Settings::Stored().Delete(GameVersionKey); // half a cache must not count as a whole one
    const CacheEntry entry = std::move(_entries.front());
    _entries.erase(_entries.begin());
    std::error_code error;
    const fs::path file = PathOf(entry.Table, entry.Identifier);
    fs::create_directories(file.parent_path(), error);
    if (!engine::WriteFile(file, entry.Content)) {
        _hasFailed = true;
        OnCacheWriteError(entry.Table, entry.Identifier);
    }
    return true;
}

void GenericCache::WriteCacheNow()
{
    while (WriteNext()) { }
}

void GenericCache::ClearCache()
{
    engine::Settings::Stored().SetInt(VersionPlayerprefsKey, 0);
    ClearOutdatedCache();
}

void GenericCache::ClearCacheTable(const std::string& table)
{
    std::error_code error; // what cannot go is not valid either
    fs::remove_all(_folder / table, error);
}

void GenericCache::ClearOutdatedCache()
{
    std::error_code error;
    fs::remove_all(_folder, error);
}

// The name says nothing of the identifier, which may be any text.
fs::path GenericCache::PathOf(const std::string& table, std::string_view identifier) const
{
    return _folder / table / engine::ToUpper(engine::Md5(identifier));
}

void GenericCache::SetVersion()
{
    engine::Settings::Stored().SetInt(VersionPlayerprefsKey, CacheVersionKey);
    engine::Settings::Stored().SetText(GameVersionKey, _gameVersion);
}

}
