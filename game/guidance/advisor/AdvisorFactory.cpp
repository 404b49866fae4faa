/*
 * Builds the advisor as a walking figure with a context menu. The factory registers his definition
 * when it is constructed, and AddModules then equips each entity with modules for his menu, his
 * walking and his behaviours. AdvisorModule supplies the menu's name and buttons, and answers its
 * opening and closing by giving jobs to the agent module and turning the walker to the camera. The
 * buttons open windows over the message bus or show the reward calendar.
 */
#include "guidance/advisor/AdvisorFactory.h"

#include "comeback/calendar/RewardCalendarManager.h"
#include "core/Localization.h"
#include "engine/draw/Camera.h"
#include "feedback/Icons.h"
#include "park/InstanceManager.h"
#include "park/agents/BehaviourJobs.h"
#include "park/entities/PinModule.h"
#include "park/walking/StayOnPathBehaviour.h"
#include "park/walking/StrollBehaviour.h"
#include "park/walking/WalkerModule.h"
#include "park_view/entities/EntityInteractionModule.h"
#include "park_view/marks/ContextMenuMessages.h"
#include "ui/Destinations.h"
#include "ui/over_world/WorldGUIUtils.h"
#include "world/EntityMessages.h"

namespace guidance {
namespace {

using park_view::ContextMenuButtonConfig;

// Gives the advisor his menu, and lets him look at the player while it is open.
class AdvisorModule final : public world::IGameEntityModule,
                            public park_view::IContextMenuProvider,
                            public park_view::IContextMenuButtonProvider,
                            public park_view::IContextMenuVisibilityHandler {
public:
    AdvisorModule(
        core::Service<core::IMessageBus> bus, core::Service<comeback::IRewardCalendarManager> calendar)
        : _bus(bus)
        , _calendar(calendar)
    {
    }

    bool AvoidContextMenuWhenHandled() const override { return false; }
    std::string ContextMenu() const override { return "AdvisorContextMenu"; }

    std::vector<ContextMenuButtonConfig> GetButtonConfig() override
    {
        using namespace feedback;
        std::vector<ContextMenuButtonConfig> buttons{
            Button(Icons::SYSTEMLOG, "advisor_context_tt_systemlog", Goto("SystemlogWindow")),
            Button(Icons::FAQ, "advisor_context_tt_faq", Goto("TipWindow")),
            Button(Icons::QUESTS, "advisor_context_tt_quests", Goto("TaskWindow", ui::kPageMode)),
        };
        // The buttons are built anew on each call, so the calendar is offered only if there is a
        // current month at that time.
        if (_calendar->GetCurrentMonth()) {
            // The click holds the service rather than this module, so it does not depend on the
            // module still being there.
            buttons.push_back(Button(Icons::CALENDAR, "advisor_context_tt_calendar",
                [calendar = _calendar] { calendar->Show(); }));
        }
        return buttons;
    }

    // The look changes before the menu opens and goes back when it closes, so the two calls must
    // stay a pair or he would keep looking up.
    void OnContextMenuPreOpen() override { ChangeTo("lookUp"); }
    void OnContextMenuClosed() override { ChangeTo("default"); }

    void OnContextMenuOpened() override
    {
        // The modules are looked up on the owner at the time of the event. This module can
        // therefore be added before the agent and walker modules, as AddModules does.
        Owner()->GetModule<park::AgentModule>()->WaitForInteraction(false);
        // He turns to where the camera is at this moment; nothing here follows it if it moves
        // later.
        Owner()->GetModule<park::WalkerModule>()->Face(
            ui::WorldGUIUtils::MainCamera().Transform().Position());
    }

private:
    static ContextMenuButtonConfig Button(const char* icon, const char* key, std::function<void()> onClick)
    {
        return {.Label = core::Loca::Get(key),
            .Icon = icon,
            .ClickDelegate = std::move(onClick),
            .Color = park_view::ContextMenuButtonColor::Blue};
    }

    std::function<void()> Goto(const char* window, ui::WindowMode mode = ui::WindowMode::ShowOverlay) const
    {
        // The window's name is kept as a bare pointer until the click, so it must outlive the
        // button, as a string literal does. The bus and the mode are captured by value.
        return [bus = _bus, window, mode] { ui::OpenWindow(*bus, window, {}, mode); };
    }

    void ChangeTo(const std::string& visualState)
    {
        // The current job is cancelled for the change, so that his look answers the menu at once
        // instead of after a walk.
        Owner()->GetModule<park::AgentModule>()->AddBehaviourJob(
            engine::MakeRef<park::ChangeVisualStateJob>(visualState), park::CurrentJobIs::Cancelled);
    }

    core::Service<core::IMessageBus> _bus;
    core::Service<comeback::IRewardCalendarManager> _calendar;
};

}

AdvisorFactory::AdvisorFactory(core::Service<park::IInstanceManager> instances,
    core::Service<core::IMessageBus> bus, core::Service<comeback::IRewardCalendarManager> calendar)
    : DataEntityFactory(bus, world::LAYER_AGENT)
    , _instances(instances)
    , _calendar(calendar)
{
    // The manifest cannot hold his definition, because it would need a factory that is registered.
    const auto definition = engine::MakeRef<park::GameObjectDefinition>();
    // The same name serves as the type and as the key of the registration below, and it is the one
    // that CreateEntity is called with.
    definition->type = "advisor";
    definition->Components.push_back(
        {.type = "agent", .skin = "Advisor", .resourcePack = "entities", .animationBundleId = "advisor"});
    ConditionallyAddGameObjectDefinition("advisor", definition);
}

void AdvisorFactory::AddModules(world::GameEntity& entity, const AdvisorData&)
{
    entity.AddModule(engine::MakeRef<park::PinModule>(_messageBus, _instances, park::PinPosition::Transform));
    entity.AddModule(engine::MakeRef<park_view::EntityInteractionModule>(_messageBus, _instances));
    entity.AddModule(engine::MakeRef<AdvisorModule>(_messageBus, _calendar));
    park::AddAgentModules(entity, _messageBus);
    // The path manager belongs to the instance that is current now, so there must be one when the
    // advisor is created. The walker and both behaviours share it, and so agree on the paths.
    park::PathManager& paths = *_instances->Current().PathManager;
    entity.AddModule(engine::MakeRef<park::WalkerModule>(paths));
    entity.AddModule(engine::MakeRef<world::SpatialStatePublisherModule>(_messageBus));
    // The agent module has to be on the entity before this line, because the behaviours are added
    // to it and not to the entity.
    const auto agent = entity.GetModule<park::AgentModule>();
    // Unlike the change of look, this behaviour is told to keep the current job.
    agent->AddBehaviour(engine::MakeRef<park::StayOnPathBehaviour>(paths, park::CurrentJobIs::Kept));
    agent->AddBehaviour(engine::MakeRef<park::StrollBehaviour>(paths));
}

void AdvisorFactory::ModifyEntity(world::GameEntity& entity, const AdvisorData&)
{
    // His data is an empty struct, so there is nothing to copy from it and the state is the same
    // for each advisor.
    entity.SetCurrentState(world::GameEntityState::Default);
}

}
