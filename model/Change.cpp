#include "model/Change.h"

#include <map>

namespace model {
namespace {

std::map<std::string, Repeat>& All()
{
    static std::map<std::string, Repeat> all;
    return all;
}

}

void AddChange(const char* name, Repeat repeat)
{
    if (!All().emplace(name, repeat).second)
        throw engine::Error(std::string("two changes are called ") + name);
}

Repeat FindChange(const std::string& name)
{
    const auto found = All().find(name);
    return found == All().end() ? nullptr : found->second;
}

}
