#pragma once

#include "model/online/RefereeCase.h"
#include "server/relay/EventOrder.h"
#include "server/relay/StoredMatch.h"
#include "server/relay/Verdict.h"

namespace model {
struct Templates;
}

namespace server {

// The match of a full room, from its record to its verdict. It stores all that it takes until it is closed
// for the verdict. Afterwards the room's players may still exchange events, such as emotes.
class OnlineMatch {
public:
    enum class Phase { Running, Closed, Over };
    enum class Departure { Left, WasLate, FellSilent, BrokeRules };

    struct Delivery {
        int To; // a side
        online::RelayEventStruct Event;
    };

    // Takes up a stored match where its events end. Its template must exist.
    OnlineMatch(Database& tables, const model::Templates& templates, StoredMatch stored, double now);

    const StoredMatch& Stored() const { return _stored; }
    Phase GetPhase() const { return _phase; }
    void SetPhase(Phase phase) { _phase = phase; }

    // Returns what is to be passed on, or nothing when the event breaks the rules.
    std::optional<std::vector<Delivery>> TakeEvent(
        int side, const online::RelayEventStruct& event, double now);
    void TakeReport(int side, const match_flow::GameResult& report, double now);
    void NoteDeparture(int side, Departure departure, double now);
    void NoteInactivity(int side) { _order.NoteInactivity(side); }
    // Returns the other side's event whose acknowledgement this side owes, or null.
    const online::RelayEventStruct* EventFor(int side) const { return _order.PassedOn(OtherSide(side)); }

    double DeadlineOf(int side) const; // by which it must have sent what it owes
    double DecisionTime() const;

    // Returns what the referee has to play, or nothing when the verdict does not depend on him.
    std::optional<online::RefereeCase> CaseForReferee() const;
    // Returns nothing when the match is void. `isInactive` tells which sides had no connection when it was
    // closed.
    std::optional<Verdict> Decide(const online::RefereeAnswer& answer, std::array<bool, 2> isInactive) const;
    // Returns the side whose fault it is that the match is called off before both have started: the one that
    // went first. When the other was late or silent too, it is the fault of neither.
    std::optional<int> WhoPreventedStart(std::array<bool, 2> isInactive) const;

private:
    std::optional<std::vector<Delivery>> TakeAcknowledgement(int side, int id, double now);
    std::vector<Delivery> TakeNewEvent(int side, const online::RelayEventStruct& event, double now);
    void NoteEnd(int side, bool forfeits, double now);

    Database& _tables;
    const model::Templates& _templates;
    StoredMatch _stored;
    engine::Ref<match_flow::VOGameTemplate> _template;
    EventOrder _order;
    Phase _phase = Phase::Running;
    double _endedAt = kNever; // when the first side ended it
};

}
