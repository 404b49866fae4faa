#include "model/park/VOEmployee.h"

#include "engine/base/Table.h"

namespace park {

const engine::Table VOEmployee::kTable = engine::Describe<VOEmployee>("VOEmployee",
    {
        {"_id", &VOEmployee::Id},
        {"template_id", &VOEmployee::TemplateId},
        {"expiration_time", &VOEmployee::ExpirationTime},
    });

}
