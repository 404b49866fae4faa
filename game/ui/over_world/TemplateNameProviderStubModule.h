#pragma once

#include "world/EntityModules.h"

#include <string>

namespace ui {

// For an entity that only stands in the interface: says of which template it is a picture.
class TemplateNameProviderStubModule final : public world::IGameEntityModule,
                                             public world::ITemplateNameProviderModule {
public:
    TemplateNameProviderStubModule(world::GameEntityType type, std::string templateIdentifier)
        : _type(type)
        , _templateIdentifier(std::move(templateIdentifier))
    {
    }

    std::string TemplateName() const override { return _templateIdentifier; }
    world::GameEntityType GameEntityType() const override { return _type; }

private:
    world::GameEntityType _type;
    std::string _templateIdentifier;
};

}
