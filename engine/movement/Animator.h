#pragma once

#include "engine/movement/Movement.h"
#include "engine/movement/Playhead.h"
#include "engine/movement/Pose.h"
#include "engine/movement/StateMachine.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Moves its object and what is below it by the states of a machine. While hidden it stands still and calls
// nothing. Being hidden takes it back to the first state and the parameters to their first values; those set
// from then on hold.
class Animator : public Component, public Moving {
public:
    bool IsPaused = false; // While it is set, the frames leave the pose as it is.

    void SetMachine(Asset<StateMachine> machine); // starts anew; an empty one moves nothing

    // A name that the machine does not have is a warning in the log.
    bool GetBool(std::string_view parameter) const { return GetFloat(parameter) > 0; }
    void SetBool(std::string_view parameter, bool value) { SetFloat(parameter, value ? 1.0f : 0.0f); }
    float GetFloat(std::string_view parameter) const;
    void SetFloat(std::string_view parameter, float value);
    // Stays on until a transition has used it.
    void SetTrigger(const std::string& parameter) { SetFloat(parameter, 1); }

    // Enters a state at once, at a place counted in lengths of its clip. Throws when there is no such state.
    void Play(std::string_view state, float place = 0);
    // Goes on by so much and shows it at once; by 0 it only shows how things stand.
    void Advance(float seconds);

    const std::string& CurrentState() const; // empty without a machine
    // How often its clip has run: 0.5 is the middle, 1 and more the end or the next round.
    float CurrentPlace() const { return static_cast<float>(_head.Place()); }

    struct Part {
        Ref<engine::Clip> Clip;
        float Weight = 1;
    };
    // More than one when the state mixes them; none when it has no clip.
    const std::vector<Part>& CurrentClips() const { return _clips; }
    const Ref<Clip>& CurrentClip() const; // the one with the most weight; an empty clip when there is none

    // Plays `clip` wherever the machine names that one or has a placeholder of that name.
    void ReplaceClip(const std::string& name, const Ref<Clip>& clip);

    static const Table kTable;

private:
    void Enabled() override;
    void Disabled() override;
    void Move(float seconds) override;

    const StateMachine* Machine() const { return _machine ? _machine.Get().Get() : nullptr; }
    float ValueOf(size_t parameter) const;
    void Reset();
    void Enter(size_t state, double place, float fadeSeconds);
    void FindClips();
    void Weigh();
    bool TakeTransition(const std::vector<StateMachine::Transition>& transitions);
    void Show(float seconds);

    Asset<StateMachine> _machine;

    std::vector<float> _parameters; // empty: all have their first values
    std::map<std::string, Ref<Clip>, std::less<>> _replacements;
    size_t _state = 0;
    bool _hasEntered = false;
    Playhead _head;
    std::vector<Part> _clips;
    Pose _pose;
    float _fade = 0, _fadeLength = 0; // seconds
    bool _isAtRest = false; // all is where it should be: others may move it now
    uint32_t _runs = 0; // how often it was hidden
    Handle<Movement> _movement;
};

}
