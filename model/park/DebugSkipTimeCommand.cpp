#include "model/park/DebugSkipTimeCommand.h"

#include "model/Change.h"

namespace park {

const engine::Table DebugSkipTimeCommand::kTable = model::DescribeChange<DebugSkipTimeCommand>(
    "debugSkipTime", {{"time_to_skip", &DebugSkipTimeCommand::TimeToSkip}});

}
