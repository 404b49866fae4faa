#pragma once

#include "core/Config.h"
#include "core/Services.h"

namespace core {

// While it lasts, each service that the container builds is told what its roles call for: its configuration,
// its updater, its place among those to be initialised. Subscribe before anything is built.
[[nodiscard]] engine::Subscription ActivateRoles(ServiceManager& services, const IConfig& config);

}
