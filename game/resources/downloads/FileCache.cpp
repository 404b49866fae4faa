#include "resources/downloads/FileCache.h"

#include "engine/base/Bytes.h"
#include "engine/base/Calendar.h"
#include "engine/base/Clock.h"
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstdio>

namespace resources {
namespace {

namespace fs = std::filesystem;

// It goes by the 16-bit units of the text.
uint32_t TextHashOf(const std::string& text)
{
    uint32_t hash = 0;
    for (const uint32_t letter : engine::ToCodePoints(text)) {
        if (letter > 0xFFFF)
            hash = hash * 31 + 0xD800 + ((letter - 0x10000) >> 10);
        hash = hash * 31 + (letter > 0xFFFF ? 0xDC00 + (letter & 0x3FF) : letter);
    }
    return hash;
}

bool HasExpired(const std::string& date)
{
    if (date.empty())
        return false;
    engine::CalendarTime time;
    if (std::sscanf(date.c_str(), "%4d-%2d-%2d%*1[ T]%2d:%2d:%2d", &time.Year, &time.Month, &time.Day,
            &time.Hour, &time.Minute, &time.Second)
        < 3)
        throw engine::ArgumentError("this is no date: " + date);
    return engine::FromLocal(time) <= engine::Clock::Current().UnixMilliseconds();
}

void Delete(const fs::path& file)
{
    std::error_code missing;
    fs::remove(file, missing);
}

}

const engine::Table CacheEntity::kTable = engine::Describe<CacheEntity>("CacheEntity",
    {
        {"ExpireDate", &CacheEntity::ExpireDate},
        {"Hash", &CacheEntity::Hash},
        {"PathToFile", &CacheEntity::PathToFile},
        {"Url", &CacheEntity::Url},
    });

const engine::Table UrlEntityPair::kTable = engine::Describe<UrlEntityPair>(
    "UrlEntityPair", {{"Obj", &UrlEntityPair::Obj}, {"Key", &UrlEntityPair::Key}});

const engine::Table CacheWrapper::kTable =
    engine::Describe<CacheWrapper>("CacheWrapper", {{"CachedFiles", &CacheWrapper::CachedFiles}});

const engine::Table FileCache::kTable =
    engine::Describe<FileCache, engine::Component>("FileCache", {{"ShowLogs", &FileCache::ShowLogs}});

fs::path FileCache::PathToCache() const { return engine::DataFolder() / "Cache" / _cacheName; }

fs::path FileCache::GetUrlHash(const std::string& url) const
{
    return PathToCache() / fmt::format("{:X}", TextHashOf(url));
}

std::string FileCache::HashData(std::string_view bytes) { return engine::Sha256(bytes); }

void FileCache::LoadCache(const std::string& cacheName)
{
    if (cacheName.empty() || cacheName.starts_with('.')
        || cacheName.find_first_of(std::string_view("/\0", 2)) != std::string::npos)
        throw engine::ArgumentError("this is no name for a cache: " + cacheName);
    _cacheName = cacheName;
    std::error_code ignored; // A failure shows when a file is written.
    fs::create_directories(PathToCache(), ignored);
    try {
        _index = engine::FromJson<CacheWrapper>(engine::ReadFile(PathToCacheConfig()).value_or("{}"));
    } catch (const engine::JsonError&) {
        _index = {};
    }
}

void FileCache::SaveCache() const { engine::WriteFile(PathToCacheConfig(), engine::ToJson(_index)); }

void FileCache::CleanUpCache()
{
    Tell("Cleaning up cache");
    std::vector<UrlEntityPair>& entries = _index.CachedFiles;
    for (size_t i = entries.size(); i-- > 0;) {
        if (!HasExpired(entries[i].Obj.ExpireDate))
            continue;
        Tell("Deleting file " + entries[i].Key + " because file was expired!");
        Delete(GetUrlHash(entries[i].Key));
        entries.erase(entries.begin() + static_cast<ptrdiff_t>(i));
    }
}

void FileCache::ClearCache()
{
    Tell(fmt::format("Clearing Cache | Deleting {} entries", _index.CachedFiles.size()));
    for (const UrlEntityPair& entry : _index.CachedFiles)
        Delete(GetUrlHash(entry.Key));
    Delete(PathToCacheConfig());
}

void FileCache::AddToCache(const std::string& url, std::string_view bytes, const std::string& expireDate)
{
    if (HasCached(url)) {
        Tell("File already cached! Not caching again!", engine::LogKind::Warning);
        return;
    }
    engine::WriteFile(GetUrlHash(url), bytes);
    _index.CachedFiles.push_back({{expireDate, HashData(bytes), GetUrlHash(url), url}, url});
    SaveCache();
}

bool FileCache::HasCached(const std::string& url) const { return ReadCached(url).has_value(); }

bool FileCache::HasCached(const std::string& url, const std::string& hash) const
{
    const std::optional<std::string> bytes = ReadCached(url);
    return bytes && HashData(*bytes) == hash;
}

std::optional<std::string> FileCache::ReadCached(const std::string& url) const
{
    std::optional<std::string> bytes = engine::ReadFile(GetUrlHash(url));
    if (!bytes)
        return {};
    const std::string hash = HashData(*bytes);
    if (std::ranges::none_of(_index.CachedFiles,
            [&](const auto& entry) { return entry.Key == url && entry.Obj.Hash == hash; }))
        return {};
    Tell("File is cached: " + url);
    return bytes;
}

void FileCache::Tell(const std::string& text, engine::LogKind kind) const
{
    if (ShowLogs)
        engine::Log(kind, "[Cache] - " + text);
}

}
