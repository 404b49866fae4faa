#include "app/GameConstants.h"

#include "net/Changes.h"

namespace app {
namespace {

class GameConstants final : public core::IGameConstants {
public:
    float GetNumber(std::string_view name) const override
    {
        return _changes->Club().Templates->Constant(name);
    }

private:
    core::EnsuredService<net::IChanges> _changes;
};

}

std::unique_ptr<core::IGameConstants> MakeGameConstants() { return std::make_unique<GameConstants>(); }

}
