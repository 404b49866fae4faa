#pragma once

#include "engine/movement/Animator.h"

#include <optional>
#include <string>

namespace animation {

// Keeps the value of one parameter of an animator, which forgets all when it is hidden or gets another
// machine. A trigger is not kept.
class AnimParamRestorer {
public:
    AnimParamRestorer(
        const engine::Animator& animator, std::string paramName, engine::StateMachine::Kind type)
        : _paramName(std::move(paramName))
    {
        if (type != engine::StateMachine::Kind::Trigger)
            _value = animator.GetFloat(_paramName);
    }

    void Restore(engine::Animator& animator) const
    {
        if (_value)
            animator.SetFloat(_paramName, *_value);
    }

private:
    std::string _paramName;
    std::optional<float> _value;
};

}
