#pragma once

#include "core/MessageBus.h"
#include "engine/base/Ref.h"

#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace app {

// One step of a sequence. It ends by calling Done, at once in Process or later, and does nothing after that
// call, because the rest of the sequence runs inside it.
class AbstractSequencerState {
public:
    virtual ~AbstractSequencerState() = default;

    virtual void Init() { }
    virtual void Process() { Done(); }
    virtual void Step() { } // Is called in each fixed step while the state runs.
    virtual void DeInit() { } // Leaves the state ready for another Init.
    virtual void Abort();

protected:
    void Done();

private:
    friend class SequenceMachine;

    std::function<void()> _onFinished, _onAbort; // Both are set while the state runs.
};

// Runs a scripted moment, such as a goal, state by state. Its only clock is Step, which its owner calls in
// each fixed step, so a sequence lasts equally long with and without frames. Its callbacks may destroy it.
class SequenceMachine {
public:
    using States = std::vector<engine::Ref<AbstractSequencerState>>;

    SequenceMachine(States states, std::string tag);
    ~SequenceMachine();
    SequenceMachine(const SequenceMachine&) = delete;
    SequenceMachine& operator=(const SequenceMachine&) = delete;

    const std::string Tag;
    std::function<void()> OnComplete;
    std::function<void(int index)> OnProgress; // Hears of each state before it starts.
    std::function<void()> OnAbort;

    void Run(); // Does nothing while a state runs.
    void Step();
    void Reset(); // Stops the sequence without a callback.
    bool IsRunning() const { return static_cast<bool>(_current); }

private:
    void AdvanceTo(size_t index);
    void LeaveCurrent();

    States _states;
    engine::Ref<AbstractSequencerState> _current;
};

// Publishes a message and is done.
template <class M>
class SequencerStatePublishMessage final : public AbstractSequencerState {
public:
    explicit SequencerStatePublishMessage(M message)
        : _message(std::move(message))
    {
    }

    void Process() override
    {
        core::EnsuredService<core::IMessageBus>()->Publish(_message);
        Done();
    }

private:
    M _message;
};

template <class M>
engine::Ref<AbstractSequencerState> PublishState(M message)
{
    return engine::MakeRef<SequencerStatePublishMessage<M>>(std::move(message));
}

// Fades over to another piece of music and is done.
class SequencerStateChangeMusic final : public AbstractSequencerState {
public:
    explicit SequencerStateChangeMusic(std::string music)
        : _music(std::move(music))
    {
    }
    void Process() override;

private:
    std::string _music;
};

// Starts a sound and is done.
class SequencerStatePlaySound final : public AbstractSequencerState {
public:
    explicit SequencerStatePlaySound(std::string sound)
        : _sound(std::move(sound))
    {
    }
    void Process() override;

private:
    std::string _sound;
};

// Keeps a wish to stop or resume the time of something, and is done.
class SequencerStateTimeControl final : public AbstractSequencerState {
public:
    SequencerStateTimeControl(bool stop, std::string tag)
        : Stop(stop)
        , Tag(std::move(tag))
    {
    }

    const bool Stop;
    const std::string Tag;
};

// Base of the states that have a timer. It counts the machine's steps, and stops when the state is left.
class TimedSequencerState : public AbstractSequencerState {
public:
    void Init() override { StopTimer(); }
    void Step() override;
    void DeInit() override { StopTimer(); }

protected:
    void StartTimer(float seconds); // Does nothing while the timer runs.
    void StopTimer() { _stepsLeft.reset(); }
    virtual void OnTimerExpire() { } // It may start the timer again, or call Done.

private:
    std::optional<int> _stepsLeft;
};

// Waits for as many fixed steps as fit into the seconds.
class SequencerStateWait : public AbstractSequencerState {
public:
    explicit SequencerStateWait(float seconds);

    void Init() override { _stepsLeft = _steps; }
    void Process() override;
    void Step() override;

private:
    int _steps;
    int _stepsLeft = 0;
};

// Fades the screen to the colour between two scenes. It lasts the same number of steps whether or not there
// is a screen.
class SequencerStateBlendOut final : public SequencerStateWait {
public:
    SequencerStateBlendOut();
    void Process() override;
};

// Fades the picture in again, in the same way. A speed above 0 is the fader's while the state runs; the
// number of steps does not depend on it, because both sides of a match count them.
class SequencerStateBlendIn final : public SequencerStateWait {
public:
    explicit SequencerStateBlendIn(float fadeSpeed = 0);
    void Process() override;
    void DeInit() override { _restoring.End(); }

private:
    float _fadeSpeed;
    engine::Subscription _restoring; // Gives the fader its former speed back.
};

}
