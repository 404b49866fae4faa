#include "model/triggers/VOAction.h"

#include "engine/base/Table.h"

namespace triggers {

const engine::Table VOAction::kTable = engine::Describe<VOAction>("VOAction");

}
