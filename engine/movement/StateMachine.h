#pragma once

#include "engine/base/Asset.h"
#include "engine/movement/Clip.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Which clips an animator plays, and when it goes from one to the other.
//
//     # A window: Animate decides whether it moves.
//     bool IsOpen
//     bool Animate on
//     trigger Glow
//     float velocity
//
//     Closed = window/closed                       the first state is entered first
//         IsOpen and Animate -> Opening
//         IsOpen -> Opening at 1                   its end: what the clip calls there is still called
//     Opening = window/open
//         end -> Open                              the clip is over, or its first round is
//         not IsOpen -> Closing over 0.2           seconds in which one pose becomes the other
//     Open                                         without a clip: everything as it was built
//     ...
//     Walking = velocity 0 people/idle, 2 people/walk, 5 people/run       mixed by a number
//     SpecialA = placeholder                       gets its clip from Animator::ReplaceClip
//     any
//         Glow -> Shining                          from every state
//         velocity > 0.1 -> Walking
class StateMachine {
public:
    enum class Kind { Bool, Float, Trigger };

    struct Parameter {
        std::string Name;
        StateMachine::Kind Kind = Kind::Bool;
        float Value = 0; // at first; above 0 is on
    };

    enum class Test { On, Off, Above, Below };

    struct Condition {
        size_t Parameter = 0;
        StateMachine::Test Test = Test::On;
        float Than = 0;
    };

    struct Transition {
        std::vector<Condition> Conditions; // all of them
        bool AtEnd = false;
        size_t To = 0;
        float Seconds = 0;
        float Place = 0; // at which it enters, in lengths of the clip
    };

    struct Part {
        float At = 0; // of the number that mixes
        Asset<engine::Clip> Clip;
    };

    struct State {
        std::string Name;
        std::vector<Part> Parts; // clips; rising when mixed
        std::optional<size_t> MixedBy; // a parameter
        std::vector<Transition> Transitions;
    };

    std::vector<Parameter> Parameters;
    std::vector<State> States; // never empty
    std::vector<Transition> FromAny;

    std::optional<size_t> FindParameter(std::string_view name) const;
    std::optional<size_t> FindState(std::string_view name) const;

    // From content/animators/NAME.animator; kept once read. Empty when there is no such file.
    static Ref<StateMachine> Load(const std::string& name);
    static bool Exists(const std::string& name);
    static Ref<StateMachine> Parse(std::string_view text, const std::string& file = "text");
};

}
