#pragma once

#include "animation/AutoAnimationConfig.h"
#include "core/Services.h"
#include "engine/base/Ref.h"
#include "resources/XmlHelper.h"

#include <map>
#include <memory>
#include <string>

namespace engine {
class Clip;
}

namespace animation {

// The animations of all actors. It reads the manifest's section "animations":
//     <actor name="footballer" clips="models/footballer#">
//         <state name="ready">
//             <animation name="ready_pass" StopFrame="20" DetachBall="9"/>
// An animation may also have TargetState, Chance, Abortable, StartFrame and AttachBall. Actors and states
// that are named twice are merged.
class AnimationRepository final : public core::IService, public resources::IGraphLoader {
public:
    void Load(const resources::IGraphSerializer& element) override;

    // Returns a configuration without animations for an actor that no manifest names.
    engine::Ref<const AutoAnimationConfig> GetConfig(const std::string& actor) const;
    // Returns the clip that shows an animation, and keeps it for the whole run. A missing clip is empty, and
    // the log says so once.
    const engine::Ref<engine::Clip>& GetAnimation(const AutoAnimationConfig& actor, const std::string& name);

private:
    std::map<std::string, engine::Ref<const AutoAnimationConfig>> _configs; // by actor
    std::map<std::string, engine::Ref<engine::Clip>> _clips; // by their full names
};

std::unique_ptr<AnimationRepository> MakeAnimationRepository();

}
