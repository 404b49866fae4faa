#pragma once

#include "core/Config.h"
#include "core/ErrorLogger.h"
#include "engine/scene/Component.h"
#include "net/HttpTransport.h"
#include "resources/ResourceManager.h"
#include "resources/downloads/BundleCache.h"

#include <deque>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace resources {

// The loader "cdn": downloads resources from the content network, one at a time, and reads the manifests'
// section "assetBundles". A download is tried ten times. LoadResourceFailedMessage tells of one that is
// abandoned. It begins anew when the resource is asked for again, and only its first failure is reported.
class WWWResourceLoader final : public engine::Component, public IResourceLoader, public IGraphLoader {
public:
    void Configure(const core::IConfig& config);
    void LoadResource(const engine::Ref<ResourceDefinition>& def) override; // It begins in the next frame.
    void Load(const IGraphSerializer& element) override;

    bool Loading() const { return _loading.has_value(); }
    int ProcessCount() const { return Loading() ? 1 : 0; }
    float Progress() const; // in percent; 100 while nothing is loading
    std::string LoadingMessage() const; // Returns a line with the name and the progress of what is loading.
    bool CrcsLoaded() const { return !_bundleCrcs.empty(); } // Bundles wait for this.
    AssetBundleCrcInfo GetCrcInfo(const std::string& name) const; // Returns an empty one for an unknown name.

    static const engine::Table kTable;

private:
    using Files = std::vector<ResourceFile>;

    struct LoadingResource {
        engine::Ref<ResourceDefinition> Definition;
        std::string Url;
        engine::Ref<net::WebRequest> Request{}; // of the present attempt
        std::optional<Files> Result{};
        std::string Error{}; // of the last attempt
    };

    void Update(float) override;

    std::string UrlOf(const ResourceDefinition& def) const;
    engine::Routine Run();
    engine::Routine Download();
    engine::Routine TryPlain();
    engine::Routine TryBundle();
    void Finish();

    std::string _baseUrl;
    std::optional<LoadingResource> _loading;
    std::deque<LoadingResource> _enqueued;
    std::vector<AssetBundleCrcInfo> _bundleCrcs;
    std::set<std::string> _reported; // the names of resources
    core::EnsuredService<net::IHttpTransport> _transport;
    core::EnsuredService<core::IMessageBus> _bus;
    core::EnsuredService<core::IErrorLogger> _errorLogger;
};

}
