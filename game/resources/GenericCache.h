#pragma once

#include "engine/base/Event.h"
#include "engine/base/Values.h"

#include <filesystem>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace resources {

// Files with what the server rarely changes, in a folder for each table. They are valid together, as long as
// the server's stamp has not moved and the same program reads them that wrote them; else they all go.
class GenericCache {
public:
    static constexpr int CacheTolerance = 120; // seconds between two stamps that mean the same data

    GenericCache(std::filesystem::path folder, std::string gameVersion)
        : _folder(std::move(folder))
        , _gameVersion(std::move(gameVersion))
    {
    }

    bool CacheEnabled = true;
    int CacheVersionKey = 0; // the server's stamp

    bool CheckVersion(); // once a run

    // Keeps the entry as it is now, to be written later.
    template <class M>
    void Insert(const std::string& table, const M& input, std::string_view identifier = {})
    {
        Insert(table, *engine::ValueTypeOf<M>(), &input, identifier);
    }
    void Insert(const std::string& table, const engine::ValueType& type, const void* input,
        std::string_view identifier);

    // The entry of that identifier, or all of the table: those of this type. Nothing when a file is damaged.
    template <class M>
    std::optional<std::vector<M>> Fetch(const std::string& table, std::string_view identifier = {})
    {
        std::vector<M> entries;
        const bool isWhole = Fetch(
            table, *engine::ValueTypeOf<M>(), [&] { return &entries.emplace_back(); }, identifier);
        return isWhole ? std::optional(std::move(entries)) : std::nullopt;
    }
    // `add` gives the place for one more entry.
    bool Fetch(const std::string& table, const engine::ValueType& type, const std::function<void*()>& add,
        std::string_view identifier = {});

    // An entry as it lies on the disk, for whoever does not know its type.
    struct AnyRecord {
        std::string Type, Json;
        bool operator==(const AnyRecord&) const = default;
    };
    void InsertAny(const std::string& table, const AnyRecord& record, std::string_view identifier);
    std::optional<std::vector<AnyRecord>> FetchAny(
        const std::string& table); // Nothing when a file is damaged.

    engine::Event<const std::string&, const std::string&> OnCacheWriteError; // table and identifier
    engine::Event<const std::string&, const std::string&> OnCacheReadError; // the file, and what is wrong
    engine::Event<> OnCacheWriteFinished; // No entry waits any more.

    bool HasEntriesToWrite() const { return !_entries.empty(); }
    // Writes the next entry. False: there is none, and the cache is valid from now on, unless one failed.
    bool WriteNext();
    void WriteCacheNow();

    void ClearCache();
    void ClearCacheTable(const std::string& table);

private:
    struct CacheEntry {
        std::string Table, Identifier, Content;
    };

    // Hands the type and the value of each entry to `read`. Returns false when a file is damaged.
    bool ReadEntries(const std::string& table, std::string_view identifier,
        const std::function<void(std::string_view, const engine::JsonValue&)>& read) const;
    std::filesystem::path PathOf(const std::string& table, std::string_view identifier) const;
    void ClearOutdatedCache();
    void SetVersion();

    std::filesystem::path _folder;
    std::string _gameVersion;
    std::optional<bool> _valid; // once checked
    std::vector<CacheEntry> _entries;
    bool _hasFailed = false; // an entry since the version was stored last
};

}
