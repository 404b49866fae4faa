#pragma once

#include "animation/library/IAnimationResourceProvider.h"
#include "core/Services.h"

#include <map>
#include <memory>
#include <string>

namespace resources {
class IResourcePackageManager;
}

namespace animation {

class IAnimationEntityDatabase;

// Takes an actor's clips from his package and keeps them for the whole run. A clip lies at
// "BaseResourceName/Name.clip"; in a scene's package that is below the folder which the property "Type" of
// the animation's owner names. The log says once why there is none.
class AnimationResourceProvider final : public core::IService, public IAnimationResourceProvider {
public:
    AnimationResourceProvider(core::Service<resources::IResourcePackageManager> packages,
        core::Service<IAnimationEntityDatabase> entities)
        : _resourcePackageManager(packages)
        , _entityDatabase(entities)
    {
    }

    engine::Ref<engine::Clip> GetAnimation(
        const AutoAnimationConfig& actor, const AutoAnimationAnimConfig& animation) override;

private:
    engine::Ref<engine::Clip> Load(
        const AutoAnimationConfig& actor, const AutoAnimationAnimConfig& animation);

    core::Service<resources::IResourcePackageManager> _resourcePackageManager;
    core::Service<IAnimationEntityDatabase> _entityDatabase;
    std::map<std::string, engine::Ref<engine::Clip>> _clips; // by actor and animation
};

std::unique_ptr<AnimationResourceProvider> MakeAnimationResourceProvider(
    core::Service<resources::IResourcePackageManager>, core::Service<IAnimationEntityDatabase>);

// Takes from an actor's list the first clip whose name, without its folder, is that of the animation.
class SOAnimationResourceProvider final : public IAnimationResourceProvider {
public:
    engine::Ref<engine::Clip> GetAnimation(
        const AutoAnimationConfig& actor, const AutoAnimationAnimConfig& animation) override;
};

// Asks the provider that the actor's configuration names.
engine::Ref<engine::Clip> ClipOf(const AutoAnimationConfig& actor, const AutoAnimationAnimConfig& animation);

}
