#include "resources/downloads/WWWResourceLoader.h"

#include "app/settings/SettingsManager.h"
#include "engine/base/Settings.h"
#include "engine/base/Text.h"
#include "net/Fetch.h"
#include "net/ServerAddress.h"
#include "resources/ResourcesResourceLoader.h"

#include <fmt/format.h>

#include <algorithm>
#include <filesystem>
#include <utility>

namespace resources {
namespace {

constexpr int kAttempts = 10;
constexpr double kResolvePause = 0.5; // seconds

std::string FileNameOf(const std::string& url) { return url.substr(url.rfind('/') + 1); }

uint32_t NumberOf(const IGraphSerializer& bundle, std::string_view attribute)
{
    if (!bundle.HasAttribute(attribute))
        throw engine::Error(fmt::format("an assetBundle has no attribute \"{}\"", attribute));
    return bundle.GetAttribute(attribute, uint32_t{0});
}

}

const engine::Table WWWResourceLoader::kTable =
    engine::Describe<WWWResourceLoader, engine::Component>("WWWResourceLoader");

void WWWResourceLoader::Configure(const core::IConfig& config)
{
    _baseUrl = config.GetValue("cdn/baseurl").value_or("");
}

void WWWResourceLoader::LoadResource(const engine::Ref<ResourceDefinition>& def)
{
    def->state = ResourceState::Loading;
    _enqueued.push_back({def, UrlOf(*def)});
}

void WWWResourceLoader::Load(const IGraphSerializer& element)
{
    for (const IGraphSerializer& bundle : element.GetChildNodes()) {
        if (bundle.Name() == "assetBundle")
            _bundleCrcs.push_back(
                {bundle.GetAttribute("name"), NumberOf(bundle, "crc"), NumberOf(bundle, "version")});
    }
}

float WWWResourceLoader::Progress() const
{
    if (!_loading)
        return 100;
    return _loading->Request ? 100 * _loading->Request->Progress : 0;
}

std::string WWWResourceLoader::LoadingMessage() const
{
    return _loading ? fmt::format("{} {:.2f}\n", _loading->Definition->name, Progress()) : "";
}

AssetBundleCrcInfo WWWResourceLoader::GetCrcInfo(const std::string& name) const
{
    const auto found = std::ranges::find(_bundleCrcs, name, &AssetBundleCrcInfo::Name);
    return found == _bundleCrcs.end() ? AssetBundleCrcInfo() : *found;
}

void WWWResourceLoader::Update(float)
{
    if (_loading || _enqueued.empty())
        return;
    _loading = std::move(_enqueued.front());
    _enqueued.pop_front();
    StartRoutine(Run());
}

// A location that begins with "/" stands alone, as it would in a file's path.
std::string WWWResourceLoader::UrlOf(const ResourceDefinition& def) const
{
    std::string path = engine::ReplaceAll(def.location, "{0}", "Android");
    const std::string lowMemory = engine::Settings::Stored().GetText(app::PLAYER_PREFS_LOW_MEMORY_ACTIVE);
    if (def.lowMem && engine::EqualsIgnoringCase(engine::Trim(lowMemory), "true"))
        path += ".low_memory.low_memory";
    if (path.starts_with('/') || _baseUrl.empty())
        return path;
    return _baseUrl + (_baseUrl.ends_with('/') ? "" : "/") + path;
}

engine::Routine WWWResourceLoader::Run()
{
    const bool isBundle = _loading->Definition->isAssetBundle;
    for (int failures = 0; failures < kAttempts && !_loading->Result;) {
        if (isBundle)
            co_await TryBundle();
        else
            co_await TryPlain();
        ++failures;
        if (!isBundle && _loading->Error == net::kUnknownHost)
            co_await engine::RealSeconds(kResolvePause); // The network may come back.
    }
    Finish();
}

engine::Routine WWWResourceLoader::Download()
{
    _loading->Request = net::MakeDownload(_loading->Url);
    co_await net::Fetch(_transport.Service(), _loading->Request);
    _loading->Error = _loading->Request->Error;
}

engine::Routine WWWResourceLoader::TryPlain()
{
    co_await Download();
    const std::string name = std::filesystem::path(_loading->Definition->location).stem();
    if (_loading->Error.empty())
        _loading->Result.emplace().push_back({name, std::move(_loading->Request->Result)});
}

engine::Routine WWWResourceLoader::TryBundle()
{
    co_await engine::Until([this] { return CrcsLoaded(); });
    LoadingResource& record = *_loading;
    AssetBundleCrcInfo bundle = GetCrcInfo(FileNameOf(record.Url));
    bundle.Name = FileNameOf(record.Url);
    if (bundle.Crc == 0 && !net::IsThisMachine(record.Url)) {
        record.Error = "a bundle from another machine needs a checksum";
        co_return;
    }
    const auto unpack = [&](const std::string& bytes) {
        if (bundle.Fits(bytes))
            record.Result = UnpackAssetBundle(bytes, record.Definition->typeHandler->FileEnding());
        return record.Result.has_value();
    };
    if (const std::optional<std::string> cached = BundleCache::Read(bundle); cached && unpack(*cached))
        co_return;
    co_await Download();
    if (!record.Error.empty())
        co_return;
    if (unpack(record.Request->Result))
        BundleCache::Write(bundle, record.Request->Result);
    else
        record.Error = "the bundle is damaged";
}

void WWWResourceLoader::Finish()
{
    LoadingResource record = *std::exchange(_loading, std::nullopt);
    ResourceDefinition& def = *record.Definition;
    try {
        if (record.Result) {
            def.state = ResourceState::Loaded;
            def.typeHandler->Handle(
                def, *record.Result, def.isAssetBundle ? Source::Collection : Source::File);
            if (def.isAssetBundle)
                def.state = ResourceState::LoadedUnloaded;
            return;
        }
    } catch (const std::exception& unusable) { // What has come is not what the manifest promised.
        record.Error = unusable.what();
    }
    def.state = ResourceState::Unloaded;
    _bus->Publish(LoadResourceFailedMessage{this, record.Definition});
    if (_reported.insert(def.name).second)
        _errorLogger->LogAssetLoadingError(def.name, record.Error);
}

}
