#pragma once

#include "engine/scene/Component.h"
#include "net/TemplateRequest.h"
#include "resources/GenericCache.h"

#include <memory>
#include <string>
#include <vector>

namespace resources {

// The tables that may be kept.
struct DBCacheConfig {
    static constexpr const char* LOCA = "LocaPart";
    static constexpr const char* TEXTURES = "Textures";

    bool FilterEnabled = true; // off: any table
    std::vector<std::string> ExcludeTables;

    static const std::vector<std::string>& Tables();
    bool IsCached(const std::string& name) const;

    static const engine::Table kTable;
};

// Keeps what the server rarely changes on this device, so that the next start need not ask for it.
class DBCache final : public engine::Component, public net::ITemplateCache {
public:
    GenericCache& CacheHandler() const { return *_cacheHandler; }
    bool CachingEnabled() const { return CacheHandler().CacheEnabled; }
    bool CacheValid() const { return CachingEnabled() && CacheHandler().CheckVersion(); }
    bool IsCached(const std::string& table) const { return _config.IsCached(table); }

    void WriteCache(); // one file a frame
    void ForceWrite();
    bool CacheIsBusy() const { return _writing.IsRunning() || CacheHandler().HasEntriesToWrite(); }

    bool Load(const std::string& method, const engine::ValueType& type, void* set) override;
    void Store(const std::string& method, const engine::ValueType& type, const void* set) override;

    static const engine::Table kTable;

private:
    void Created() override;
    void Started() override;
    engine::Routine WriteCacheAsync();

    bool _cacheEnabled = true;
    bool _autowrite = true; // once the game has started
    DBCacheConfig _config;
    std::unique_ptr<GenericCache> _cacheHandler;
    engine::RoutineHandle _writing;
    engine::Subscription _allInitialized;
};

}
