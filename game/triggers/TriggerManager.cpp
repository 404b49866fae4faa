#include "triggers/TriggerManager.h"

#include "app/account/UserManager.h"
#include "core/CoroutineStarter.h"
#include "core/InitializableService.h"
#include "engine/base/Log.h"
#include "guidance/cutscenes/CutsceneManager.h"
#include "guidance/dialogues/DialogueManager.h"
#include "guidance/tips/TipManager.h"
#include "model/triggers/FlowActions.h"
#include "net/Changes.h"
#include "park_view/marks/ContextMenuMessages.h"
#include "triggers/Condition.h"
#include "ui/ToggleMessages.h"

#include <algorithm>
#include <list>

namespace triggers {
namespace {

// A trigger with its conditions as they stand. It is kept after it has ended, because that happens in the
// middle of its own firing.
struct ConditionValidator {
    engine::Ref<VOTrigger> Trigger;
    std::list<Condition> Conditions;
    std::vector<engine::Subscription> Tokens;
    bool IsActive = true;
    bool IsFiring = false;

    bool AllFulfilled() const { return std::ranges::all_of(Conditions, &Condition::Fulfilled); }

    // It may end while one of its conditions registers.
    void Register()
    {
        for (Condition& condition : Conditions) {
            if (IsActive)
                condition.Register();
        }
    }

    void End()
    {
        IsActive = false;
        for (Condition& condition : Conditions)
            condition.DeRegister();
    }
};

class TriggerManager final : public ITriggerManager, public core::InitializableService {
public:
    TriggerManager(core::Service<core::IMessageBus> bus, core::Service<net::IChanges> changes)
        : _bus(bus)
        , _changes(changes)
    {
    }

    int PriorityNum() const override { return 5; }

    std::vector<engine::Ref<VOTrigger>> ActiveTriggers() const override
    {
        std::vector<engine::Ref<VOTrigger>> active;
        for (const ConditionValidator& validator : _validators) {
            if (validator.IsActive)
                active.push_back(validator.Trigger);
        }
        return active;
    }

    engine::Ref<VOTrigger> GetTriggerById(const core::MongoId& id) const override
    {
        return core::FindById(ActiveTriggers(), id);
    }

    void RemoveTrigger(const VOTrigger& trigger) override
    {
        _changes->Make(RemoveTriggerCommand{trigger.Id});
    }
    const std::vector<engine::Ref<VOTrigger>>& SessionTriggers() const override { return _sessionTriggers; }

private:
    void InitializeSelf() override
    {
        On<TriggerRemovedMessage>([this](auto& message) { Drop(message.TriggerId); });
        On<TriggerExecutedMessage>([this](auto& message) {
            if (!message.Trigger->Repeating)
                _sessionTriggers.push_back(message.Trigger);
        });
        On<ActionExecutedMessage>([this](auto& message) { Show(message.Action); });

        _validators.clear();
        for (const engine::Ref<VOTrigger>& trigger : _changes->Club().Templates->Triggers) {
            if (trigger && IsWaiting(_changes->Club(), trigger->Id))
                Add(trigger);
        }
        for (ConditionValidator& validator : _validators)
            validator.Register();
        IsInitializedSelf = true;
    }

    void DeInitializeSelf() override
    {
        for (ConditionValidator& validator : _validators)
            validator.End();
    }

    void Add(const engine::Ref<VOTrigger>& trigger)
    {
        ConditionValidator& validator = _validators.emplace_back();
        validator.Trigger = trigger;
        for (const engine::Ref<VOCondition>& condition : trigger->Conditions) {
            if (!condition)
                continue;
            validator.Tokens.push_back(validator.Conditions.emplace_back(condition).OnFullfilled.Subscribe(
                [this, &validator] { TriggerFulfilled(validator); }));
        }
    }

    void Drop(const core::MongoId& id)
    {
        for (ConditionValidator& validator : _validators) {
            if (validator.Trigger->Id == id)
                validator.End();
        }
    }

    // A repeating trigger whose conditions hold on fires again only after one of them has been unmet.
    void TriggerFulfilled(ConditionValidator& validator)
    {
        // The record is asked too, because another condition may not have heard of the same change yet.
        if (validator.IsFiring || !validator.AllFulfilled() || !MayFire(_changes->Club(), *validator.Trigger))
            return;
        validator.IsFiring = true;
        using enum net::IChanges::Send;
        const auto when = FinishesTutorial(*validator.Trigger) ? Now : WithTheOthers;
        using enum net::IChanges::Kind;
        const auto kind = OnlyShows(*validator.Trigger) ? Hint : Change;
        engine::Guard(
            [&] { _changes->Make(SetTriggerExecutedCommand{validator.Trigger->Id}, when, {}, {}, kind); });
        validator.Register();
        validator.IsFiring = false;
    }

    // Such a trigger is sent at once, so that a kill does not bring the lesson back.
    static bool FinishesTutorial(const VOTrigger& trigger)
    {
        return std::ranges::any_of(trigger.Actions, [](auto& action) {
            return static_cast<bool>(engine::RefCast<SetTutorialFinishedAction>(action));
        });
    }

    static bool OnlyShows(const VOTrigger& trigger)
    {
        return std::ranges::all_of(trigger.Actions,
            [](auto& action) { return static_cast<bool>(engine::RefCast<ShownAction>(action)); });
    }

    // Tells the screens of an action that concerns them.
    void Show(const VOAction& action)
    {
        if (dynamic_cast<const ShowMenuButtonsAction*>(&action))
            _bus->Publish(ui::ToggleMenuButtonsMessage{&action, true});
        else if (dynamic_cast<const HideContextMenuAction*>(&action))
            _bus->Publish(park_view::HideContextMenuMessage{&action});
        else if (const auto dialogue = dynamic_cast<const PlayDialogueAction*>(&action))
            _starter->StartCoroutine(PlayDialogue(dialogue->DialogueId, dialogue->DelaySeconds));
        else if (const auto cutscene = dynamic_cast<const StartCutsceneAction*>(&action))
            _bus->Publish(guidance::StartCutsceneMessage{{&action, cutscene->CutsceneName,
                glm::vec3(cutscene->CellX, cutscene->CellZ, -cutscene->CellY)}});
        else if (const auto tip = dynamic_cast<const ShowTipAction*>(&action))
            _bus->Publish(guidance::ShowTipMessage{&action, tip->TipId});
        else if (const auto hand = dynamic_cast<const ToggleTutorialHandAction*>(&action))
            _bus->Publish(guidance::ShowTutorialMenuHandMessage{&action, hand->HandId, hand->Activate});
        else if (dynamic_cast<const SetTutorialFinishedAction*>(&action))
            _bus->Publish(app::TutorialFinishedMessage{&action});
    }

    // Without a delay it asks at once, which keeps its place among the popups.
    engine::Routine PlayDialogue(std::string id, float delay)
    {
        if (delay > 0)
            co_await engine::Seconds(delay);
        _dialogues->StartDialogue(id);
    }

    core::Service<core::IMessageBus> _bus;
    core::Service<net::IChanges> _changes;
    core::EnsuredService<core::ICoroutineStarter> _starter;
    core::EnsuredService<guidance::IDialogueManager> _dialogues;
    std::list<ConditionValidator> _validators; // in the order of the templates
    std::vector<engine::Ref<VOTrigger>> _sessionTriggers;
};

}

std::unique_ptr<ITriggerManager> MakeTriggerManager(
    core::Service<core::IMessageBus> bus, core::Service<net::IChanges> changes)
{
    return std::make_unique<TriggerManager>(bus, changes);
}

}
