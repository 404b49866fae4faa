#include "devtools/grounds/ChooseVisitorInputMode.h"

#include "engine/draw/Camera.h"
#include "engine/input/Input.h"
#include "engine/scene/Collider.h"
#include "engine/scene/Object.h"
#include "park/visitors/VisitorManager.h"
#include "ui/over_world/WorldGUIUtils.h"
#include "world/GameEntity.h"
#include "world/GameEntityComponent.h"

#include <algorithm>

namespace devtools {

// A visitor can be tapped through the box of an object, such as the gate under which he stands.
void ChooseVisitorInputMode::OnClicked(world::Cell cell)
{
    const world::Entities visitors = core::EnsuredService<park::IVisitorManager>()->Visitors();
    const engine::Ray ray = ui::WorldGUIUtils::MainCamera().ScreenRay(engine::Input::Current().Pointer);
    for (const engine::RayHit& hit : engine::RaycastAll(ray)) {
        const auto* const bound = hit.Met->GetObject().GetAbove<world::GameEntityComponent>();
        if (bound && std::ranges::count(visitors, bound->GameEntity()) > 0) {
            OnVisitor(*bound->GameEntity());
            return;
        }
    }
    OnCell(cell);
}

}
