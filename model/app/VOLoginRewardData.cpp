#include "model/app/VOLoginRewardData.h"

#include "engine/base/Table.h"

namespace app {

const engine::Table VOLoginRewardData::kTable = engine::Describe<VOLoginRewardData>("VOLoginRewardData",
    {
        {"ids", &VOLoginRewardData::TemplateIds},
    });

}
