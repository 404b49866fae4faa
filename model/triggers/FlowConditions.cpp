#include "model/triggers/FlowConditions.h"

#include "engine/base/Table.h"
#include "model/Club.h"
#include "model/triggers/TriggerRules.h"

#include <algorithm>

namespace triggers {

const engine::Table CountedCondition::kTable =
    engine::Describe<CountedCondition, VOCondition>("CountedCondition");

const engine::Table WindowOpenedCondition::kTable = engine::Describe<WindowOpenedCondition, CountedCondition>(
    "WindowOpenedCondition", {{"window_type", &WindowOpenedCondition::WindowType}});

const engine::Table WindowClosedCondition::kTable = engine::Describe<WindowClosedCondition, CountedCondition>(
    "WindowClosedCondition", {{"window_type", &WindowClosedCondition::WindowType}});

const engine::Table PopupClosedCondition::kTable = engine::Describe<PopupClosedCondition, CountedCondition>(
    "PopupClosedCondition", {{"popup_type", &PopupClosedCondition::PopupType}});

const engine::Table NotPlacableReasonShownCondition::kTable =
    engine::Describe<NotPlacableReasonShownCondition, CountedCondition>(
        "NotPlacableReasonShownCondition", {{"reason", &NotPlacableReasonShownCondition::Reason}});

const engine::Table GameStartCompletedCondition::kTable =
    engine::Describe<GameStartCompletedCondition, CountedCondition>("GameStartCompletedCondition");

const engine::Table ProbabilityCondition::kTable = engine::Describe<ProbabilityCondition, CountedCondition>(
    "ProbabilityCondition", {{"probability", &ProbabilityCondition::Probability}});

const engine::Table EndedCondition::kTable = engine::Describe<EndedCondition, VOCondition>("EndedCondition");

const engine::Table DialogueFinishedCondition::kTable =
    engine::Describe<DialogueFinishedCondition, EndedCondition>(
        "DialogueFinishedCondition", {{"dialogue_id", &DialogueFinishedCondition::DialogueId}});

int DialogueFinishedCondition::CalcProgress(const model::Club& club) const
{
    return std::ranges::count(club.User->FinishedDialogues, DialogueId) > 0;
}

const engine::Table CutsceneFinishedCondition::kTable =
    engine::Describe<CutsceneFinishedCondition, EndedCondition>(
        "CutsceneFinishedCondition", {{"cutscene_id", &CutsceneFinishedCondition::CutsceneId}});

int CutsceneFinishedCondition::CalcProgress(const model::Club& club) const
{
    return std::ranges::count(club.User->FinishedCutscenes, CutsceneId) > 0;
}

const engine::Table TriggerExecutedCondition::kTable =
    engine::Describe<TriggerExecutedCondition, VOCondition>(
        "TriggerExecutedCondition", {{"trigger_id", &TriggerExecutedCondition::TriggerId}});

int TriggerExecutedCondition::CalcProgress(const model::Club& club) const
{
    return !IsWaiting(club, core::MongoId(TriggerId));
}

bool TriggerExecutedCondition::MayBeFulfilled(const model::Club& club) const
{
    const engine::Ref<VOTrigger> trigger = FindTrigger(club, core::MongoId(TriggerId));
    return NotCondition || CalcProgress(club) > 0 || trigger->Repeating;
}

const engine::Table AnyDialogueFinishedCondition::kTable =
    engine::Describe<AnyDialogueFinishedCondition, CountedCondition>(
        "AnyDialogueFinishedCondition", {{"dialogue_ids", &AnyDialogueFinishedCondition::DialogueIds}});

const engine::Table NotInDialogueCondition::kTable =
    engine::Describe<NotInDialogueCondition, VOCondition>("NotInDialogueCondition");

}
