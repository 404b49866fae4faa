#include "devtools/pages/RunningGame.h"
#include "devtools/view/ListDebugModes.h"
#include "engine/base/Json.h"
#include "model/park/VOParkObject.h"
#include "park/entities/FactoryManager.h"

namespace devtools {
namespace {

using Factory = core::Service<park::IZeGameEntityFactory>;

std::string ClassNameOf(const Factory& factory)
{
    const park::IZeGameEntityFactory& object = *factory;
    const std::string name = engine::TypeName(typeid(object));
    return name.substr(name.rfind(':') + 1);
}

// Shows the templates of one factory of the grounds at a time.
class TemplateDebugMode final : public AbstractListableDebugMode<Factory> {
public:
    TemplateDebugMode()
        : AbstractListableDebugMode(
            "Templates", "Allows you to see the current templates for VOParkObjects", 104)
    {
    }

private:
    void UpdateList() override
    {
        _myList = _manager.Ensured() ? _manager->Factories() : std::vector<Factory>();
        AbstractListableDebugMode::UpdateList();
    }

    bool Filter(const Factory& factory) const override
    {
        return ClassNameOf(factory).find(_filter) != std::string::npos;
    }

    std::string GetSelectedName() const override { return _selected ? ClassNameOf(*_selected) : "---"; }

    void DrawSelected() override
    {
        if (!RunningClub())
            return overlay::Label("The templates have not come yet.");
        for (const engine::Ref<park::VOParkObjectTemplate>& kind : (*_selected)->GetTemplates())
            overlay::Label(engine::ToJson(kind));
    }

    core::EnsuredService<park::IFactoryManager> _manager;
};

const RegisteredPage<TemplateDebugMode> kPage(PagePlace::Templates);

}
}
