#include "animation/AnimationRepository.h"

#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/movement/Clip.h"
#include "resources/SafeName.h"

#include <algorithm>

namespace animation {
namespace {

engine::Ref<const AnimationReference> ReadReference(const resources::IGraphSerializer& node)
{
    if (!node)
        return nullptr;
    const auto curve = [&](const char* name) { return Curve(node.GetAttribute(name)); };
    return engine::MakeRef<AnimationReference>(AnimationReference{curve("pos_x"), curve("pos_y"),
        curve("pos_z"), curve("rot_x"), curve("rot_y"), curve("rot_z"), node.GetAttribute("newFormat", false),
        curve("qRot_x"), curve("qRot_y"), curve("qRot_z"), curve("qRot_w")});
}

AutoAnimationAnimConfig ReadAnimation(const resources::IGraphSerializer& node)
{
    const auto number = [&](const char* name) {
        return node.HasAttribute(name) ? std::optional(node.GetAttribute(name, 0)) : std::nullopt;
    };
    const auto ballFrame = [&](const char* name) { // A fraction of a frame is cut off.
        return node.HasAttribute(name) ? std::optional(engine::ToInt32(node.GetAttribute(name, 0.0f)))
                                       : std::nullopt;
    };
    return {
        .Name = node.GetAttribute("name"),
        .TargetState = node.GetAttribute("TargetState"),
        .Chance = node.GetAttribute("Chance", 0.0f),
        .Abortable = node.GetAttribute("Abortable", false),
        .StartFrame = node.GetAttribute("StartFrame", 0),
        .StopFrame = node.GetAttribute("StopFrame", 0),
        .AttachBall = ballFrame("AttachBall"),
        .DetachBall = ballFrame("DetachBall"),
        .Id = node.GetAttribute("Id", 0),
        .MasterAnimation = number("MasterAnimation"),
        .Owner = node.GetAttribute("Owner", 0),
        .Reference = ReadReference(node.GetChildNode("reference")),
    };
}

AutoAnimationStateConfig& StateOf(AutoAnimationConfig& config, const std::string& name)
{
    const auto found = std::ranges::find(config.States, name, &AutoAnimationStateConfig::Name);
    return found != config.States.end() ? *found : config.States.emplace_back(name);
}

std::string ActorOf(const resources::ResourceDefinition& def)
{
    if (def.isAssetBundle)
        return def.base.empty() ? def.name.substr(0, def.name.rfind('_')) : def.base;
    const size_t first = def.location.find('/'), last = def.location.rfind('/');
    if (first == last)
        throw engine::ArgumentError("no folder names the actor of the clip " + def.location);
    return def.location.substr(first + 1, last - first - 1);
}

}

void AnimationRepository::Load(const resources::IGraphSerializer& element)
{
    for (const resources::IGraphSerializer& actor : element.GetChildNodes("actor")) {
        // Controllers point into the configuration that they were given, so a changed one is a copy.
        const auto config = engine::MakeRef<AutoAnimationConfig>(*GetConfig(actor.GetAttribute("name")));
        config->BaseResourceName = actor.GetAttribute("clips", config->BaseResourceName);
        config->defaultStateName = actor.GetAttribute("defaultStateName", config->defaultStateName);
        config->PackageName = actor.GetAttribute("package", config->PackageName);
        if (actor.GetAttribute("provider") == "package")
            config->Clips = ClipSource::Package;
        for (const resources::IGraphSerializer& clip : actor.GetChildNodes("clip")) {
            config->Clips = ClipSource::List;
            config->ClipList.push_back(clip.GetAttribute("name"));
        }
        for (const resources::IGraphSerializer& state : actor.GetChildNodes("state")) {
            auto& animations = StateOf(*config, state.GetAttribute("name")).Animations;
            for (const resources::IGraphSerializer& node : state.GetChildNodes("animation"))
                animations.push_back(ReadAnimation(node));
        }
        _configs[config->Actor] = config;
    }
}

void AnimationRepository::Handle(const resources::ResourceDefinition& def,
    const std::vector<resources::ResourceFile>& files, resources::Source)
{
    const std::string actor = ActorOf(def);
    for (const resources::ResourceFile& file : files)
        _delivered[{actor, file.Name}] = engine::Clip::Parse(file.Bytes, file.Name);
}

engine::Ref<const AutoAnimationConfig> AnimationRepository::GetConfig(const std::string& actor) const
{
    const auto found = _configs.find(actor);
    if (found != _configs.end())
        return found->second;
    return engine::MakeRef<AutoAnimationConfig>(actor);
}

engine::Ref<engine::Clip> AnimationRepository::GetAnimation(
    const AutoAnimationConfig& actor, const AutoAnimationAnimConfig& animation)
{
    if (const auto own = _delivered.find({actor.Actor, animation.Name}); own != _delivered.end())
        return own->second;
    const auto [entry, isNew] = _clips.try_emplace(actor.BaseResourceName + animation.Name);
    if (isNew) {
        if (resources::IsSafeName(entry->first))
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
