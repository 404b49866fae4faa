#include "ui/lists/ListProvider.h"

namespace ui {

std::vector<engine::Object*> ListConfig::Entries(bool (*isEntry)(const engine::Object&), ptrdiff_t least)
{
    std::vector<engine::Object*> entries;
    for (const auto& child : Parent().Children()) {
        if (child.get() != Prefab.Get() && !child->IsDestroyed() && isEntry(*child))
            entries.push_back(child.get());
    }
    while (std::ssize(entries) < least)
        entries.push_back(&engine::Instantiate(*Prefab, Parent(), engine::Start::Hidden));
    return entries;
}

const engine::Table ListConfig::kTable = engine::Describe<ListConfig, engine::Component>(
    "ListConfig", {{"Prefab", &ListConfig::Prefab}, {"LayoutGroup", &ListConfig::LayoutGroup}});

}
