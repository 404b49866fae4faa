#pragma once

#include "engine/base/Enum.h"
#include "engine/base/Table.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace resources {

NAMED_ENUM(ResourceType, Textures, Meshes, Animations, Sounds, Shader, Other)
// A package of a scene has a subfolder for each type of thing in it. One that is spawned has none.
NAMED_ENUM(BudgetUsage, Scene, Spawn)

struct ResourceTypeBudget {
    ResourceType Type{};
    int MaxSize = 0;

    static const engine::Table kTable;
};

struct PackageBudget {
    std::string Name;
    std::vector<ResourceTypeBudget> TypeBudgets;
    BudgetUsage Usage{};

    static const engine::Table kTable;
};

struct PackageMapping {
    std::string Name;
    std::string BaseFolder; // within content/
    std::string BudgetName;

    static const engine::Table kTable;
};

struct SceneChunk {
    int ChunkId = 0;
    std::vector<std::string> Scenes;

    static const engine::Table kTable;
};

struct AllowedScenePackages {
    std::string BudgetName;
    int MaxAllowed = 0;

    static const engine::Table kTable;
};

// Says which packages there are, where they lie and how much they may hold.
struct ResourceManifest {
    std::vector<PackageBudget> Budgets;
    std::vector<PackageMapping> Packages;
    std::vector<SceneChunk> Scenes;
    std::vector<AllowedScenePackages> ScenePackages;
    std::vector<std::string> GlobalAssets; // They belong to no package.

    // Each of these returns the first match, or null.
    const PackageBudget* GetBudgetByName(std::string_view name) const;
    const PackageMapping* GetPackageByName(
        std::string_view packageName) const; // also by its name in lower case
    const PackageMapping* GetPackageByAssetPath(std::string_view dependency) const;

    // Returns the folder of a package's things of that type, or nothing when it or its budget is unknown.
    std::optional<std::string> GetEditorPath(std::string_view packageName, const std::string& type) const;
    int GetMaxAllowedBudgets(std::string_view name) const;
    bool HasPackage(std::string_view name) const;

    static const engine::Table kTable;
};

}
