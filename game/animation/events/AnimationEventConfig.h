#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

namespace animation {

struct AutoAnimationConfig;

// Something that happens at a frame of one or more animations.
struct AnimationEventConfig {
    std::string Name;
    float Frame = 0;
    std::string Type{}; // See AnimationEventHandler.
    std::vector<int> Referencing{}; // the ids of its animations
    std::map<std::string, std::string> Properties{};

    bool IsReferencing(int id) const;
    std::string GetPropertyValue(const std::string& key, const std::string& defaultValue = {}) const;
    // Returns nothing for a value that is neither "true" nor "false".
    std::optional<bool> GetBoolValue(const std::string& key, bool defaultValue) const;
};

using AnimationEventsConfig = std::vector<AnimationEventConfig>;

// Loads the actor's package and returns his events: the entities of the type "Event" whose owner is the id of
// one of his animations. Their properties "Frame" and "Type" say when and what they are.
AnimationEventsConfig LoadEventsOf(const AutoAnimationConfig& actor);

}
