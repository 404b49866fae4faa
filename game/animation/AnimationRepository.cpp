#include "animation/AnimationRepository.h"

#include "engine/base/Log.h"
#include "engine/movement/Clip.h"

#include <algorithm>

namespace animation {
namespace {

AutoAnimationAnimConfig ReadAnimation(const resources::IGraphSerializer& node)
{
    const auto frame = [&](const char* name) {
        return node.HasAttribute(name) ? std::optional(node.GetAttribute(name, 0)) : std::nullopt;
    };
    return {
        .Name = node.GetAttribute("name"),
        .TargetState = node.GetAttribute("TargetState"),
        .Chance = node.GetAttribute("Chance", 0.0f),
        .Abortable = node.GetAttribute("Abortable", false),
        .StartFrame = node.GetAttribute("StartFrame", 0),
        .StopFrame = node.GetAttribute("StopFrame", 0),
        .AttachBall = frame("AttachBall"),
        .DetachBall = frame("DetachBall"),
    };
}

AutoAnimationStateConfig& StateOf(AutoAnimationConfig& config, const std::string& name)
{
    const auto found = std::ranges::find(config.States, name, &AutoAnimationStateConfig::Name);
    return found != config.States.end() ? *found : config.States.emplace_back(name);
}

}

void AnimationRepository::Load(const resources::IGraphSerializer& element)
{
    for (const resources::IGraphSerializer& actor : element.GetChildNodes("actor")) {
        // Controllers point into the configuration that they were given, so a changed one is a copy.
        const auto config = engine::MakeRef<AutoAnimationConfig>(*GetConfig(actor.GetAttribute("name")));
        config->BaseResourceName = actor.GetAttribute("clips", config->BaseResourceName);
        for (const resources::IGraphSerializer& state : actor.GetChildNodes("state")) {
            auto& animations = StateOf(*config, state.GetAttribute("name")).Animations;
            for (const resources::IGraphSerializer& node : state.GetChildNodes("animation"))
                animations.push_back(ReadAnimation(node));
        }
        _configs[config->Actor] = config;
    }
}

engine::Ref<const AutoAnimationConfig> AnimationRepository::GetConfig(const std::string& actor) const
{
    const auto found = _configs.find(actor);
    if (found != _configs.end())
        return found->second;
    return engine::MakeRef<AutoAnimationConfig>(actor);
}

const engine::Ref<engine::Clip>& AnimationRepository::GetAnimation(
    const AutoAnimationConfig& actor, const std::string& name)
{
    const auto [entry, isNew] = _clips.try_emplace(actor.BaseResourceName + name);
    if (isNew) {
        entry->second = engine::Clip::Load(entry->first);
        if (!entry->second)
            engine::Log(engine::LogKind::Warning, "the clip " + entry->first + " is missing");
    }
    return entry->second;
}

std::unique_ptr<AnimationRepository> MakeAnimationRepository()
{
    return std::make_unique<AnimationRepository>();
}

}
