#pragma once

#include "core/MessageBus.h"
#include "model/core/DateTime.h"
#include "model/park/ParkChanges.h"

#include <functional>
#include <memory>

namespace net {
class IChanges;
}

namespace park {

// What a tick has worked out for the visitors. They buy and drop nothing yet, so all figures are 0.
struct ParkStateData {
    float TicketOfficeIncreasePerVisitor = 0;
    float BasePurchaseIncreasePerVisitor = 0;
    float WasteIncreasePerVisitor = 0;
    float WasteToSpawn = 0;
    float NewPendingWaste = 0;
};

// What the last server tick found.
struct ParkState {
    core::DateTime LastSimUpdate; // by the server's clock
    bool NewDay = false; // It fell on another day than the one before.
    bool WasOffline = false; // It came more than two minutes after the one before.
    int LastSimTick = 0; // It counts the ticks of one round of work, and begins anew after an absence.
    std::function<void()> onDataReceived{}; // It may be empty.

    const ParkStateData& Data() const { return _data; }
    void SetData(const ParkStateData& data)
    {
        _data = data;
        if (onDataReceived)
            onDataReceived();
    }

private:
    ParkStateData _data;
};

// A service or a module of an entity that goes on with the ticks. Modules are registered with their entities.
class ISimulationListener {
public:
    virtual ~ISimulationListener() = default;
    virtual void AdvanceSimulation(const ParkState& state) = 0; // at each server tick
    virtual void UpdateSimulation() = 0; // at each game tick
};

struct GameTickMessage : core::MessageBase { };

struct SimTickMessage : core::MessageBase {
    park::ParkState ParkState;
};

// The two clocks of the grounds: a game tick every 3 seconds, and every 60 a tick that polls the server. They
// run once all services and the grounds are ready, and stand still while the server is out of reach.
class ParkSimulator : public core::IService {
public:
    // Set during every search and match, also against the computer. The clocks then stand still.
    bool MatchRunning = false;

    // A listener must deregister before it goes, unless it is a service.
    virtual void RegisterSimulationListener(ISimulationListener& listener) = 0;
    virtual void DeregisterSimulationListener(ISimulationListener& listener) = 0;
    virtual ParkState& GetCurrentParkState() = 0;
    virtual void UpdateParkState(const ParkState& state) = 0; // Advances the listeners without a tick.
    virtual float TimeSinceLastTick() const = 0; // seconds

    // The answer to a tick may bring another day or take an offer away, and the server would apply a change
    // that is made meanwhile to that other club. This runs the action once all answers have been taken over,
    // or at once when none is missing. The action checks anew what it needs, and its screen may be gone.
    virtual void WhenAnswered(std::function<void()> action) = 0;
    // Another request with such an answer calls the first when it is made, and the second once its answer or
    // its refusal has been taken over.
    virtual void ExpectAnswer() = 0;
    virtual void NoteAnswer() = 0;
};

std::unique_ptr<ParkSimulator> MakeParkSimulator(
    core::Service<core::IMessageBus>, core::Service<net::IChanges>);

}
