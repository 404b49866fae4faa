#include "model/feedback/Entry.h"

#include "engine/base/Table.h"

namespace feedback {

const engine::Table Entry::kTable = engine::Describe<Entry>("Entry",
    {
        {"time", &Entry::Time},
        {"type", &Entry::Type},
        {"data", &Entry::JsonData},
    });

}
