#include "server/relay/EventOrder.h"

#include "server/relay/StoredMatch.h"

#include <algorithm>
#include <utility>

namespace server {
namespace {

using online::EventCode;

constexpr int kMostEvents = 1000; // of one side
constexpr double kPatience = 40; // seconds
constexpr double kTimeToStart = 20; // seconds for the GameStart of a game that stays connected

// Returns whether a game may send an event of this code, and with such content.
bool IsWellFormed(const online::RelayEventStruct& event)
{
    if (event.Content.Text.size() > kLargestEvent)
        return false;
    switch (event.EventCode) {
    case EventCode::GameStart:
    case EventCode::GameConceded:
    case EventCode::RematchWanted:
    case EventCode::RematchAccepted:
        return event.Content.Text.empty() || event.Content.Text == "null";
    case EventCode::TurnStartNext:
    case EventCode::TurnFinished:
        return event.Number().has_value();
    case EventCode::GameEnd:
    case EventCode::Emote:
    case EventCode::TurnExecute:
    case EventCode::GoalScored:
        return event.Content.Text.starts_with('"');
    default:
        return false;
    }
}

}

EventOrder::EventOrder(int turnTime, double now)
    : _turnTime(turnTime)
{
    _sides[0].OwesSince = _sides[1].OwesSince = now;
}

bool EventOrder::MayFollow(int side, const online::RelayEventStruct& event) const
{
    const Side &own = _sides[side], &other = _sides[OtherSide(side)];
    if (own.IsWaiting() || event.Id != own.Newest.Id + 1 || event.Id > kMostEvents || !IsWellFormed(event)
        || own.Content + event.Content.Text.size() > kMostContent)
        return false;
    switch (event.EventCode) {
    case EventCode::GameStart:
        return !own.HasStarted;
    case EventCode::TurnFinished:
        return HaveBothStarted() && event.Number() == own.TurnsFinished + 1
            && own.TurnsPlanned == own.TurnsFinished && other.TurnsPlanned == own.TurnsFinished;
    case EventCode::TurnExecute:
        return own.Owes == Debt::Plan;
    default:
        return true;
    }
}

void EventOrder::Add(int side, const online::RelayEventStruct& event, double now)
{
    Side &own = _sides[side], &other = _sides[OtherSide(side)];
    own.Newest = event;
    own.Newest.SenderId = side + 1;
    own.Newest.UserId = {};
    own.Content += event.Content.Text.size();
    own.SentAt = own.PassedAt = now;
    own.HasStarted |= event.EventCode == EventCode::GameStart;
    own.TurnsFinished += event.EventCode == EventCode::TurnFinished;
    if (event.EventCode == EventCode::TurnExecute && ++own.TurnsPlanned == other.TurnsPlanned)
        other.PassedAt = now;
    for (const int each : {0, 1}) {
        const Debt debt = DebtOf(each);
        if (std::exchange(_sides[each].Owes, debt) != debt)
            _sides[each].OwesSince = now;
    }
}

void EventOrder::Acknowledge(int side, double now)
{
    Side& own = _sides[side];
    own.Acknowledged = own.Newest.Id;
    if (own.HasStarted)
        own.OwesSince += now - std::max(own.SentAt, own.OwesSince);
}

void EventOrder::NoteInactivity(int side) { _sides[side].WasInactive = true; }

const online::RelayEventStruct* EventOrder::PassedOn(int side) const
{
    const Side& own = _sides[side];
    const bool isHeld = own.TurnsPlanned > _sides[OtherSide(side)].TurnsPlanned;
    return own.IsWaiting() && !isHeld ? &own.Newest : nullptr;
}

EventOrder::Debt EventOrder::DebtOf(int side) const
{
    const Side &own = _sides[side], &other = _sides[OtherSide(side)];
    if (!own.HasStarted)
        return Debt::GameStart;
    if (own.TurnsFinished < other.TurnsFinished)
        return Debt::TurnFinished;
    return own.TurnsFinished == other.TurnsFinished && own.TurnsPlanned < own.TurnsFinished ? Debt::Plan
                                                                                            : Debt::None;
}

double EventOrder::DeadlineOf(int side) const
{
    const Side& own = _sides[side];
    if (!own.HasStarted) // A game sends nothing before, so it cannot be waiting for an acknowledgement.
        return own.OwesSince + (own.WasInactive ? kPatience : kTimeToStart);
    const double ofAcknowledgement =
        PassedOn(OtherSide(side)) ? _sides[OtherSide(side)].PassedAt + kPatience : kNever;
    // A side that waits for an acknowledgement cannot send anything else.
    if (own.IsWaiting() || own.Owes == Debt::None)
        return ofAcknowledgement;
    const double planning = own.Owes != Debt::TurnFinished ? 0 : _turnTime > 0 ? _turnTime : kNever;
    return std::min(ofAcknowledgement, own.OwesSince + kPatience + planning);
}

}
