#include "model/guidance/GuidanceChanges.h"

#include "model/Change.h"

#include <algorithm>

namespace guidance {
namespace {

void AddOnce(std::vector<std::string>& ids, const std::string& id)
{
    if (std::ranges::count(ids, id) == 0)
        ids.push_back(id);
}

}

engine::Ref<VODialogueTemplate> FindDialogue(const model::Club& club, const core::MongoId& id)
{
    return club.Templates->Dialogues ? core::FindById(club.Templates->Dialogues->Dialogues, id) : nullptr;
}

engine::Ref<VOTip> FindTip(const model::Club& club, const core::MongoId& id)
{
    return core::FindById(club.Templates->Tips, id);
}

bool IsPlainName(std::string_view name)
{
    return !name.empty() && name.size() <= 64
        && name.find_first_not_of("abcdefghijklmnopqrstuvwxyz0123456789_") == name.npos;
}

const engine::Table DialogueFinishedCommand::kTable = model::DescribeChange<DialogueFinishedCommand>(
    "dialogueFinished", {{"dialogue_id", &DialogueFinishedCommand::DialogueId}});

void DialogueFinishedCommand::Apply(model::Club& club)
{
    if (!FindDialogue(club, DialogueId))
        throw engine::Error("there is no such dialogue");
    AddOnce(club.User->FinishedDialogues, DialogueId.Value());
}

const engine::Table CutsceneFinishedCommand::kTable = model::DescribeChange<CutsceneFinishedCommand>(
    "cutsceneFinished", {{"cutscene_id", &CutsceneFinishedCommand::CutsceneId}});

void CutsceneFinishedCommand::Apply(model::Club& club)
{
    std::vector<std::string>& seen = club.User->FinishedCutscenes;
    if (!IsPlainName(CutsceneId))
        throw engine::Error("no cutscene has such a name");
    if (seen.size() >= kMost && std::ranges::count(seen, CutsceneId) == 0)
        throw engine::Error("there are not so many cutscenes");
    AddOnce(seen, CutsceneId);
}

const engine::Table TipReadCommand::kTable =
    model::DescribeChange<TipReadCommand>("setTipRead", {{"id", &TipReadCommand::Id}});

void TipReadCommand::Apply(model::Club& club)
{
    if (!FindTip(club, Id))
        throw engine::Error("there is no such tip");
    AddOnce(club.User->KnownTips, Id.Value());
}

}
