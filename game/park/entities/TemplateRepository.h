#pragma once

#include "model/core/MongoId.h"

#include <string>
#include <vector>

namespace park {

// The templates from which one factory makes its entities.
template <class T>
class TemplateRepository {
public:
    using List = std::vector<engine::Ref<T>>;

    const List& GetTemplates() const { return _templates; }

    // Both return an empty Ref when there is none. A template's id is the name of its type.
    engine::Ref<T> GetTemplate(const std::string& id) const { return core::FindById(_templates, id); }
    engine::Ref<T> GetTemplateByType(const std::string& objectType) const { return GetTemplate(objectType); }

    // Is ignored while it has templates.
    void SetTemplates(const List& newTemplates)
    {
        if (_templates.empty())
            _templates = newTemplates;
    }

    void ClearTemplates() { _templates.clear(); }

    // Makes the old list equal to the new one, but keeps the old objects for whoever holds them.
    static void UpdateOrExtendTemplates(List& oldTemplates, const List& newTemplates)
    {
        std::erase_if(oldTemplates, [&](const auto& old) { return !core::FindById(newTemplates, old->Id); });
        for (const engine::Ref<T>& fresh : newTemplates) {
            if (const engine::Ref<T> old = core::FindById(oldTemplates, fresh->Id))
                *old = *fresh;
            else
                oldTemplates.push_back(fresh);
        }
    }

private:
    List _templates;
};

}
