#pragma once

#include "core/MessageBus.h"
#include "world/EntityManager.h"

#include <memory>

namespace park {

class IFactoryManager;
class IInstanceManager;

struct InitialVisitorsSpawnedMessage : core::MessageBase { };
// Nobody publishes these two yet.
struct CurrentVisitorsChangedMessage : core::MessageBase { };
struct VisitorDesiresChangedMessage : core::MessageBase { };

struct EntranceVisitorData {
    float TicketPrice = 0;
    engine::Handle<world::GameEntity> TicketOffice;
};

// Puts visitors on the tiles of the current grounds. No club draws any by itself, so only developers see
// them.
class IVisitorManager : public core::IService {
public:
    static constexpr int kMostAtOnce = 500;

    // Returns how many come whenever a feature is unlocked, which is as many as the grounds have room for.
    int CurrentVisitors() const { return CalcMaxVisitors(); }
    virtual int CalcMaxVisitors() const = 0;
    // Notes a visitor who has paid. Nothing lets him in yet.
    virtual void SpawnEntranceVisitor(
        float payedTicketPrice, engine::Handle<world::GameEntity> ticketOffice) = 0;
    // Makes no more than kMostAtOnce, and none while the park has no tile.
    virtual void DebugSpawnVisitor(int count) = 0;

    virtual world::Entities Visitors() const = 0; // Returns those of the current grounds, the oldest first.
};

std::unique_ptr<IVisitorManager> MakeVisitorManager(
    core::Service<core::IMessageBus>, core::Service<IInstanceManager>, core::Service<IFactoryManager>);

}
