#include "park/walking/StayOnPathBehaviour.h"

#include "core/Collections.h"
#include "park/walking/WalkerModule.h"
#include "world/GameEntity.h"

#include <random>

namespace park {

world::Cell RandomCellOf(const NavRect& rect, int margin)
{
    const auto draw = [margin](int from, int to) {
        const int first = from + margin;
        return std::uniform_int_distribution(first, std::max(first, to - margin - 1))(core::CosmeticRandom());
    };
    const int x = draw(rect.Area().X, rect.Area().X2());
    return world::Cell::GetCell(x, draw(rect.Area().Y, rect.Area().Y2()), 0);
}

void StayOnPathBehaviour::FillQueue(JobQueue&, world::GameEntity& owner, float, IAgentController&)
{
    WalkerModule& walker = *owner.GetModule<WalkerModule>();
    if (walker.Rect()) {
        walker.Show(true);
        return;
    }
    PutOnPath(owner);
    walker.Show(static_cast<bool>(walker.Rect()));
}

void StayOnPathBehaviour::PutOnPath(world::GameEntity& owner) const
{
    const NavRects rects = _pathManager->GetNavRectsInPark(true);
    if (rects.empty())
        return;
    owner.SetCurrentState(world::GameEntityState::Placing);
    owner.Spatial->MoveTo(RandomCellOf(*rects.front(), 0));
    owner.SetCurrentState(world::GameEntityState::Default);
    if (_onReset == CurrentJobIs::Cancelled)
        owner.GetModule<AgentModule>()->CancelCurrentJob();
}

}
