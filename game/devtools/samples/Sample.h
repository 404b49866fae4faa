#pragma once

#include "core/Services.h"
#include "engine/scene/Component.h"

#include <optional>

namespace devtools {

// Base of the components that show a piece of the interface without the game. It stands at the root of its
// scene and brings the few services that the interface needs, unless a game runs around it.
class Sample : public engine::Component {
public:
    static const engine::Table kTable;

private:
    void Created() final;

    std::optional<core::ServiceManager> _services;
};

}
