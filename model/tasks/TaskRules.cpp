#include "model/tasks/TaskRules.h"

#include "engine/base/Json.h"
#include "engine/base/Table.h"
#include "engine/base/Text.h"
#include "model/Club.h"
#include "model/feedback/Entry.h"

#include <algorithm>

namespace tasks {
namespace {

using triggers::VOCondition;

bool LacksStartCount(const VOCondition& condition)
{
    return condition.CalcStartCount && condition.StartCount == VOCondition::kNotTaken;
}

void WriteIntoDiary(model::Club& club, const VOTask& task)
{
    const core::MongoId& templateId = task.TaskTemplateId ? task.TaskTemplateId : task.DailyTaskTemplateId;
    feedback::AddEntry(
        club, TaskEntryData::kType, engine::ToJson(TaskEntryData{task.Id, task.State, templateId}));
}

}

const engine::Table NewOffers::kTable = engine::Describe<NewOffers>("NewOffers",
    {
        {"data", &NewOffers::Tasks},
        {"dropped", &NewOffers::Dropped},
        {"kept", &NewOffers::Kept},
    });

engine::Ref<VOTask> FindTask(const model::Club& club, const core::MongoId& id)
{
    return core::FindById(club.User->Tasks, id);
}

engine::Ref<VOTask> FindTaskByTemplate(const model::Club& club, const core::MongoId& templateId)
{
    for (const engine::Ref<VOTask>& task : club.User->Tasks) {
        if (templateId && task->TaskTemplateId == templateId)
            return task;
    }
    return {};
}

int CountStartedTasks(const model::Club& club)
{
    return static_cast<int>(std::ranges::count_if(club.User->Tasks, &VOTask::IsStarted));
}

bool HasFreeTaskSlot(const model::Club& club) { return CountStartedTasks(club) < club.User->TaskLimit; }

bool AllHold(const model::Club& club, const Conditions& conditions)
{
    return std::ranges::all_of(conditions, [&](const engine::Ref<VOCondition>& condition) {
        const int startCount = condition->CalcStartCount ? condition->StartCount : 0;
        return !LacksStartCount(*condition)
            && condition->IsFulfilledBy(condition->CalcProgress(club), startCount);
    });
}

engine::Ref<VOTask> MakeTask(const VOTaskTemplate& from, const core::EpochTime& now)
{
    const auto task = engine::MakeRef<VOTask>();
    task->Provider = from.Provider;
    task->TaskType = from.TaskType;
    task->AcceptInfo = engine::DeepClone(from.AcceptInfo);
    task->RedeemInfo = engine::DeepClone(from.RedeemInfo);
    task->Conditions = engine::DeepClone(from.Conditions);
    if (task->IsChallenge() && from.TimeSpanMinutes > 0)
        task->ChallengeExpirationTime = core::EpochTime(now.ToLong() + int64_t{60} * from.TimeSpanMinutes);
    return task;
}

engine::Ref<VOTask> AddNewTask(model::Club& club, const core::MongoId& templateId, const core::MongoId& id)
{
    const engine::Ref<VOTaskTemplate> from = core::FindById(club.Templates->Tasks->Templates, templateId);
    if (!from) {
        throw engine::ArgumentError("Could not create new task for template id '" + templateId.Value()
            + "': Could not find template");
    }
    const engine::Ref<VOTask> task = MakeTask(*from, club.Now);
    task->Id = club.NewId(id);
    task->TaskTemplateId = templateId;
    if (FindTask(club, task->Id))
        throw engine::Error("another task has this id");
    club.User->Tasks.push_back(task);
    WriteIntoDiary(club, *task);
    club.Tell(TaskCreatedMessage{{&club, task}});
    return task;
}

void StartTask(model::Club& club, const engine::Ref<VOTask>& task, triggers::ActionParams& params)
{
    triggers::RunActions(club, task->AcceptInfo.Actions, params);
    for (const engine::Ref<VOCondition>& condition : task->Conditions) {
        if (LacksStartCount(*condition))
            condition->StartCount = std::max(0, condition->CalcProgress(club));
    }
    task->State = TaskState::Started;
    WriteIntoDiary(club, *task);
    club.Tell(TaskAcceptedMessage{{&club, task}});
}

void EndTask(model::Club& club, const engine::Ref<VOTask>& task, TaskState state)
{
    task->State = state;
    if (state != TaskState::Redeemed || task->IsGenerated())
        std::erase(club.User->Tasks, task);
    WriteIntoDiary(club, *task);
}

void MarkFinishableTasks(model::Club& club)
{
    for (const engine::Ref<VOTask>& task : club.User->Tasks) {
        if (task->IsStarted() && !task->Finishable && !task->HasExpired(club.Now))
            task->Finishable = AllHold(club, task->Conditions);
    }
}

void AddOffers(model::Club& club, const TaskRecords& offers)
{
    TaskRecords& all = club.User->Tasks;
    const int limit = engine::ToInt32(club.Templates->Constant("max_active_tasks"));
    auto surplus = std::ranges::count_if(all, &VOTask::IsOffer) + std::ssize(offers) - limit;
    for (auto task = all.begin(); task != all.end() && surplus > 0;) {
        if ((*task)->IsOffer()) {
            task = all.erase(task);
            --surplus;
        } else {
            ++task;
        }
    }
    all.insert(all.end(), offers.begin(), offers.end());
}

NewOffers OffersSince(const model::Club& club, const TaskRecords& before)
{
    NewOffers offers;
    for (const engine::Ref<VOTask>& task : club.User->Tasks) {
        if (!core::FindById(before, task->Id))
            offers.Tasks.push_back(task);
    }
    if (offers.Tasks.empty())
        return offers;
    for (const engine::Ref<VOTask>& task : before)
        (FindTask(club, task->Id) ? offers.Kept : offers.Dropped).push_back(task->Id);
    return offers;
}

void AdoptOffers(model::Club& club, const NewOffers& offers)
{
    TaskRecords& all = club.User->Tasks;
    std::erase_if(all, [&](const auto& task) { return std::ranges::count(offers.Dropped, task->Id) > 0; });
    const auto firstNewer = std::ranges::find_if(
        all, [&](const auto& task) { return std::ranges::count(offers.Kept, task->Id) == 0; });
    all.insert(firstNewer, offers.Tasks.begin(), offers.Tasks.end());
}

}
