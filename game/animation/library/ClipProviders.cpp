/*
 * Finds the clip for an actor's animation in one of three sources. ClipOf chooses the source by
 * the actor's configuration: his package, his own list of clips, or the AnimationRepository. The
 * package provider remembers each answer, while the list provider holds no state and searches anew
 * at every call.
 */
#include "animation/library/ClipProviders.h"

#include "animation/AnimationRepository.h"
#include "animation/library/AnimationEntityDatabase.h"
#include "engine/base/Log.h"
#include "engine/movement/Clip.h"
#include "resources/SafeName.h"
#include "resources/packages/ResourcePackageManager.h"

namespace animation {

engine::Ref<engine::Clip> AnimationResourceProvider::GetAnimation(
    const AutoAnimationConfig& actor, const AutoAnimationAnimConfig& animation)
{
    // The entry is made before loading, so a failed search leaves an empty clip behind, and later
    // calls return that without searching or logging again. The key leaves out the package:
    // configurations with the same actor and animation name share a clip.
    const auto [entry, isNew] = _clips.try_emplace(actor.Actor + "#" + animation.Name);
    if (isNew)
        entry->second = Load(actor, animation);
    return entry->second;
}

engine::Ref<engine::Clip> AnimationResourceProvider::Load(
    const AutoAnimationConfig& actor, const AutoAnimationAnimConfig& animation)
{
    // Every failure goes through here, which logs the reason and gives the empty clip.
    const auto none = [&](const std::string& reason) {
        engine::Log(engine::LogKind::Warning,
            "'" + animation.Name + "' of '" + actor.Actor + "' has no clip: " + reason);
        return engine::Ref<engine::Clip>();
    };
    const resources::ResourceManifest& manifest = _resourcePackageManager->Manifest();
    const resources::PackageMapping* const package = manifest.GetPackageByName(actor.PackageName);
    if (!package)
        return none("the package '" + actor.PackageName + "' is unknown");
    const resources::PackageBudget* const budget = manifest.GetBudgetByName(package->BudgetName);
    if (!budget)
        return none("the budget '" + package->BudgetName + "' is unknown");
    // The request stands before the owner's lookup and the fetching of the clip, since loading a
    // package also fills the entity database.
    _resourcePackageManager->RequestPackage(actor.PackageName);

    std::string path = actor.BaseResourceName + "/" + animation.Name + ".clip";
    if (budget->Usage == resources::BudgetUsage::Scene) {
        const engine::Ref<const Entity> owner = _entityDatabase->GetEntityById(animation.Owner);
        if (!owner)
            return none("the owner " + std::to_string(animation.Owner) + " is unknown");
        // With "men" as base name, "walk" as animation and an owner whose property "Type" is
        // "show", the path is "show/men/walk.clip". This is the property, not the entity's field
        // Type; without it the folder is "type_not_set".
        path = owner->GetStringProperty("Type", "type_not_set") + "/" + path;
    }
    const auto clip = _resourcePackageManager->GetAsset<engine::Clip>(actor.PackageName, path);
    return clip ? clip : none(path + " is missing");
}

std::unique_ptr<AnimationResourceProvider> MakeAnimationResourceProvider(
    core::Service<resources::IResourcePackageManager> packages,
    core::Service<IAnimationEntityDatabase> entities)
{
    return std::make_unique<AnimationResourceProvider>(packages, entities);
}

engine::Ref<engine::Clip> SOAnimationResourceProvider::GetAnimation(
    const AutoAnimationConfig& actor, const AutoAnimationAnimConfig& animation)
{
    for (const std::string& name : actor.ClipList) {
        // Compares what follows the last slash or hash: "men/all#walk" matches "walk". Without
        // either, find_last_of gives npos, and adding 1 wraps to 0, so the whole name is compared.
        // Names that IsSafeName refuses are passed over.
        if (name.substr(name.find_last_of("/#") + 1) != animation.Name || !resources::IsSafeName(name))
            continue;
        // A clip that does not load does not end the search; a later entry with the same last part
        // may still serve.
        if (const engine::Ref<engine::Clip> clip = engine::Clip::Load(name))
            return clip;
    }
    return nullptr;
}

engine::Ref<engine::Clip> ClipOf(const AutoAnimationConfig& actor, const AutoAnimationAnimConfig& animation)
{
    if (actor.Clips == ClipSource::Package)
        return core::EnsuredService<AnimationResourceProvider>()->GetAnimation(actor, animation);
    if (actor.Clips == ClipSource::List)
        return SOAnimationResourceProvider().GetAnimation(actor, animation);
    // Any source other than the two above ends up here.
    return core::EnsuredService<AnimationRepository>()->GetAnimation(actor, animation);
}

}
