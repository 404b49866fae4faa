#include "match/pieces/FootballerAnimations.h"

#include "animation/AutoAnimationController.h"
#include "engine/base/Errors.h"

#include <fmt/format.h>

namespace match {
namespace {

using animation::AutoAnimationAnimConfig;
using animation::AutoAnimationConfig;

constexpr const char* kKicks[] = {"ready_pass", "ready_shoot"};
constexpr const char* kOthers[] = {"attack_win_var01", "attack_lose_var01", "defend_win_var01",
    "defend_lose_var01", "jump_L_success", "jump_L_fail", "jump_R_success", "jump_R_fail", "catch_F_success",
    "catch_F_fail", "cheer_special"};

void Require(bool condition, const AutoAnimationConfig& actor, std::string_view name, std::string_view fault)
{
    if (!condition)
        throw engine::ArgumentError(fmt::format("the animation {} of {} {}", name, actor.Actor, fault));
}

// Returns the animation of that name, which only the rules may start and which must lie in that state.
const AutoAnimationAnimConfig& Find(
    const AutoAnimationConfig& actor, std::string_view stateName, std::string_view name)
{
    const AutoAnimationAnimConfig* found = nullptr;
    for (const auto& state : actor.States) {
        for (const AutoAnimationAnimConfig& candidate : state.Animations) {
            if (candidate.Name != name)
                continue;
            Require(!found, actor, name, "is named twice");
            Require(state.Name == stateName, actor, name, fmt::format("belongs in the state {}", stateName));
            found = &candidate;
        }
    }
    Require(found != nullptr, actor, name, "is missing");
    Require(found->Chance == 0 && !found->Abortable, actor, name, "must not be an idle one");
    return *found;
}

}

void CheckFootballerAnimations(const AutoAnimationConfig& actor)
{
    for (const char* const name : kOthers)
        Find(actor, animation::kDefaultState, name);
    for (const char* const name : kKicks) {
        const AutoAnimationAnimConfig& kick = Find(actor, "ready", name);
        const int release = kick.DetachBall.value_or(-1);
        Require(
            release >= kick.StartFrame && release <= kick.StopFrame, actor, name, "never lets the ball go");
    }
    // Idle animations are picked at random, so none may hold up what follows it.
    for (const auto& state : actor.States) {
        for (const AutoAnimationAnimConfig& any : state.Animations)
            Require(any.Chance == 0 || any.Abortable, actor, any.Name, "is idle but cannot be cut short");
    }
}

}
