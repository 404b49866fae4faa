#include "resources/ResourcesResourceLoader.h"

#include "engine/base/Bytes.h"
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"

#include <filesystem>

namespace resources {
namespace {

constexpr std::string_view kBundleEnding = ".bundle";

std::string NameOf(std::string_view path) { return std::filesystem::path(path).stem(); }

}

void ResourcesResourceLoader::LoadResource(const engine::Ref<ResourceDefinition>& def)
{
    const std::string location = engine::ReplaceAll(def->location, "{0}", "Android");
    const std::string_view ending = def->isAssetBundle ? kBundleEnding : def->typeHandler->FileEnding();
    const std::optional<std::string> bytes = engine::content::Read(location + std::string(ending));
    if (!bytes) {
        engine::Log(engine::LogKind::Warning, "resource " + def->name + " is missing: " + location);
        return;
    }
    def->state = ResourceState::Loading;
    if (!def->isAssetBundle) {
        def->typeHandler->Handle(*def, {{NameOf(location), *bytes}}, Source::File);
        def->state = ResourceState::Loaded;
        return;
    }
    const auto files = UnpackAssetBundle(*bytes, def->typeHandler->FileEnding());
    if (!files)
        throw engine::Error("Could not load asset bundle for definition: " + def->name);
    def->typeHandler->Handle(*def, *files, Source::Collection);
    def->state = ResourceState::LoadedUnloaded;
}

void AllResourcesResourceLoader::LoadResource(const engine::Ref<ResourceDefinition>& def)
{
    std::vector<ResourceFile> files;
    for (const std::string& path : engine::content::List(def->location, def->typeHandler->FileEnding()))
        files.push_back({NameOf(path), engine::content::Read(path).value_or("")});
    def->typeHandler->Handle(*def, files, Source::Collection);
    def->state = ResourceState::Loaded;
}

std::optional<std::vector<ResourceFile>> UnpackAssetBundle(std::string_view bundle, std::string_view ending)
{
    std::vector<ResourceFile> files;
    bool isWhole = true;
    try {
        const engine::JsonDocument document(bundle);
        document.Root().ForEachMember([&](std::string_view name, engine::JsonValue content) {
            if (!name.ends_with(ending))
                return;
            const std::optional<std::string> bytes = engine::FromBase64(content.AsText());
            isWhole &= bytes.has_value();
            files.push_back({NameOf(name), bytes.value_or("")});
        });
    } catch (const engine::JsonError&) {
        isWhole = false;
    }
    return isWhole ? std::optional(files) : std::nullopt;
}

}
