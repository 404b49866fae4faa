#include "model/park/VOIncome.h"

#include "engine/base/Table.h"

namespace park {

const engine::Table VOIncome::kTable = engine::Describe<VOIncome>("VOIncome",
    {
        {"max_money", &VOIncome::MaxMoney},
        {"last_collected", &VOIncome::LastCollectedTimestamp},
        {"upgrade_stage", &VOIncome::CurrentUpgradeStage},
    });

}
