#include "model/Change.h"

#include "model/tasks/TaskRules.h"

#include <map>

namespace model {
namespace {

std::map<std::string, Repeat>& All()
{
    static std::map<std::string, Repeat> all;
    return all;
}

}

void Conclude(Club& club) { tasks::MarkFinishableTasks(club); }

void AddChange(const char* name, Repeat repeat)
{
    if (!All().emplace(name, repeat).second)
        throw engine::Error(std::string("two changes are called ") + name);
}

void KeepOnlyDraws(Club& club, const std::function<void(Club&)>& apply)
{
    Club discarded = club;
    discarded.User = engine::DeepClone(club.User);
    apply(discarded);
    club.User->RandomSeed = discarded.User->RandomSeed;
}

Repeat FindChange(const std::string& name)
{
    const auto found = All().find(name);
    return found == All().end() ? nullptr : found->second;
}

}
