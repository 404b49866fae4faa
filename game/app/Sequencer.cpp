#include "app/Sequencer.h"

#include "feedback/sound/SoundManager.h"
#include "ui/over_world/ScreenFader.h"

#include <cmath>
#include <utility>

namespace app {
namespace {

constexpr int kStepsPerSecond = 50;
constexpr float kFadeSeconds = 0.8f; // The screen fader needs a little less at any frame rate.

int StepsIn(float seconds) { return static_cast<int>(std::lround(seconds * kStepsPerSecond)); }

// The copy keeps the function alive while it destroys its owner.
void Call(std::function<void()> function)
{
    if (function)
        function();
}

}

void AbstractSequencerState::Abort() { Call(_onAbort); }

void AbstractSequencerState::Done() { Call(_onFinished); }

SequenceMachine::SequenceMachine(States states, std::string tag)
    : Tag(std::move(tag))
    , _states(std::move(states))
{
}

SequenceMachine::~SequenceMachine() { LeaveCurrent(); }

void SequenceMachine::Run()
{
    if (!_current)
        AdvanceTo(0);
}

void SequenceMachine::Step()
{
    if (const auto state = _current)
        state->Step();
}

void SequenceMachine::Reset()
{
    LeaveCurrent();
    for (const auto& state : _states)
        state->DeInit();
}

void SequenceMachine::AdvanceTo(size_t index)
{
    if (index == _states.size()) {
        Call(OnComplete);
        return;
    }
    const auto state = _current = _states[index];
    state->_onFinished = [this, index] {
        LeaveCurrent();
        AdvanceTo(index + 1);
    };
    state->_onAbort = [this] {
        Reset();
        Call(OnAbort);
    };
    if (const auto onProgress = OnProgress)
        onProgress(static_cast<int>(index));
    if (state->_onFinished) { // else the callback has stopped the sequence
        state->Init();
        state->Process();
    }
}

void SequenceMachine::LeaveCurrent()
{
    if (const auto state = std::exchange(_current, nullptr)) {
        state->_onFinished = state->_onAbort = nullptr;
        state->DeInit();
    }
}

void SequencerStateChangeMusic::Process()
{
    if (const auto music = core::EnsuredService<feedback::IMusicManager>().Service())
        music->SetSoundLoop(_music, 0.5f);
    Done();
}

void SequencerStatePlaySound::Process()
{
    if (const auto sounds = core::EnsuredService<feedback::ISoundManager>().Service())
        sounds->PlaySound(_sound);
    Done();
}

void TimedSequencerState::StartTimer(float seconds)
{
    if (!_stepsLeft)
        _stepsLeft = StepsIn(seconds);
}

void TimedSequencerState::Step()
{
    if (!_stepsLeft || --*_stepsLeft > 0)
        return;
    StopTimer();
    OnTimerExpire();
}

SequencerStateWait::SequencerStateWait(float seconds)
    : _steps(StepsIn(seconds))
{
}

void SequencerStateWait::Process()
{
    if (_stepsLeft <= 0)
        Done();
}

void SequencerStateWait::Step()
{
    if (--_stepsLeft == 0)
        Done();
}

SequencerStateBlendOut::SequencerStateBlendOut()
    : SequencerStateWait(kFadeSeconds)
{
}

void SequencerStateBlendOut::Process()
{
    if (const engine::Handle<ui::ScreenFader> fader = ui::ScreenFader::Instance)
        fader->FadeToColor(fader->Between);
}

SequencerStateBlendIn::SequencerStateBlendIn(float fadeSpeed)
    : SequencerStateWait(kFadeSeconds)
    , _fadeSpeed(fadeSpeed)
{
}

void SequencerStateBlendIn::Process()
{
    const engine::Handle<ui::ScreenFader> fader = ui::ScreenFader::Instance;
    if (!fader)
        return;
    if (_fadeSpeed > 0) {
        const float former = std::exchange(fader->FadeSpeed, _fadeSpeed);
        _restoring = engine::Subscription([fader, former] {
            if (fader)
                fader->FadeSpeed = former;
        });
    }
    fader->FadeToClear();
}

}
