/*
 * Lets a developer choose a visitor, send him somewhere and see his way drawn on the ground. The
 * choice is stored in one place, the mark's Visitor: the callbacks of the input mode set and clear
 * it, the order buttons depend on it and the drawing follows it. Toggle starts or cancels the
 * mode, while Update derives the bar and the buttons from the current state, so they stay right
 * when something else ends the mode.
 */
#include "comeback/calendar/RewardCalendarManager.h"
#include "devtools/grounds/ChooseVisitorInputMode.h"
#include "devtools/grounds/VisitorOrders.h"
#include "engine/canvas/Control.h"
#include "engine/scene/Object.h"
#include "guidance/advisor/AdvisorFactory.h"
#include "park/InstanceManager.h"
#include "park/visitors/VisitorManager.h"
#include "park/walking/PathJobs.h"
#include "park_view/marks/GroundShapes.h"
#include "world/CellExtensions.h"
#include "world/InputManager.h"

namespace devtools {
namespace {

using park_view::OnGround;

// Draws a ring around a visitor and the way that he has found. Its object stands at the world's origin.
class VisitorWayMark final : public park_view::GroundMark {
public:
    engine::Handle<world::GameEntity> Visitor; // It may be null.

    void Shape(const engine::Camera&, engine::Mesh& mesh) const override
    {
        if (!Visitor || !Visitor->GetModule<park::WalkerModule>()->IsShown())
            return;
        const glm::vec2 place = OnGround(Visitor->GetModule<park::WalkerModule>()->Position());
        // A current job that is not a PathJob has no points to show, and only the ring is drawn.
        if (const auto job =
                engine::RefCast<park::PathJob>(Visitor->GetModule<park::AgentModule>()->CurrentJob())) {
            glm::vec2 from = place;
            // Each arrow begins where the last one ended: from place p with points a and b ahead,
            // the arrows are p to a and a to b.
            for (const glm::vec3& point : job->PointsAhead()) {
                AddArrow(mesh, from, OnGround(point),
                    park_view::ArrowLook{.Width = 0.25f, .Head = 0.7f, .Colour = _colour});
                from = OnGround(point);
            }
        }
        AddRing(mesh, place, park_view::RingLook{.Radius = 0.8f, .Line = 0.18f, .Colour = _colour});
    }

    static const engine::Table kTable;

private:
    // The arrows and the ring share this colour, which is bound by name in the table below.
    engine::Colour _colour;
};

const engine::Table VisitorWayMark::kTable = engine::Describe<VisitorWayMark, park_view::GroundMark>(
    "VisitorWayMark", {{"Colour", &VisitorWayMark::_colour}});

// The panel's tool for visitors. Its bar is shown while its input mode runs; the chosen visitor stays chosen
// beyond that, so that one can watch his way while tiles are removed.
class VisitorsTool final : public engine::Component {
public:
    void Update(float) override
    {
        _bar->SetActive(IsOpen());
        // The buttons depend on the choice alone, not on whether the mode is running.
        for (const auto& button : _orders)
            button->SetInteractable(static_cast<bool>(Chosen()));
    }

    static const engine::Table kTable;

private:
    bool IsOpen() const
    {
        // The type of the current mode is the only record of being open, so no flag can disagree
        // with it.
        return static_cast<bool>(engine::HandleCast<ChooseVisitorInputMode>(_input->GetCurrentInputMode()));
    }
    engine::Handle<world::GameEntity> Chosen() const { return _mark->Visitor; }
    // Asked anew at each use, so it follows a change of the current instance.
    park::Instance& Grounds() const { return _instances->Current(); }

    void Toggle()
    {
        if (IsOpen()) {
            _input->StopInputMode(world::InputModeStop::Cancel);
            return;
        }
        _shelf->SetActive(false);
        const auto mode = engine::MakeRef<ChooseVisitorInputMode>();
        // The mode goes on after Toggle has returned, so its callbacks capture handles and no
        // local references.
        mode->OnVisitor = [mark = _mark](world::GameEntity& visitor) { mark->Visitor = &visitor; };
        mode->OnCell = [tool = engine::Handle(this)](world::Cell cell) { tool->OnCell(cell); };
        _input->StartInputMode(mode);
    }

    // A tap beside the paths lets the chosen visitor go.
    void OnCell(world::Cell cell)
    {
        // He is sent to the middle of the tapped cell. With nobody chosen, the other branch clears
        // a handle that is already empty.
        if (Chosen() && Grounds().PathManager->GetNavRectContainingCell(cell))
            VisitorOrders::SendTo(*Chosen(), world::CenterWorldPos(cell));
        else
            _mark->Visitor = nullptr;
    }

    void Add(int count) { _visitors->DebugSpawnVisitor(count); }

    // There is one advisor at most. Off the paths at first, he finds one by himself.
    void AddAdvisor()
    {
        if (_advisor)
            return;
        const core::EnsuredService<core::IMessageBus> bus;
        const core::EnsuredService<comeback::IRewardCalendarManager> calendar;
        // The factory is a temporary that lasts for this statement only; the advisor it made is
        // held by the Ref.
        const auto advisor = guidance::AdvisorFactory(_instances.Service(), bus.Service(), calendar.Service())
                                 .CreateEntity("advisor", {});
        Grounds().EntityManager->AddEntity(advisor);
        // Only a handle is kept here, as the local Ref ends with this method.
        _advisor = advisor.Get();
    }

    void RemoveAll()
    {
        world::IEntityManager& entities = *Grounds().EntityManager;
        // The choice goes by renderer layer and not by type or origin, so whatever stands on the
        // agents' layer is removed, not just the visitors that Add has spawned.
        entities.RemoveEntities(entities.GetEntitiesOfRendererLayer(world::LAYER_AGENT));
    }

    // Takes one of the VisitorOrders functions. The choice is tested here again because the
    // buttons are only refreshed in Update and may lag behind it.
    void Order(void (*order)(world::GameEntity&))
    {
        if (Chosen())
            order(*Chosen());
    }
    void ToKiosk() { Order(VisitorOrders::SendToKiosk); }
    void ToFountain() { Order(VisitorOrders::SendToFountain); }
    void ToBench() { Order(VisitorOrders::SendToBench); }

    engine::Handle<engine::Object> _bar;
    engine::Handle<engine::Object> _shelf; // The bar takes its place.
    std::vector<engine::Handle<engine::Control>> _orders;
    engine::Handle<VisitorWayMark> _mark;
    engine::Handle<world::GameEntity> _advisor;
    core::EnsuredService<world::IInputManager> _input;
    core::EnsuredService<park::IInstanceManager> _instances;
    core::EnsuredService<park::IVisitorManager> _visitors;
};

const engine::Table VisitorsTool::kTable = engine::Describe<VisitorsTool, engine::Component>("VisitorsTool",
    {
        {"Bar", &VisitorsTool::_bar},
        {"Shelf", &VisitorsTool::_shelf},
        {"Orders", &VisitorsTool::_orders},
        {"Mark", &VisitorsTool::_mark},
    },
    {
        {"Toggle", &VisitorsTool::Toggle},
        {"Add", &VisitorsTool::Add},
        {"AddAdvisor", &VisitorsTool::AddAdvisor},
        {"RemoveAll", &VisitorsTool::RemoveAll},
        {"ToKiosk", &VisitorsTool::ToKiosk},
        {"ToFountain", &VisitorsTool::ToFountain},
        {"ToBench", &VisitorsTool::ToBench},
    });

}
}
