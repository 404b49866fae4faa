#include "server/relay/OnlineMatch.h"

#include "engine/base/Json.h"
#include "model/match_flow/ResultChanges.h"

namespace server {
namespace {

using online::EventCode;
using online::Finding;
using online::RelayEventStruct;
using Deliveries = std::vector<OnlineMatch::Delivery>;

constexpr double kWaitForOtherSide = 15; // seconds

RelayEventStruct AcknowledgementBy(int side, int id)
{
    return {.EventCode = EventCode::EventAck, .Id = id, .SenderId = side + 1};
}

// What cannot be read is the report of no match.
match_flow::GameResult ReportIn(const RelayEventStruct& gameEnd)
{
    try {
        return engine::FromJson<match_flow::GameResult>(*gameEnd.Text());
    } catch (const engine::JsonError&) {
        return {};
    }
}

}

OnlineMatch::OnlineMatch(Database& tables, const model::Templates& templates, StoredMatch stored, double now)
    : _tables(tables)
    , _templates(templates)
    , _stored(std::move(stored))
    , _template(core::FindById(templates.Games, _stored.Record->GameTemplateId))
    , _order(_template->TurnTime, now)
    , _endedAt(_stored.State.FirstToEnd ? now : kNever)
{
    for (const RelayEventStruct& event : _stored.Events(_tables)) {
        const int side = event.SenderId - 1;
        _order.Add(side, event, now);
        if (event.Id <= _stored.State.Sides[side].Acknowledged)
            _order.Acknowledge(side, now);
    }
}

std::optional<Deliveries> OnlineMatch::TakeEvent(int side, const RelayEventStruct& event, double now)
{
    if (event.Id < 1)
        return {};
    if (event.EventCode == EventCode::EventAck)
        return TakeAcknowledgement(side, event.Id, now);
    // The acknowledgement was lost on its way. The other side must not be able to withhold a second one.
    if (event.Id <= _order.Acknowledged(side))
        return Deliveries{{side, AcknowledgementBy(OtherSide(side), event.Id)}};
    if (event.Id == _order.NewestId(side)) {
        const RelayEventStruct* const stored = _order.PassedOn(side);
        return stored ? Deliveries{{OtherSide(side), *stored}} : Deliveries();
    }
    if (!_order.MayFollow(side, event))
        return {};
    return TakeNewEvent(side, event, now);
}

std::optional<Deliveries> OnlineMatch::TakeAcknowledgement(int side, int id, double now)
{
    const int sender = OtherSide(side);
    if (id <= _order.Acknowledged(sender))
        return Deliveries();
    if (!EventFor(side) || EventFor(side)->Id != id)
        return {};
    _order.Acknowledge(sender, now);
    _stored.State.Sides[sender].Acknowledged = id;
    if (_phase == Phase::Running)
        _stored.SaveState(_tables);
    return Deliveries{{sender, AcknowledgementBy(side, id)}};
}

Deliveries OnlineMatch::TakeNewEvent(int side, const RelayEventStruct& event, double now)
{
    if (_phase == Phase::Running)
        _stored.AddEvent(_tables, side, event);
    _order.Add(side, event, now);
    if (event.EventCode == EventCode::GameConceded)
        NoteEnd(side, true, now);
    else if (event.EventCode == EventCode::GameEnd)
        TakeReport(side, ReportIn(event), now);

    const RelayEventStruct* const passed = _order.PassedOn(side);
    if (!passed)
        return {};
    Deliveries deliveries{{OtherSide(side), *passed}};
    if (event.EventCode == EventCode::TurnExecute) // It is the second plan, which sets the first one free.
        deliveries.push_back({side, *EventFor(side)});
    return deliveries;
}

void OnlineMatch::TakeReport(int side, const match_flow::GameResult& report, double now)
{
    MatchSide& own = _stored.State.Sides[side];
    if (_phase != Phase::Running || own.HasReported || report.GameId != _stored.Record->Id)
        return;
    std::vector<core::MongoId> lineup;
    for (const engine::Ref<club::VOPlayer>& player : _stored.Record->Teams[side]->Players)
        lineup.push_back(player->Id);
    own.HasReported = true;
    if (report.PlayerXp && match_flow::IsPossibleXp(_templates, *report.PlayerXp, lineup))
        own.Experience = *report.PlayerXp;
    NoteEnd(side, report.UserLeft, now);
}

void OnlineMatch::NoteDeparture(int side, Departure departure, double now)
{
    if (_phase != Phase::Running)
        return;
    _stored.State.Sides[side].IsGone = true;
    _stored.State.Sides[side].FellSilent = departure == Departure::FellSilent;
    NoteEnd(side, departure == Departure::BrokeRules, now);
}

void OnlineMatch::NoteEnd(int side, bool forfeits, double now)
{
    if (_phase != Phase::Running)
        return;
    MatchState& state = _stored.State;
    if (forfeits && !state.FirstToForfeit)
        state.FirstToForfeit = side;
    if (!state.FirstToEnd) {
        state.FirstToEnd = side;
        _endedAt = now;
    }
    _stored.SaveState(_tables);
}

double OnlineMatch::DeadlineOf(int side) const
{
    return _stored.State.FirstToEnd ? kNever : _order.DeadlineOf(side);
}

double OnlineMatch::DecisionTime() const
{
    if (_phase != Phase::Running)
        return kNever;
    const auto isDone = [this](int side) {
        const MatchSide& own = _stored.State.Sides[side];
        return own.HasReported || own.IsGone || _stored.State.FirstToForfeit == side;
    };
    return _endedAt + (_order.HaveBothStarted() && !(isDone(0) && isDone(1)) ? kWaitForOtherSide : 0);
}

std::optional<online::RefereeCase> OnlineMatch::CaseForReferee() const
{
    if (_stored.State.FirstToForfeit)
        return {};
    online::RefereeCase played{
        _stored.Record, _template, online::PlansOfTurns(*_stored.Record, _stored.Events(_tables))};
    return played.Turns.empty() ? std::nullopt : std::optional(std::move(played));
}

std::optional<Verdict> OnlineMatch::Decide(
    const online::RefereeAnswer& answer, std::array<bool, 2> isInactive) const
{
    const MatchState& state = _stored.State;
    if (!_order.HaveBothStarted())
        return {};
    if (state.FirstToForfeit)
        return Verdict::Against(*state.FirstToForfeit);
    if (answer.Finding == Finding::Whistle)
        return Verdict{.Goals = {answer.HomeGoals, answer.AwayGoals}};
    if (answer.Finding != Finding::Unfinished)
        return Verdict::Against(answer.Finding == Finding::IllegalHomePlan ? 0 : 1);
    const auto isSilent = [&](int side) {
        return !state.Sides[side].HasReported && (state.Sides[side].FellSilent || isInactive[side]);
    };
    if (isSilent(0) && isSilent(1))
        return {};
    return Verdict::Against(*state.FirstToEnd);
}

std::optional<int> OnlineMatch::WhoPreventedStart(std::array<bool, 2> isInactive) const
{
    if (_order.HaveBothStarted())
        return {};
    const int first = *_stored.State.FirstToEnd, other = OtherSide(first);
    const bool isOtherAway =
        isInactive[other] || _stored.State.Sides[other].IsGone || _order.DeadlineOf(other) <= _endedAt;
    return isOtherAway ? std::nullopt : std::optional(first);
}

}
