#include "resources/packages/ResourceManifest.h"

#include "engine/base/Text.h"

#include <algorithm>

namespace resources {
namespace {

template <class T, class Test>
const T* First(const std::vector<T>& all, Test test)
{
    const auto found = std::ranges::find_if(all, test);
    return found == all.end() ? nullptr : &*found;
}

}

const engine::Table ResourceTypeBudget::kTable = engine::Describe<ResourceTypeBudget>(
    "ResourceTypeBudget", {{"Type", &ResourceTypeBudget::Type}, {"MaxSize", &ResourceTypeBudget::MaxSize}});

const engine::Table PackageBudget::kTable = engine::Describe<PackageBudget>("PackageBudget",
    {{"Name", &PackageBudget::Name}, {"TypeBudgets", &PackageBudget::TypeBudgets},
        {"Usage", &PackageBudget::Usage}});

const engine::Table PackageMapping::kTable = engine::Describe<PackageMapping>("PackageMapping",
    {{"Name", &PackageMapping::Name}, {"BaseFolder", &PackageMapping::BaseFolder},
        {"BudgetName", &PackageMapping::BudgetName}});

const engine::Table SceneChunk::kTable = engine::Describe<SceneChunk>(
    "SceneChunk", {{"ChunkId", &SceneChunk::ChunkId}, {"Scenes", &SceneChunk::Scenes}});

const engine::Table AllowedScenePackages::kTable = engine::Describe<AllowedScenePackages>(
    "AllowedScenePackages",
    {{"BudgetName", &AllowedScenePackages::BudgetName}, {"MaxAllowed", &AllowedScenePackages::MaxAllowed}});

const engine::Table ResourceManifest::kTable = engine::Describe<ResourceManifest>("ResourceManifest",
    {
        {"Budgets", &ResourceManifest::Budgets},
        {"Packages", &ResourceManifest::Packages},
        {"Scenes", &ResourceManifest::Scenes},
        {"ScenePackages", &ResourceManifest::ScenePackages},
        {"GlobalAssets", &ResourceManifest::GlobalAssets},
    });

const PackageBudget* ResourceManifest::GetBudgetByName(std::string_view name) const
{
    return First(Budgets, [&](const auto& budget) { return budget.Name == name; });
}

const PackageMapping* ResourceManifest::GetPackageByName(std::string_view packageName) const
{
    return First(Packages, [&](const auto& package) {
        return package.Name == packageName || engine::ToLower(package.Name) == packageName;
    });
}

const PackageMapping* ResourceManifest::GetPackageByAssetPath(std::string_view dependency) const
{
    return First(Packages, [&](const auto& package) { return dependency.starts_with(package.BaseFolder); });
}

std::optional<std::string> ResourceManifest::GetEditorPath(
    std::string_view packageName, const std::string& type) const
{
    const PackageMapping* const package = GetPackageByName(packageName);
    const PackageBudget* const budget = package ? GetBudgetByName(package->BudgetName) : nullptr;
    if (!budget)
        return std::nullopt;
    return budget->Usage == BudgetUsage::Spawn ? package->BaseFolder : package->BaseFolder + "/" + type;
}

int ResourceManifest::GetMaxAllowedBudgets(std::string_view name) const
{
    const auto* const allowed =
        First(ScenePackages, [&](const auto& entry) { return entry.BudgetName == name; });
    return allowed ? allowed->MaxAllowed : 0;
}

bool ResourceManifest::HasPackage(std::string_view name) const
{
    return std::ranges::count(Packages, name, &PackageMapping::Name) > 0;
}

}
