#pragma once

#include "engine/base/Event.h"
#include "engine/base/Log.h"
#include "engine/base/Ref.h"
#include "engine/scene/Component.h"

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace resources {

struct CacheEntity {
    std::string ExpireDate; // local time, "2027-01-15" or "2027-01-15 08:00:00"; empty when it never expires
    std::string Hash; // the SHA-256 of the file
    std::string PathToFile; // It is only written: the path that counts is computed from the address.
    std::string Url;

    static const engine::Table kTable;
};

struct UrlEntityPair {
    CacheEntity Obj;
    std::string Key; // the address

    static const engine::Table kTable;
};

struct CacheWrapper {
    std::vector<UrlEntityPair> CachedFiles;

    static const engine::Table kTable;
};

// Files from the web in a folder of the data folder, with an index. Two addresses may share the name of their
// file, so a file counts as cached only while it has the hash that the index names.
class FileCache : public engine::Component {
public:
    bool ShowLogs = false;

    virtual std::filesystem::path PathToCache() const;
    std::filesystem::path PathToCacheConfig() const { return PathToCache() / "cache.json"; }
    std::filesystem::path GetUrlHash(const std::string& url) const; // Returns the file of an address.
    static std::string HashData(std::string_view bytes);

    // A damaged index is an empty one. A name that is not one plain folder name throws.
    void LoadCache(const std::string& cacheName);
    void SaveCache() const;
    void CleanUpCache(); // Removes what has expired. The next SaveCache writes the shorter index.
    void ClearCache(); // Deletes the files and the index file, and keeps the list.

    void AddToCache(const std::string& url, std::string_view bytes, const std::string& expireDate);
    bool HasCached(const std::string& url) const;
    bool HasCached(const std::string& url, const std::string& hash) const;

    static const engine::Table kTable;

protected:
    const std::string& CacheName() const { return _cacheName; }
    std::optional<std::string> ReadCached(const std::string& url) const; // It does not look at the expiry.

private:
    void Tell(const std::string& text, engine::LogKind kind = engine::LogKind::Log) const;

    std::string _cacheName = "Default";
    CacheWrapper _index;
};

// The same for downloaded objects of a type.
template <class T>
class AbstractCache : public FileCache {
public:
    engine::Event<const std::string&, const engine::Ref<T>&> EventFileDownloaded; // with its address

    using FileCache::AddToCache;
    virtual void AddToCache(const std::string& url, const T& instance, const std::string& expireDate) = 0;

    void DownloadToCache(const std::string& url, const std::string& expireDate)
    {
        StartRoutine(DownloadAndCache(url, expireDate));
    }

    // It is empty when the address is not cached.
    engine::Ref<T> TryGetCachedEntity(const std::string& url) const
    {
        const std::optional<std::string> bytes = ReadCached(url);
        return bytes ? ObjectFromBytes(*bytes) : nullptr;
    }

protected:
    virtual engine::Routine DownloadAndCache(std::string url, std::string expireDate) = 0;
    virtual engine::Ref<T> ObjectFromBytes(std::string_view bytes) const = 0;
};

}
