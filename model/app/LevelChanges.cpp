#include "model/app/LevelChanges.h"

#include "model/Change.h"
#include "model/feedback/Entry.h"

#include <fmt/format.h>

#include <algorithm>

namespace app {

const engine::Table VOLevelTemplate::kTable = engine::Describe<VOLevelTemplate>("VOLevelTemplate",
    {
        {"_id", &VOLevelTemplate::Id},
        {"level", &VOLevelTemplate::Level},
        {"needed_xp", &VOLevelTemplate::NeededXp},
        {"actions", &VOLevelTemplate::Actions},
    });

engine::Ref<VOLevelTemplate> GetLevelTemplateByLevel(const model::Club& club, int level)
{
    for (const engine::Ref<VOLevelTemplate>& candidate : club.Templates->Levels) {
        if (candidate->Level == level)
            return candidate;
    }
    return {};
}

engine::Ref<VOLevelTemplate> GetLevelTemplateByXp(const model::Club& club, int64_t xp)
{
    engine::Ref<VOLevelTemplate> highest;
    for (const engine::Ref<VOLevelTemplate>& candidate : club.Templates->Levels) {
        if (candidate->NeededXp <= xp && (!highest || candidate->Level > highest->Level))
            highest = candidate;
    }
    return highest;
}

UserLevel LevelOf(const model::Club& club)
{
    UserLevel level{.Level = club.User->CurrentLevel, .Xp = club.User->CurrentXp};
    auto current = GetLevelTemplateByLevel(club, level.Level);
    if (!current)
        current = GetLevelTemplateByXp(club, level.Xp);
    if (current) {
        level.Level = current->Level;
        level.CurrentLevelXp = current->NeededXp;
    }
    const auto next = GetLevelTemplateByLevel(club, level.Level + 1);
    level.NextLevelXp = next ? next->NeededXp : level.CurrentLevelXp;
    level.MaxLevelReached = !next;
    return level;
}

bool IsLevelUpDue(const model::Club& club)
{
    const auto earned = GetLevelTemplateByXp(club, club.User->CurrentXp);
    return earned && earned->Level != club.User->CurrentLevel;
}

void GrantXp(model::Club& club, int amount)
{
    club.User->CurrentXp = std::max<int64_t>(0, club.User->CurrentXp + amount);
    club.Tell(XpChanged{&club, LevelOf(club)});
}

const engine::Table LevelUpCommand::kTable = model::DescribeChange<LevelUpCommand>("levelUp",
    {
        {"level", &LevelUpCommand::Level},
        {"client_xp", &LevelUpCommand::ClientXp},
        {"gift_selection_ids", &LevelUpCommand::GiftSelectionIds},
        {"action_params", &LevelUpCommand::ActionParams},
    });

void LevelUpCommand::Apply(model::Club& club)
{
    if (!IsLevelUpDue(club))
        return;
    const int old = LevelOf(club).Level;
    Level = GetLevelTemplateByXp(club, club.User->CurrentXp)->Level;
    ActionParams.resize(std::max(0, Level - old));
    for (int level = old + 1; level <= Level; ++level) {
        if (const auto reached = GetLevelTemplateByLevel(club, level))
            triggers::RunActions(club, reached->Actions, ActionParams[level - old - 1]);
        feedback::AddEntry(club, "level_up", fmt::format(R"({{"level":{}}})", level));
    }
    club.User->CurrentLevel = Level;
    ClientXp = club.User->CurrentXp;
    club.Tell(LevelUp{&club, LevelOf(club), old});
}

}
