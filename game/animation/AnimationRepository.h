#pragma once

#include "animation/AutoAnimationConfig.h"
#include "animation/library/IAnimationResourceProvider.h"
#include "core/Services.h"
#include "engine/base/Ref.h"
#include "resources/ResourceManager.h"

#include <map>
#include <memory>
#include <string>
#include <utility>

namespace animation {

// The animations of all actors. It reads the manifest's section "animations":
//     <actor name="footballer" clips="models/footballer#">
//         <state name="ready">
//             <animation name="ready_pass" StopFrame="20" DetachBall="9"/>
// An animation may also have TargetState, Chance, Abortable, StartFrame, AttachBall, Id, MasterAnimation and
// Owner, and a child "reference" with the curves of an AnimationReference. An actor may have a
// defaultStateName and a package. With provider="package" his clips lie in that package, and with children
// <clip name="grounds/wave"/> they are these. Actors and states that are named twice are merged.
//
// It also takes the resources of the type "animations". Each of their files is the clip of the animation with
// its name. They belong to the actor that a bundle's attribute "base" names, or else its name up to the last
// "_". Without a bundle it is the folder that names him, as in url="clips/gate/opening".
class AnimationRepository final : public core::IService,
                                  public resources::IGraphLoader,
                                  public resources::IResourceTypeHandler,
                                  public IAnimationResourceProvider {
public:
    void Load(const resources::IGraphSerializer& element) override;

    std::string_view FileEnding() const override { return ".clip"; }
    void Handle(const resources::ResourceDefinition& def, const std::vector<resources::ResourceFile>& files,
        resources::Source source) override;

    // Returns a configuration without animations for an actor that no manifest names.
    engine::Ref<const AutoAnimationConfig> GetConfig(const std::string& actor) const;
    // Returns the delivered clip, or else that of the content. It is kept for the whole run. The log says
    // once that one is missing.
    engine::Ref<engine::Clip> GetAnimation(
        const AutoAnimationConfig& actor, const AutoAnimationAnimConfig& animation) override;

private:
    std::map<std::string, engine::Ref<const AutoAnimationConfig>> _configs; // by actor
    std::map<std::string, engine::Ref<engine::Clip>> _clips; // by their full names
    std::map<std::pair<std::string, std::string>, engine::Ref<engine::Clip>> _delivered; // by actor and name
};

std::unique_ptr<AnimationRepository> MakeAnimationRepository();

}
