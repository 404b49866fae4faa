/*
 * Plays the items below an object in the order of time. Created sorts their events, starts and
 * ends into one list of moments, and _passed is the border between those behind and those ahead.
 * Update moves that border forwards or backwards and tells the items whose moments it crosses,
 * while MoveTo updates the actions under way. _reached remembers how far the border has been, so
 * that Stop puts back just those items.
 */
#include "engine/movement/Timeline.h"

#include "engine/base/Log.h"
#include "engine/scene/Object.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace engine {

const Table TimelineItem::kTable =
    Describe<TimelineItem, Component>("TimelineItem", {{"FireTime", &TimelineItem::FireTime}});
const Table TimelineEvent::kTable = Describe<TimelineEvent, TimelineItem>("TimelineEvent");
const Table TimelineAction::kTable =
    Describe<TimelineAction, TimelineItem>("TimelineAction", {{"Duration", &TimelineAction::Duration}});
const Table ActorTrackGroup::kTable =
    Describe<ActorTrackGroup, Component>("ActorTrackGroup", {{"Actor", &ActorTrackGroup::Actor}});
const Table Timeline::kTable = Describe<Timeline, Component>("Timeline");

Timeline& TimelineItem::GetTimeline() const { return *Handle(GetObject().GetAbove<Timeline>()); }

void TimelineAction::SetTime(float seconds)
{
    if (seconds >= 0 && seconds <= Duration)
        UpdateTime(seconds);
}

void Timeline::Created()
{
    for (TimelineItem* const item : GetObject().GetAllBelow<TimelineItem>(Inactive::Include)) {
        const auto* const action = dynamic_cast<TimelineAction*>(item);
        _moments.push_back({item->FireTime, action ? Moment::OfStart : Moment::OfEvent, item});
        if (action)
            _moments.push_back({action->FireTime + action->Duration, Moment::OfEnd, item});
    }
    // Whole milliseconds, because the sum of a start and a duration is not exact.
    for (Moment& moment : _moments)
        moment.Time = std::round(moment.Time * 1000) / 1000;
    // At the same time an end comes first, since false sorts before true: an action from 0.5 for 2
    // ends at 2.5 before another starts there. One without duration needs its start before its
    // end, so it is left out of this and the stable sort keeps the order in which the two were
    // pushed.
    std::ranges::stable_sort(_moments, {}, [](const Moment& moment) {
        const bool comesFirst = moment.Is == Moment::OfEnd && moment.Action().Duration > 0;
        return std::pair(moment.Time, !comesFirst);
    });
}

void Timeline::Update(float seconds)
{
    if (_direction > 0)
        RunForwards(_time + seconds);
    else if (_direction < 0)
        RunBackwards(std::max(_time - seconds, 0.0f));
}

void Timeline::RunForwards(float until)
{
    while (_passed < _moments.size() && _moments[_passed].Time <= until) {
        const Moment& moment = _moments[_passed];
        // The moment still counts as ahead here, so an ending action gets its whole duration
        // before End.
        MoveTo(moment.Time);
        // Counted before the item is called, so that a Stop from within the item puts that item
        // back too.
        _reached = std::max(_reached, ++_passed);
        if (moment.Is == Moment::OfEvent)
            static_cast<TimelineEvent&>(*moment.Item).Trigger();
        else if (moment.Is == Moment::OfStart)
            moment.Action().Start();
        else
            moment.Action().End();
        if (_direction <= 0)
            return;
    }
    if (_passed < _moments.size()) {
        MoveTo(until);
        return;
    }
    Stop();
    Finished();
}

void Timeline::RunBackwards(float until)
{
    while (_passed > 0 && _moments[_passed - 1].Time >= until) {
        const Moment& moment = _moments[_passed - 1];
        // The border has not moved yet, so an action gets the time 0 before ReverseStart, but no
        // update before ReverseEnd.
        MoveTo(moment.Time);
        --_passed;
        if (moment.Is == Moment::OfStart)
            moment.Action().ReverseStart();
        else if (moment.Is == Moment::OfEnd)
            moment.Action().ReverseEnd();
        if (_direction >= 0)
            return;
    }
    MoveTo(until);
    if (until <= 0)
        Pause();
}

// Updates the actions whose start lies behind and whose end does not.
void Timeline::MoveTo(float time)
{
    _time = time;
    const auto ahead = _moments.begin() + static_cast<ptrdiff_t>(_passed);
    for (auto end = ahead; end != _moments.end(); ++end) {
        if (end->Is == Moment::OfEnd
            && std::ranges::count(_moments.begin(), ahead, end->Item, &Moment::Item) > 0)
            end->Action().UpdateTime(std::clamp(time - end->Item->FireTime, 0.0f, end->Action().Duration));
    }
}

void Timeline::SetTime(float seconds)
{
    _time = std::clamp(seconds, 0.0f, Length());
    // Moments at exactly the new time stay ahead: after a jump to 2, an event at 2 still comes
    // when it plays on.
    _passed =
        static_cast<size_t>(std::ranges::lower_bound(_moments, _time, {}, &Moment::Time) - _moments.begin());
    _reached = std::max(_reached, _passed);
    for (const Moment& moment : _moments) {
        if (moment.Is == Moment::OfStart)
            moment.Action().SetTime(_time - moment.Time);
    }
}

void Timeline::Stop()
{
    Pause();
    _time = 0;
    _passed = 0;
    // _reached is cleared first, so a Stop called from an item finds nothing left to do. Ends are
    // skipped because the start stands for the same item.
    for (size_t i = std::exchange(_reached, 0); i-- > 0;) {
        if (_moments[i].Is != Moment::OfEnd)
            Guard([&] { _moments[i].Item->Stop(); });
    }
}

}
