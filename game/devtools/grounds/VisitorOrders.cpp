/*
 * Makes a visitor carry out one order and then return to his default state. Give stores the order
 * in an OrderBehaviour, switches the agent to kState and cancels his jobs; FillQueue later turns
 * the order into a first job. Further steps are added by that job's callback through AddJob. When
 * FillQueue is called again and no order is left, it hands the agent back.
 */
#include "devtools/grounds/VisitorOrders.h"

#include "animation/actors/Path.h"
#include "engine/scene/Object.h"
#include "park/agents/BehaviourJobs.h"
#include "park/paths/PathFinder.h"
#include "park/spots/WaitInQueueJob.h"
#include "park/visitors/VisitorActionBehaviour.h"
#include "world/GameEntity.h"

#include <glm/geometric.hpp>

namespace devtools::VisitorOrders {
namespace {

using engine::Handle;
using engine::MakeRef;
using namespace park;

constexpr int kRange = 200; // No way on the grounds has more rectangles or cells.
constexpr float kBesideSeat = 2; // From no farther than this he steps to a seat.

// Returns the first job, whose callback adds what follows, or an empty Ref.
using Order = std::function<AgentModule::Job(WalkerModule& walker)>;

// It is a module too, by which it is found while another state is current.
class OrderBehaviour final : public world::Module, public IAgentBehaviour {
public:
    Order Next;

    void FillQueue(JobQueue& jobs, world::GameEntity& owner, float, IAgentController&) override
    {
        // Taking the order out makes it run once. The next call finds Next empty and ends the
        // state.
        const Order order = std::exchange(Next, nullptr);
        // An empty order and an order that yields no job both fall through to the return to the
        // default state.
        if (const AgentModule::Job job = order ? order(*owner.GetModule<WalkerModule>()) : nullptr) {
            jobs.push_back(job);
            return;
        }
        AgentModule& agent = *owner.GetModule<AgentModule>();
        agent.SetState(AgentModule::STATE_DEFAULT);
        agent.GetBehaviour<VisitorActionBehaviour>()->NoteAction();
    }
};

void Give(world::GameEntity& visitor, Order order)
{
    AgentModule& agent = *visitor.GetModule<AgentModule>();
    // The behaviour is added with the first order and reused by later ones, so the state is
    // registered once per visitor.
    if (!visitor.HasModule<OrderBehaviour>()) {
        const auto behaviour = MakeRef<OrderBehaviour>();
        visitor.AddModule(behaviour);
        agent.AddBehaviour(behaviour, kState);
    }
    agent.SetState(kState);
    agent.CancelCurrentJob();
    agent.CancelPendingJobs();
    // This replaces an earlier order that has not begun yet.
    visitor.GetModule<OrderBehaviour>()->Next = std::move(order);
}

void AddJob(world::GameEntity& visitor, const AgentModule::Job& job)
{
    visitor.GetModule<AgentModule>()->AddBehaviourJob(job);
}

// He takes his place only when he has come, so that nobody waits for him meanwhile.
std::function<void()> ThenQueue(Handle<QueuedActionSpot> spot, Handle<world::GameEntity> visitor)
{
    // The spot is tested on arrival, as it may have gone during the walk. Then no waiting job is
    // added.
    return [spot, visitor] {
        if (spot)
            AddJob(*visitor, MakeRef<WaitInQueueJob>(*spot, *visitor));
    };
}

AgentModule::Job GoToKiosk(WalkerModule& walker)
{
    PathFinder finder;
    const auto spot = finder.FindActionSpot<OrderedQueuedActionSpot>(walker.Rect(), kRange, *walker.Owner());
    if (!spot)
        return nullptr;
    // The path comes from the same finder that chose the spot, so no second search is needed.
    return MakeRef<FollowPathJob>(
        finder.GetPath().front()->Center(), finder.GetPath(), ThenQueue(spot, walker.Owner()));
}

AgentModule::Job GoToFountain(WalkerModule& walker)
{
    PathFinder finder;
    const auto spots =
        finder.FindAllActionSpots<UnorderedQueuedActionSpot>(walker.Rect(), kRange, *walker.Owner());
    if (spots.empty())
        return nullptr;
    // Among equally short queues the first spot wins: lengths 3, 1, 1 give the second one.
    const auto spot = std::ranges::min(spots, {}, [](const auto& each) { return each->QueueLength(); });
    // The search above returned many spots, so the path to the chosen one is looked up separately.
    finder.FindPath(walker.Rect(), walker.Paths().GetNavRectContainingCell(spot->Cell()));
    animation::Path way; // It runs backwards, as the job's stack does.
    for (const Handle<NavRect>& rect : finder.GetPath())
        way.JoinBack(rect->Center());
    std::vector<glm::vec3> points;
    for (const auto& node : way.Nodes)
        points.push_back(node->TargetPosition());
    return MakeRef<FollowVectorPathJob>(points, ThenQueue(spot, walker.Owner()));
}

AgentModule::Job GoToBench(WalkerModule& walker)
{
    const Handle<world::GameEntity> visitor = walker.Owner();
    Handle<WorldActionSpot> spot;
    // The call also fills `spot`, while `near` is the point where he can stand.
    const glm::vec3 near = PathFinder().FindPositionInActionSpotRange(walker.Rect(), kRange, *visitor, spot);
    if (!spot)
        return nullptr;
    // He sits only if the spot's cell is on the paths and `near` is at most 2 away. At a distance
    // of 2.5 he just walks to `near`, and the order ends there.
    if (!walker.Paths().GetNavRectContainingCell(spot->Cell())
        || glm::distance(near, spot->WorldPos()) > kBesideSeat)
        return MakeRef<FindPathJob>(near, MoveSpeed::Walk);
    const glm::vec3 seat = spot->Seat->Transform().Position();
    // The jobs are built before he sets out, so Occupy and Host are called now and not on arrival,
    // unlike the place in a queue.
    const std::vector<AgentModule::Job> sitting{MoveToJob::Exact(seat, spot->OwnerPos()),
        MakeRef<MoveToAndSetStateJob>(spot->State, seat, MoveSpeed::Walk),
        MakeRef<WaitForSecondsJob>(
            spot->Seconds, EndingWith(Occupy(spot), EndingWith(spot->Host(*visitor))))};
    // The callback holds its own copy of the list, which keeps the jobs alive during the walk, and
    // adds them in order.
    return MakeRef<FindPathJob>(near, MoveSpeed::Walk, [visitor, sitting] {
        for (const AgentModule::Job& job : sitting)
            AddJob(*visitor, job);
    });
}

}

void SendTo(world::GameEntity& visitor, const glm::vec3& point)
{
    // The callback runs after SendTo has returned, so it captures the point by value and the
    // visitor as a handle.
    const auto applaud = [point, owner = Handle(&visitor)] {
        AddJob(*owner, MakeRef<MoveToAndPlayAnimationJob>(point, MoveSpeed::Walk, "applaud"));
    };
    Give(visitor, [=](WalkerModule&) { return MakeRef<FindPathJob>(point, MoveSpeed::Walk, applaud); });
}

void SendToKiosk(world::GameEntity& visitor) { Give(visitor, GoToKiosk); }
void SendToFountain(world::GameEntity& visitor) { Give(visitor, GoToFountain); }
void SendToBench(world::GameEntity& visitor) { Give(visitor, GoToBench); }

}
