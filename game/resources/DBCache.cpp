#include "resources/DBCache.h"

#include "app/LanguageHelper.h"
#include "core/Initializer.h"
#include "engine/base/Files.h"
#include "model/app/ClientLoginData.h"

#include <fmt/format.h>

#include <algorithm>

namespace resources {
namespace {

constexpr const char* CacheFoltername = "DataCache";

// Another build of the same version may know other fields, and texts are kept in one language.
std::string WrittenBy()
{
    const auto built = std::filesystem::last_write_time(std::filesystem::read_symlink("/proc/self/exe"));
    return fmt::format("{} {} {}", app::kGameVersion, built.time_since_epoch().count(),
        app::LanguageHelper::GetSystemLanguageCode());
}

}

const engine::Table DBCacheConfig::kTable = engine::Describe<DBCacheConfig>("DBCacheConfig",
    {
        {"FilterEnabled", &DBCacheConfig::FilterEnabled},
        {"ExcludeTables", &DBCacheConfig::ExcludeTables},
    });

const engine::Table DBCache::kTable = engine::Describe<DBCache, engine::Component>("DBCache",
    {
        {"CacheEnabled", &DBCache::_cacheEnabled},
        {"Autowrite", &DBCache::_autowrite},
        {"Config", &DBCache::_config},
    });

const std::vector<std::string>& DBCacheConfig::Tables()
{
    static const std::vector<std::string> tables{"getBuyOptions", "getExtensions", "getGameConstantsTable",
        "getGamePrototypes", "getPaymentPrototypes", "getLevels", "getProducts", "getTaskData", "getTips",
        LOCA, TEXTURES};
    return tables;
}

bool DBCacheConfig::IsCached(const std::string& name) const
{
    return !FilterEnabled
        || (std::ranges::find(Tables(), name) != Tables().end()
            && std::ranges::find(ExcludeTables, name) == ExcludeTables.end());
}

void DBCache::Created()
{
    _cacheHandler = std::make_unique<GenericCache>(engine::DataFolder() / CacheFoltername, WrittenBy());
    _cacheHandler->CacheEnabled = _cacheEnabled;
}

void DBCache::Started()
{
    const auto bus = core::ServiceLocator::Instance()->GetService<core::IMessageBus>();
    _allInitialized = bus->Subscribe<core::AllInitializedMessage>([this](auto&) {
        if (CachingEnabled() && _autowrite && !_writing.IsRunning())
            _writing = StartRoutine(WriteCacheAsync());
    });
}

void DBCache::WriteCache()
{
    if (CacheHandler().HasEntriesToWrite() && !_writing.IsRunning())
        _writing = StartRoutine(WriteCacheAsync());
}

void DBCache::ForceWrite()
{
    _writing.Stop();
    WriteCache();
}

engine::Routine DBCache::WriteCacheAsync()
{
    while (CacheHandler().WriteNext())
        co_await engine::NextFrame();
}

// The newest entry counts when there are several.
bool DBCache::Load(const std::string& method, const engine::ValueType& type, void* set)
{
    bool isFound = false;
    const auto place = [&] {
        isFound = true;
        return set;
    };
    return IsCached(method) && CacheHandler().CheckVersion() && CacheHandler().Fetch(method, type, place)
        && isFound;
}

void DBCache::Store(const std::string& method, const engine::ValueType& type, const void* set)
{
    if (CachingEnabled() && IsCached(method))
        CacheHandler().Insert(method, type, set, {});
}

}
