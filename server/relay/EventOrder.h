#pragma once

#include "model/online/RelayEventStruct.h"

#include <array>
#include <limits>

namespace server {

inline constexpr double kNever = std::numeric_limits<double>::infinity(); // as a deadline
inline constexpr size_t kLargestEvent = 8 << 10; // bytes of content
inline constexpr size_t kMostContent = 256 << 10; // bytes, of all events of a side

// How far the two sides of a match have come with their events: which one may come next, which one waits for
// its acknowledgement, and by when a side must have sent what it owes. Times are seconds of the server's
// clock.
class EventOrder {
public:
    EventOrder(int turnTime, double now);

    bool MayFollow(int side, const online::RelayEventStruct& event) const; // as that side's next new event
    void Add(int side, const online::RelayEventStruct& event, double now);
    void Acknowledge(int side, double now); // The other side has got this side's newest event.
    void NoteInactivity(int side); // It has lost its connection, and so has more time for its GameStart.

    int Acknowledged(int side) const { return _sides[side].Acknowledged; } // the id
    // Returns the side's newest event while the other owes its acknowledgement, and otherwise null. The first
    // plan of a turn is not passed on until the second has come.
    const online::RelayEventStruct* PassedOn(int side) const;
    int NewestId(int side) const { return _sides[side].Newest.Id; }
    bool HaveBothStarted() const { return _sides[0].HasStarted && _sides[1].HasStarted; }
    double DeadlineOf(int side) const;

private:
    enum class Debt { None, GameStart, TurnFinished, Plan };

    struct Side {
        online::RelayEventStruct Newest;
        int Acknowledged = 0;
        size_t Content = 0; // bytes that it has sent
        double SentAt = 0, PassedAt = 0; // of the newest event
        bool HasStarted = false, WasInactive = false;
        int TurnsFinished = 0, TurnsPlanned = 0;
        Debt Owes = Debt::GameStart;
        // From its GameStart on, it moves on by the time for which the side has waited for acknowledgements.
        double OwesSince = 0;

        bool IsWaiting() const { return Acknowledged < Newest.Id; }
    };

    Debt DebtOf(int side) const;

    int _turnTime;
    std::array<Side, 2> _sides;
};

}
