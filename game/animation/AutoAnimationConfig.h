#pragma once

#include "animation/AnimationReference.h"
#include "engine/base/Ref.h"

#include <optional>
#include <string>
#include <vector>

namespace animation {

inline constexpr const char* kDefaultState = "default";

// A frame of a clip lasts two fixed steps.
inline constexpr int kStepsPerFrame = 2;
inline constexpr float kFramesPerSecond = 25;

// One animation of an actor. Its frames alone decide how long it lasts and when the ball is touched; the clip
// of the same name only shows it.
struct AutoAnimationAnimConfig {
    std::string Name;
    std::string TargetState{}; // If set, the actor enters this state when the animation completes.
    float Chance = 0; // Its weight among the animations that fill idle time; at 0 it plays only by name.
    bool Abortable = false; // Any new request may cut it short.
    int StartFrame = 0;
    int StopFrame = 0;
    std::optional<int> AttachBall{}; // The frame at which the footballer takes the ball onto his foot.
    std::optional<int> DetachBall{}; // The frame at which the ball leaves him.
    int Id = 0; // Events and slave animations name it by this number.
    std::optional<int> MasterAnimation{}; // It plays when the master starts the animation with this id.
    int Owner = 0; // The entity whose property "Type" names the folder of its clip in a scene's package.
    engine::Ref<const AnimationReference> Reference{};

    bool HasReference() const { return Reference && Reference->Exists(); }
};

// A visual state, such as "cheer", with the animations that may play in it.
struct AutoAnimationStateConfig {
    std::string Name;
    std::vector<AutoAnimationAnimConfig> Animations{};
};

// Where the clips of an actor come from: see library/ClipProviders.h.
enum class ClipSource { Repository, Package, List };

// All visual states of one kind of actor. It is read from the manifest and never changes afterwards.
struct AutoAnimationConfig {
    std::string Actor;
    // A clip's name is this followed by the name of its animation. An example is "models/footballer#".
    std::string BaseResourceName{};
    std::vector<AutoAnimationStateConfig> States{};
    std::string defaultStateName = kDefaultState;
    std::string PackageName{}; // It is loaded with the first such actor, and may bring events and clips.
    ClipSource Clips = ClipSource::Repository;
    std::vector<std::string> ClipList{};
};

}
