#pragma once

#include "core/TotallyRandomNumbers.h"

#include <memory>

namespace app {

std::unique_ptr<core::TotallyRandomNumbers> MakeTotallyRandomNumbers();

}
