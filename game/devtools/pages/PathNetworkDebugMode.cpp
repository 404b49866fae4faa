#include "devtools/pages/RunningGame.h"
#include "devtools/view/AbstractDebugMode.h"
#include "engine/overlay/Marks.h"
#include "park/InstanceManager.h"
#include "park/paths/PathManager.h"
#include "world/CellExtensions.h"

namespace devtools {
namespace {

// Draws the paths of the grounds into the world. An edge is green where an agent can go on, and red
// elsewhere.
class PathNetworkDebugMode final : public AbstractDebugMode {
public:
    PathNetworkDebugMode()
        : AbstractDebugMode("PathNetwork", "debug the PathNetwork", 0)
    {
    }

private:
    void PrintScrollViewContent() override
    {
        const bool hasPaths = RunningClub() && !_instances->Current().PathManager->GetNavRects().empty();
        overlay::Label(hasPaths ? "The paths are marked in the world."
                                : "No grounds with paths are shown. The scene scenes/grounds has some.");
    }

    void DrawGizmos() override
    {
        if (!RunningClub())
            return;
        const park::PathManager& paths = *_instances->Current().PathManager;
        for (const engine::Ref<park::NavRect>& rect : paths.GetNavRects())
            DrawRect(*rect);
        for (const engine::Handle<park::IActionSpot>& spot : paths.GetActionSpots())
            DrawSquare(world::ToWorldPos(spot->Cell()) + glm::vec3(0.5f, 0, 0.5f), 1, colours::kGreen);
    }

    static void DrawRect(const park::NavRect& rect)
    {
        using enum park::NavDirection;
        const world::Rectangle2D& area = rect.Area();
        const glm::vec3 origin(area.X, 0.03f, area.Y), across(area.Width, 0, 0), down(0, 0, area.Height);
        const auto edge = [&](park::NavDirection side, const glm::vec3& from, const glm::vec3& way) {
            engine::marks::SetColour(rect.HasNeighbour(side) ? colours::kGreen : colours::kRed);
            engine::marks::Ray(from, way);
        };
        edge(Top, origin, across);
        edge(Left, origin, down);
        edge(Right, origin + across, down);
        edge(Bottom, origin + down, across);

        const glm::vec3 lift(0, 0.1f, 0);
        for (const engine::Handle<park::NavRect>& neighbour : rect.GetNeighbours())
            DrawArrow(
                rect.Center() + lift, neighbour->Center() - rect.Center() + lift, colours::kGreen, 0.5f, 20);
    }

    core::EnsuredService<park::IInstanceManager> _instances;
};

const RegisteredPage<PathNetworkDebugMode> kPage(PagePlace::PathNetwork);

}
}
