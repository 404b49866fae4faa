#pragma once

#include "core/Services.h"
#include "engine/scene/Object.h"

namespace start {

// Which services there are, and in which order they are built, started and given their time. `bootstrap`
// carries those that are components.
void ConfigureServiceLocator(core::ServiceManager& services, const engine::Object& bootstrap);
// Who reads which section of the resource manifests.
void RegisterManifestLoaders(core::ServiceManager& services);
}
