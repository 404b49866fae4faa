#pragma once

#include "model/tasks/VOTask.h"
#include "triggers/Condition.h"

#include <string>
#include <vector>

namespace tasks {

// One task of the record while the game runs, with conditions that follow the club. The task manager owns it
// while the record has it. A screen may keep it longer, and it then stays as it was last.
class Task {
public:
    using ConditionRef = engine::Ref<triggers::Condition>;

    explicit Task(engine::Ref<const VOTask> record);
    Task(const Task&) = delete;

    // These two are not raised for what a condition has counted before it was registered.
    engine::Event<const ConditionRef&> OnProgressed;
    engine::Event<const ConditionRef&> OnConditionFulfilled;
    engine::Event<> OnFinishable; // It is raised once.

    bool Follow = false; // The main window shows it. This device keeps that, not the record.

    const VOTask& Record() const { return *_record; }
    const core::MongoId& Id() const { return _record->Id; }
    const std::vector<ConditionRef>& Conditions() const { return _conditions; }
    ConditionRef FirstCondition() const; // It is empty for a task without any.
    engine::Ref<triggers::IVisualizableAction> FirstReward() const; // It is empty when none can be shown.
    bool MayFulfill() const { return _record->IsStarted() && _record->Finishable; }

    // Lets the conditions count while the record says that the task is started. Returns whether they have
    // begun or ceased to.
    bool Activate();
    void Deactivate();
    void AnnounceIfFinishable();

    // These are in the player's language.
    std::string Name() const { return Text("_name"); }
    std::string Description() const { return Text("_description"); }
    std::string RedeemText() const { return Text("_redeem_text"); }
    std::string ProviderName() const;
    // Returns the sponsor's picture with that ending, or his usual one when he has no such picture.
    std::string ProviderIcon(const std::string& ending = {}) const;

private:
    std::string Text(const char* ending) const;

    const engine::Ref<const VOTask> _record;
    std::vector<ConditionRef> _conditions;
    std::vector<engine::Subscription> _tokens;
    bool _isCounting = false, _isAnnounced = false;
};

using TaskRef = engine::Ref<Task>;
using Tasks = std::vector<TaskRef>;

}
