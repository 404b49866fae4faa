#include "core/Initializer.h"
#include "devtools/grounds/GroundsTools.h"
#include "engine/scene/Object.h"
#include "model/park/BuildingRules.h"
#include "net/Changes.h"
#include "park/InstanceManager.h"
#include "park/ParkManager.h"
#include "park/visitors/VisitorManager.h"
#include "park_view/LevelLoader.h"
#include "park_view/camera/CameraMessages.h"

namespace devtools {
namespace {

constexpr int kFirstVisitors = 20;
constexpr int kFirstViewX = 31, kFirstViewY = 34; // the cell in its middle

// Turns the game's scene into that of the club grounds: it asks for the stored objects, sets up the lawn, and
// shows the panel when the game has started. Empty grounds begin with the sample.
class GroundsScene final : public engine::Component {
public:
    static const engine::Table kTable;

private:
    void Created() override
    {
        core::EnsuredService<park::IInstanceManager>()->Main().ParkManager->SpawnsStoredObjects = true;
        _starting = _bus->Subscribe<core::AllInitializedMessage>([this](auto&) { Begin(); });
    }

    void Started() override
    {
        StartRoutine(core::EnsuredService<park_view::ILevelLoader>()->Load("Grounds"));
        const auto whole = [](int64_t number) { return static_cast<int>(number); };
        const world::Rectangle2D bounds{whole(park::kGrounds.X), whole(park::kGrounds.Y),
            whole(park::kGrounds.Width), whole(park::kGrounds.Height)};
        _bus->Publish(park_view::FocusMessage{
            this, world::Cell::GetCell(kFirstViewX, kFirstViewY, 0), false, false, bounds});
    }

    void Begin()
    {
        const app::GetUserResponse& user = *core::EnsuredService<net::IChanges>()->Club().User;
        if (user.Grounds.empty() && user.Decorations.empty())
            BuildSample();
        core::EnsuredService<park::IVisitorManager>()->DebugSpawnVisitor(kFirstVisitors);
        _panel->SetActive(true);
    }

    void BuildSample() { GroundsTools::BuildSample(*_field); }

    engine::Handle<engine::Object> _field; // The level stands below it.
    engine::Handle<engine::Object> _panel;
    core::EnsuredService<core::IMessageBus> _bus;
    engine::Subscription _starting;
};

const engine::Table GroundsScene::kTable = engine::Describe<GroundsScene, engine::Component>("GroundsScene",
    {{"Field", &GroundsScene::_field}, {"Panel", &GroundsScene::_panel}},
    {{"BuildSample", &GroundsScene::BuildSample}});

}
}
