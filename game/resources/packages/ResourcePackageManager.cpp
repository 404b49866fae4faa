#include "resources/packages/ResourcePackageManager.h"

#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "resources/SafeName.h"

#include <set>

namespace resources {
namespace {

class ResourcePackageManager final : public IResourcePackageManager {
public:
    const ResourceManifest& Manifest() override
    {
        if (!_manifest)
            _manifest = engine::FromJson<ResourceManifest>(
                engine::content::Read("packages/manifest.json").value_or("{}"));
        return *_manifest;
    }

    void RequestPackage(const std::string& packageName) override
    {
        if (!_requested.insert(packageName).second)
            return;
        PackageRequested(*this, packageName);
        if (FolderOf(packageName))
            PackageLoaded(*this, packageName);
    }

private:
    std::optional<std::string> FolderOf(const std::string& packageName)
    {
        const PackageMapping* const package = Manifest().GetPackageByName(packageName);
        if (!package || !IsSafeName(packageName) || !IsSafeName(package->BaseFolder))
            return std::nullopt;
        return package->BaseFolder;
    }

    std::optional<std::string> Read(const std::string& packageName, const std::string& resourceName) override
    {
        const std::optional<std::string> folder = FolderOf(packageName);
        return folder && IsSafeName(resourceName) ? engine::content::Read(*folder + "/" + resourceName)
                                                  : std::nullopt;
    }

    std::vector<std::string> List(const std::string& packageName) override
    {
        const std::optional<std::string> folder = FolderOf(packageName);
        if (!folder)
            return {};
        std::vector<std::string> names = engine::content::List(*folder);
        for (std::string& name : names)
            name.erase(0, folder->size() + 1);
        return names;
    }

    std::optional<ResourceManifest> _manifest;
    std::set<std::string> _requested;
};

}

std::unique_ptr<IResourcePackageManager> MakeResourcePackageManager()
{
    return std::make_unique<ResourcePackageManager>();
}

}
