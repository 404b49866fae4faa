#include "model/guidance/VOTip.h"

#include "engine/base/Table.h"

namespace guidance {

const engine::Table VOTipStep::kTable =
    engine::Describe<VOTipStep>("VOTipStep", {{"step_id", &VOTipStep::StepId}, {"image", &VOTipStep::Image}});

const engine::Table VOTip::kTable = engine::Describe<VOTip>("VOTip",
    {
        {"_id", &VOTip::Id},
        {"steps", &VOTip::Steps},
        {"category", &VOTip::Category},
        {"type", &VOTip::Type},
    });

}
