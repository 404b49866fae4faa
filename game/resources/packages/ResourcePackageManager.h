#pragma once

#include "core/Services.h"
#include "engine/base/Event.h"
#include "engine/base/Ref.h"
#include "resources/packages/ResourceManifest.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace resources {

// A file of a package, as it stands.
struct TextAsset {
    std::string Name; // its path in the package
    std::string Text;

    static engine::Ref<TextAsset> Parse(std::string_view text, const std::string& name)
    {
        return engine::MakeRef<TextAsset>(TextAsset{name, std::string(text)});
    }
};

// Hands out the assets of packages. A kind of asset M, such as TextAsset or engine::Clip, offers
// `static Ref<M> Parse(text, name)`. Each call makes the asset anew, so the caller keeps it.
class IResourcePackageManager : public core::IService {
public:
    // Both name the package. Each comes once for it.
    engine::Event<IResourcePackageManager&, const std::string&> PackageRequested, PackageLoaded;

    virtual const ResourceManifest& Manifest() = 0;
    // Loads the package at once, unless that is done. An unknown one is only requested.
    virtual void RequestPackage(const std::string& packageName) = 0;

    // Returns an empty Ref when there is no such package or file.
    template <class M>
    engine::Ref<M> GetAsset(const std::string& packageName, const std::string& resourceName)
    {
        const std::optional<std::string> text = Read(packageName, resourceName);
        return text ? M::Parse(*text, resourceName) : engine::Ref<M>();
    }

    // Returns the assets whose paths in the package satisfy `where`, in the order of those paths.
    template <class M, class Where>
    std::vector<engine::Ref<M>> GetAssets(const std::string& packageName, Where where)
    {
        std::vector<engine::Ref<M>> assets;
        for (const std::string& name : List(packageName)) {
            if (const engine::Ref<M> asset = where(name) ? GetAsset<M>(packageName, name) : engine::Ref<M>())
                assets.push_back(asset);
        }
        return assets;
    }

protected:
    virtual std::optional<std::string> Read(
        const std::string& packageName, const std::string& resourceName) = 0;
    virtual std::vector<std::string> List(const std::string& packageName) = 0;
};

// Its packages are folders of content/. It reads content/packages/manifest.json when it is first asked.
std::unique_ptr<IResourcePackageManager> MakeResourcePackageManager();

}
