#include "model/net/TemplateSetName.h"

#include "engine/base/Table.h"

namespace net {

const engine::Table TemplateSetName::kTable = engine::Describe<TemplateSetName>("TemplateSetName",
    {
        {"service", &TemplateSetName::service},
        {"method", &TemplateSetName::method},
        {"LoadedFromCache", &TemplateSetName::LoadedFromCache},
    });

}
