#include "ui/ListProvider.h"

namespace ui {

const engine::Table ListConfig::kTable = engine::Describe<ListConfig, engine::Component>(
    "ListConfig", {{"Prefab", &ListConfig::Prefab}, {"LayoutGroup", &ListConfig::LayoutGroup}});

}
