#include "tasks/TaskManager.h"

#include "app/account/UserMessages.h"
#include "app/settings/SettingsManager.h"
#include "core/EnumConverter.h"
#include "core/InitializableService.h"
#include "core/Localization.h"
#include "core/ParkMessage.h"
#include "core/Updater.h"
#include "economy/PaymentManager.h"
#include "engine/base/Log.h"
#include "engine/base/Settings.h"
#include "engine/base/Text.h"
#include "feedback/diary/Systemlog.h"
#include "feedback/popups/PopupMessages.h"
#include "feedback/sound/Sounds.h"
#include "guidance/dialogues/DialogueManager.h"
#include "guidance/dialogues/DialogueMessages.h"
#include "model/tasks/TaskChanges.h"
#include "model/triggers/FlowActions.h"
#include "model/triggers/TaskActions.h"
#include "model/triggers/UnlockRules.h"
#include "net/ClubChangedMessage.h"
#include "park/ParkSimulator.h"
#include "tasks/TaskReminders.h"
#include "tasks/popups/TaskPopups.h"
#include "triggers/ConditionDisplay.h"
#include "ui/Navigator.h"
#include "ui/text/FadingText.h"

#include <algorithm>
#include <map>

namespace tasks {
namespace {

using core::Loca;
namespace Sounds = feedback::Sounds;

constexpr int64_t kDay = 24 * 60 * 60; // seconds
constexpr float kExpiryCheckSeconds = 1;
constexpr float kProgressShownSeconds = 1.5f, kProgressFadeSeconds = 0.5f;

bool IsStoredAsFollowed(const core::MongoId& id)
{
    const std::string stored = "," + engine::Settings::Stored().GetText(SETTINGS_FOLLOWED_TASKS) + ",";
    return stored.find("," + id.Value() + ",") != std::string::npos;
}

// A status that names no state is logged, and read as Active.
TaskEntryData GetEntryData(const feedback::Entry& entry)
{
    const engine::JsonDocument document(entry.JsonData.Text);
    const engine::JsonValue data = document.Root();
    return {data["id"].AsText(), core::EnumConverter<TaskState>::Convert(data["status"].AsText()),
        data["template_id"].AsText()};
}

std::string GetEntryDataMessage(const model::Club& club, const feedback::Entry& entry)
{
    const TaskEntryData data = GetEntryData(entry);
    const core::MongoId& id = data.TemplateId ? data.TemplateId : data.Id;
    const std::string prefix = core::FindById(club.Templates->Tasks->Templates, id) ? "task_" : "daily_task_";
    return Loca::Get("log_task_" + engine::ToLower(engine::NameOf(data.State)),
        {{"task", Loca::Get(prefix + id.Value() + "_name")}});
}

class TaskManager final : public ITaskManager, public core::InitializableService, public core::IUpdatable {
public:
    TaskManager(core::Service<core::IMessageBus> bus, core::Service<net::IChanges> changes,
        core::Service<economy::IPaymentManager> payments, core::Service<park::ParkSimulator> simulator,
        core::Service<feedback::ISystemlog> systemlog, core::Service<guidance::IDialogueManager> dialogues,
        core::Service<app::IPushNotificationsManager> pushNotifications)
        : _bus(bus)
        , _changes(changes)
        , _payments(payments)
        , _simulator(simulator)
        , _dialogues(dialogues)
        , _reminders(pushNotifications)
    {
        systemlog->RegisterEntryDataProvider(TaskEntryData::kType,
            [changes](const feedback::Entry& entry) { return GetEntryDataMessage(changes->Club(), entry); });
    }

    using ITaskManager::GetTasks;
    const Tasks& GetTasks() const override { return _tasks; }

    TaskRef GetTask(const core::MongoId& id) const override
    {
        const auto found = std::ranges::find(_tasks, id, &Task::Id);
        return found == _tasks.end() ? nullptr : *found;
    }

    TaskRef GetTaskByTemplateId(const core::MongoId& templateId) const override
    {
        const engine::Ref<VOTask> record = FindTaskByTemplate(_changes->Club(), templateId);
        return record ? GetTask(record->Id) : nullptr;
    }

    const std::vector<engine::Ref<VOTaskTemplate>>& DailyTasks() const override
    {
        return _changes->Club().Templates->Tasks->Daily;
    }

    int TaskLimit() const override { return _changes->Club().User->TaskLimit; }

    void AcceptTask(const Task& task) override
    {
        _simulator->WhenAnswered([this, id = task.Id()] {
            const TaskRef offer = GetTask(id);
            if (offer && offer->Record().IsOffer() && HasFreeTaskSlot(_changes->Club()))
                _changes->Make(AcceptTaskCommand{id});
        });
    }

    void DeclineTask(const Task& task) override
    {
        const auto decline = [this, id = task.Id()] {
            const TaskRef listed = GetTask(id);
            if (!listed || listed->Record().State == TaskState::Redeemed)
                return;
            ToggleFollowTask(*listed, false);
            _changes->Make(DeclineTaskCommand{id});
        };
        if (task.Record().IsOffer())
            _simulator->WhenAnswered(decline);
        else
            decline();
    }

    void RedeemTask(const Task& task) override
    {
        if (const TaskRef listed = GetTask(task.Id()); listed && listed->MayFulfill())
            _changes->Make(RedeemTaskCommand{task.Id()});
    }

    void SetTaskRead(const Task& task) override
    {
        if (const TaskRef listed = GetTask(task.Id()); listed && !listed->Record().Read)
            _changes->Make(SetTaskReadCommand{task.Id()});
    }

    void ToggleFollowTask(const Task& task, bool follow) override
    {
        const TaskRef listed = GetTask(task.Id());
        if (!listed)
            return;
        listed->Follow = follow;
        std::string followed;
        for (const TaskRef& other : _tasks) {
            if (other->Follow && (other->Record().IsOffer() || other->Record().IsStarted()))
                followed += (followed.empty() ? "" : ",") + other->Id().Value();
        }
        engine::Settings::Stored().SetText(SETTINGS_FOLLOWED_TASKS, followed);
        _bus->Publish(TaskFollowingChangedMessage{{this, listed}});
    }

    void RerollTasks() override
    {
        const auto answered = [this](const economy::PaymentResponse& response) {
            _isRerolling = false;
            const bool isPaid = response.Result == economy::PaymentResultIdent::Success;
            _bus->Publish(
                TasksReceivedFromBackendMessage{this, TakeOffers(isPaid ? response.Whole.Text : "{}")});
        };
        if (_isRerolling
            || !_payments->ExecuteRequest(RerollTasksRequest(), net::IChanges::Send::Now, answered))
            return;
        _isRerolling = true;
        _simulator->ExpectAnswer();
    }

    bool IsRerolling() const override { return _isRerolling; }

    void CreateDailyTask(const core::MongoId& dailyTemplateId) override
    {
        _changes->Make(
            CreateDailyTaskCommand{dailyTemplateId}, net::IChanges::Send::Now,
            [this](auto& result) { TakeOffers(result.data.Text); },
            [this](auto& result) {
                net::LogRefusal(result);
                _simulator->NoteAnswer();
            });
        _simulator->ExpectAnswer();
    }

    std::vector<feedback::IPopupPreview> GetPreviews() override
    {
        std::vector<feedback::IPopupPreview> previews;
        for (const TaskRef& offer : GetTasks(TaskState::Active)) {
            previews.push_back({.Icon = offer->ProviderIcon("_small"),
                .Config = CreateAcceptTaskNotification(offer),
                .DeltaTime = offer->Record().ChallengeExpirationTime,
                .ShowEffect = true});
        }
        return previews;
    }

    void SetUpdater(core::Service<core::IUpdater> updater) override { updater->AddUpdatable(*this); }
    bool OnFixedUpdate(float) override { return true; }

    bool TimedUpdate(float dtime) override
    {
        if (_allInitialized && (_sinceExpiryCheck += dtime) >= kExpiryCheckSeconds) {
            _sinceExpiryCheck = 0;
            CheckTaskExpiration();
        }
        return true;
    }

private:
    // It listens before any screen does, so that the list is up to date when they hear the same message.
    void InitializeSelf() override
    {
        On<app::UserDataReceivedMessage>([this](auto&) {
            FollowRecord();
            Remind();
        });
        On<net::ClubChangedMessage>([this](auto&) { FollowRecord(); });
        On<core::ParkMessage>([this](auto&) { Activate(); });
        On<core::AllInitializedMessage>([this](auto&) { _allInitialized = true; });
        On<app::SettingsChangedMessage>([this](auto&) { Remind(); });
        On<triggers::UnlockedObjectMessage>([this](auto&) { Remind(); });
        On<park::ParkBackendSimulationMessage>([this](auto& message) {
            if (message.Simulation.DayChanged)
                Remind();
        });
        On<ui::WindowOpenedMessage>([this](auto& message) {
            if (message.WindowType == "MainWindow")
                OfferRewardsAgain();
        });
        ListenToChanges();
        IsInitializedSelf = true;
    }

    void ListenToChanges()
    {
        On<TaskCreatedMessage>([this](auto& message) { ResetTaskPushNotification(message.Task->Id); });
        On<TaskAcceptedMessage>([this](auto& message) {
            OnStateChanged(Sounds::TASK_ACCEPTED);
            if (const TaskRef task = GetTask(message.Task->Id))
                ToggleFollowTask(*task, true);
        });
        On<TaskDeclinedMessage>([this](auto&) { UpdateList(); });
        On<TaskRedeemedMessage>([this](auto&) { OnStateChanged(Sounds::TASK_REDEEMED); });
        On<TaskFailedMessage>([this](auto&) { OnStateChanged(Sounds::TASK_FAILED); });
        On<ChallengeExtendedMessage>([this](auto& message) { ResetTaskPushNotification(message.Task->Id); });
        On<TaskDialogueMessage>([this](auto& message) { PlayDialogue(message.DialogueId); });
        On<guidance::DialogueStoppedMessage>([this](auto&) {
            for (feedback::NotificationConfig& popup : std::exchange(_heldPopups, {}))
                ShowPopup(std::move(popup));
        });
        On<triggers::ActionExecutedMessage>([this](auto& message) {
            if (dynamic_cast<const triggers::ShowStartedTasksAction*>(&message.Action))
                _hasNewTasks = true;
        });
    }

    // The sponsors give no tasks before the office is open.
    void Remind()
    {
        _reminders.ScheduleExpiries(_tasks);
        if (triggers::IsFeatureUnlocked(_changes->Club(), triggers::UnlockableFeature::ManagementUI))
            _reminders.ScheduleNewDailyTasks();
    }

    void DeInitializeSelf() override
    {
        _activated = _allInitialized = false;
        for (const TaskRef& task : std::exchange(_tasks, {}))
            task->Deactivate();
        _hooks.clear();
    }

    void Activate()
    {
        if (std::exchange(_activated, true))
            return;
        UpdateList();
        _bus->Publish(TasksReceivedMessage{this});
        // The game may have ended while new tasks waited for the reward of one that was done before.
        if (std::ranges::any_of(GetTasks(TaskState::Started), [](const TaskRef& task) {
                return task->MayFulfill() && !task->Record().Read && !task->Record().IsGenerated();
            }))
            _hasNewTasks = true;
        FollowRecord();
    }

    // What old triggers start behind the loading screen makes no noise.
    void OnStateChanged(const char* sound)
    {
        UpdateList();
        if (_allInitialized)
            Sounds::PlaySound(sound);
    }

    void ResetTaskPushNotification(const core::MongoId& id)
    {
        UpdateList();
        if (const TaskRef task = GetTask(id))
            _reminders.ScheduleExpiry(*task);
    }

    void FollowRecord()
    {
        UpdateList();
        for (const TaskRef& task : _activated ? _tasks : Tasks())
            task->AnnounceIfFinishable();
        ShowNewTasks();
    }

    // What the club has done before is not new. It is paid first, and its reward may start the next step.
    void ShowNewTasks()
    {
        const Tasks started = GetTasks(TaskState::Started);
        if (!_hasNewTasks || std::ranges::any_of(started, &Task::MayFulfill))
            return;
        _hasNewTasks = false;
        if (std::ranges::any_of(started, [](const TaskRef& task) { return !task->Record().Read; }))
            ShowPopup(CreateStartedTasksNotification());
    }

    // Makes the list that of the record. A task of an earlier record is another task.
    void UpdateList()
    {
        const Tasks before = std::exchange(_tasks, {});
        for (const engine::Ref<VOTask>& record : _changes->Club().User->Tasks) {
            const auto known =
                std::ranges::find_if(before, [&](auto& task) { return &task->Record() == &*record; });
            _tasks.push_back(known == before.end() ? AddTask(record) : *known);
        }
        for (const TaskRef& task : before) {
            if (std::ranges::count(_tasks, task) == 0)
                RemoveTask(*task);
        }
        bool hasChanged = _tasks != before;
        for (const TaskRef& task : _tasks)
            hasChanged = (_activated && task->Activate()) || hasChanged;
        if (hasChanged)
            _bus->Publish(TasksChangedMessage{this});
    }

    TaskRef AddTask(const engine::Ref<VOTask>& record)
    {
        const TaskRef task = engine::MakeRef<Task>(record);
        task->Follow = IsStoredAsFollowed(task->Id());
        std::vector<engine::Subscription>& hooks = _hooks[task.Get()];
        hooks.push_back(task->OnProgressed.Subscribe(
            [this, task](auto& condition) { OnTaskProgressed(task, condition); }));
        hooks.push_back(task->OnConditionFulfilled.Subscribe([this, task](auto& condition) {
            _bus->Publish(TaskConditionFulfilledMessage{{this, task}, condition});
        }));
        hooks.push_back(task->OnFinishable.Subscribe([this, task] { OnTaskCompleted(task); }));
        return task;
    }

    void RemoveTask(Task& task)
    {
        task.Deactivate();
        _hooks.erase(&task);
        _reminders.CancelExpiry(task);
    }

    void OnTaskProgressed(const TaskRef& task, const Task::ConditionRef& condition)
    {
        _bus->Publish(TaskProgressChangedMessage{{this, task}, condition});
        if (condition->Progress() >= 1 && condition->Progress() < condition->Target()
            && !task->MayFulfill()) {
            _bus->Publish(
                ui::ShowFadingTextMessage{this, triggers::GetProgressText(*condition), kProgressShownSeconds,
                    kProgressFadeSeconds, ui::FadingTextSortLayer::Overlay, "TaskProgress"});
        }
    }

    void OnTaskCompleted(const TaskRef& task)
    {
        _bus->Publish(TaskFinishableMessage{{this, task}});
        _reminders.CancelExpiry(*task);
        if (const core::MongoId& dialogue = task->Record().RedeemInfo.DialogueId;
            !_dialogues->IsDialogueFinished(dialogue))
            PlayDialogue(dialogue);
        ShowPopup(CreateRedeemNotification(task));
    }

    // A popup that was closed by force has paid nothing. One that still waits is not queued twice.
    void OfferRewardsAgain()
    {
        for (const TaskRef& task : GetTasks(TaskState::Started)) {
            if (_activated && task->MayFulfill())
                ShowPopup(CreateRedeemNotification(task));
        }
    }

    void CheckTaskExpiration()
    {
        for (const TaskRef& task : GetTasks(TaskState::Started)) {
            if (!task->Record().HasExpired(_changes->Club().Now))
                continue;
            ShowPopup(CreateFailedNotification(task)); // before those that the failure may trigger
            _changes->Make(TaskFailedCommand{task->Id()});
        }
    }

    // Takes over an answer with new offers, and lets go on what has waited for it.
    TaskRecords TakeOffers(const std::string& answer)
    {
        RerollTasksResponse offers;
        engine::Guard([&] {
            offers = engine::FromJson<RerollTasksResponse>(answer);
            _changes->Adopt([&](model::Club& club) { AdoptOffers(club, offers); });
        });
        _simulator->NoteAnswer();
        return offers.Tasks;
    }

    void PlayDialogue(const core::MongoId& id)
    {
        if (id && _dialogues->GetDialogueById(id))
            _dialogues->StartDialogue(id);
    }

    // A dialogue that waits for the main window speaks of the tasks that its popups show, so it comes first.
    void ShowPopup(feedback::NotificationConfig config)
    {
        const std::optional<ui::Navigate>& window = _navigator->CurrentNavigate();
        const bool isAway = window && window->ScreenType != "MainWindow";
        if (!_heldPopups.empty() || (_dialogues->HasNext() && isAway))
            _heldPopups.push_back(std::move(config));
        else
            _bus->Publish(feedback::ShowPopupMessage(this, std::move(config)));
    }

    core::Service<core::IMessageBus> _bus;
    core::Service<net::IChanges> _changes;
    core::Service<economy::IPaymentManager> _payments;
    core::Service<park::ParkSimulator> _simulator;
    core::Service<guidance::IDialogueManager> _dialogues;
    core::EnsuredService<ui::INavigator> _navigator;
    TaskReminders _reminders;
    Tasks _tasks;
    std::vector<feedback::NotificationConfig> _heldPopups; // until a dialogue has ended
    std::map<const Task*, std::vector<engine::Subscription>> _hooks; // on the events of each listed task
    bool _activated = false; // The grounds have arrived, and from then on the tasks count.
    bool _allInitialized = false;
    bool _isRerolling = false;
    bool _hasNewTasks = false; // The player is still to be shown them.
    float _sinceExpiryCheck = 0; // seconds
};

}

Tasks ITaskManager::GetTasks(TaskState state) const
{
    Tasks tasks = GetTasks();
    std::erase_if(tasks, [state](const TaskRef& task) { return task->Record().State != state; });
    return tasks;
}

core::EpochTime NextDailyTasksTime()
{
    const int64_t ahead = core::Clocks::ClientServerTimeDiff.count() / 1000;
    return core::EpochTime(((core::EpochTime::NOW().ToLong() - ahead) / kDay + 1) * kDay + ahead);
}

std::unique_ptr<ITaskManager> MakeTaskManager(core::Service<core::IMessageBus> bus,
    core::Service<net::IChanges> changes, core::Service<economy::IPaymentManager> payments,
    core::Service<park::ParkSimulator> simulator, core::Service<feedback::ISystemlog> systemlog,
    core::Service<guidance::IDialogueManager> dialogues,
    core::Service<app::IPushNotificationsManager> pushNotifications)
{
    return std::make_unique<TaskManager>(
        bus, changes, payments, simulator, systemlog, dialogues, pushNotifications);
}

}
