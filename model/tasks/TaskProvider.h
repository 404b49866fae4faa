#pragma once

#include "engine/base/Enum.h"

namespace tasks {

// The sponsors who give tasks. The name of one in lower case is the stem of its statistic, texts and
// pictures.
NAMED_ENUM(TaskProvider, TopScorerShoes, TechlaCars, Nerdflix, ChampionsTv, TransylAir, Bananasonic, PayToWin,
    Tolvane, Brasko, SunnyVolt)

}
