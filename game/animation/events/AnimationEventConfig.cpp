/*
 * Turns the event entities of an actor's animations into AnimationEventConfig records and reads
 * their properties. LoadEventsOf requests the actor's package, walks the animations of all his
 * states and asks the entity database for the events of each. EventOf converts one entity, after
 * which the record no longer depends on the database.
 */
#include "animation/events/AnimationEventConfig.h"

#include "animation/AutoAnimationConfig.h"
#include "animation/library/AnimationEntityDatabase.h"
#include "engine/base/Text.h"
#include "resources/packages/ResourcePackageManager.h"

#include <algorithm>

namespace animation {
namespace {

AnimationEventConfig EventOf(const Entity& entity, int owner)
{
    AnimationEventConfig event{entity.Name.empty() ? entity.SystemName : entity.Name,
        entity.GetFloatProperty("Frame", 0), entity.GetStringProperty("Type"), entity.Referencing};
    // The owner is added if the entity does not list it, so that IsReferencing holds for the
    // animation under which the event was found.
    if (!event.IsReferencing(owner))
        event.Referencing.push_back(owner);
    // With two properties of one name, emplace keeps the first, as the lookups of Entity do.
    for (const Property& property : entity.Properties)
        event.Properties.emplace(property.Name, property.Value);
    return event;
}

}

bool AnimationEventConfig::IsReferencing(int id) const { return std::ranges::count(Referencing, id) > 0; }

std::string AnimationEventConfig::GetPropertyValue(
    const std::string& key, const std::string& defaultValue) const
{
    // A property that is present but empty returns its empty value, not the default.
    const auto found = Properties.find(key);
    return found == Properties.end() ? defaultValue : found->second;
}

std::optional<bool> AnimationEventConfig::GetBoolValue(const std::string& key, bool defaultValue) const
{
    // The default goes through the same text comparison, so an absent property always gives a
    // value. Case and outer blanks do not matter.
    const std::string text =
        engine::ToLower(engine::Trim(GetPropertyValue(key, defaultValue ? "true" : "false")));
    return text == "true" || text == "false" ? std::optional(text == "true") : std::nullopt;
}

AnimationEventsConfig LoadEventsOf(const AutoAnimationConfig& actor)
{
    // The database takes in a package's entity files when the package is loaded, so the request
    // must come before the lookup.
    if (!actor.PackageName.empty())
        core::EnsuredService<resources::IResourcePackageManager>()->RequestPackage(actor.PackageName);
    const core::EnsuredService<IAnimationEntityDatabase> database;
    AnimationEventsConfig events;
    for (const AutoAnimationStateConfig& state : actor.States) {
        for (const AutoAnimationAnimConfig& animation : state.Animations) {
            // In the database lookup an "Owner" that is not a number counts as 0, so asking for id
            // 0 could gather events that belong to no animation.
            if (animation.Id == 0)
                continue;
            for (const auto& entity : database->GetChildEntitiesOfType(animation.Id, "Event"))
                events.push_back(EventOf(*entity, animation.Id));
        }
    }
    return events;
}

}
