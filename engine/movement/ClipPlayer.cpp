/*
 * Plays one clip at a time: Play readies it, Move steps the playhead, shows the pose and calls the
 * events that came due, and Stop only forgets the clip.
 */
#include "engine/movement/ClipPlayer.h"

namespace engine {

const Table ClipPlayer::kTable = Describe<ClipPlayer, Component>("ClipPlayer",
    {
        {"Clip", &ClipPlayer::Clip},
        {"PlaysWhenShown", &ClipPlayer::PlaysWhenShown},
    },
    {
        {"Play", &ClipPlayer::Play},
        {"Stop", &ClipPlayer::Stop},
    });

void ClipPlayer::Play()
{
    if (IsPlaying() || !IsActiveAndEnabled() || !Clip.Get())
        return;
    _playing = Clip.Get();
    _head.Set(0);
    _pose.Prepare(GetObject(), _playing);
}

void ClipPlayer::Stop() { _playing = nullptr; }

void ClipPlayer::Enabled()
{
    _movement = &Movement::Current();
    _movement->Join(*this);
    if (PlaysWhenShown)
        Play();
}

void ClipPlayer::Disabled()
{
    if (_movement)
        _movement->Leave(*this);
    Stop();
}

void ClipPlayer::Move(float seconds)
{
    // Holds the clip through this step, since Stop or an event may change _playing.
    const Ref<engine::Clip> clip = _playing;
    if (!clip)
        return;
    _head.Advance(seconds / clip->Length);
    _pose.Add(*clip, _head.SecondsIn(*clip), 1);
    _pose.Show();
    // Stopped before the events are called, so that one of them can call Play again.
    if (_head.IsAtEndOf(*clip))
        Stop();
    for (const engine::Clip::Event& event : _head.TakeDue(*clip)) {
        if (IsActiveAndEnabled()) // the one before may have hidden it
            CallEvent(GetObject(), event);
    }
}

}
