#pragma once

#include "app/Bootstrap.h"
#include "core/MessageBus.h"
#include "engine/scene/Prefab.h"
#include "support/Program.h"

#include <string>
#include <vector>

namespace test {

// The whole game from its start scene on.
class Game : public Program {
public:
    explicit Game(
        const app::Launch& launch, const engine::Prefab& scene = *engine::Prefab::Load("scenes/start"));
    ~Game();

    template <class T>
    core::Service<T> Get() const
    {
        return core::ServiceLocator::Instance()->GetService<T>();
    }

    bool IsReady = false; // all services are initialised
    std::vector<std::string> Popups; // what they say

private:
    std::vector<engine::Subscription> _tokens;
};

}
