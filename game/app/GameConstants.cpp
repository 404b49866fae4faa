#include "app/GameConstants.h"

#include "core/InitializableService.h"
#include "net/TemplateRequest.h"

#include <map>

namespace app {
namespace {

using Constants = std::map<std::string, float, std::less<>>;

class GameConstants final : public core::IGameConstants,
                            public core::InitializableService,
                            public net::ITemplateRequester {
public:
    float GetNumber(std::string_view name) const override
    {
        const auto found = _constants.find(name);
        if (found == _constants.end())
            throw engine::Error("Game Constant '" + std::string(name) + "' not found");
        return found->second;
    }

    std::unique_ptr<net::ITemplateRequest> GetRequest() override
    {
        return std::make_unique<net::TemplateRequest<std::map<std::string, float>>>(
            [this](const std::map<std::string, float>& constants, net::LoadedFrom) {
                _constants = Constants(constants.begin(), constants.end());
            },
            "util", "getGameConstantsTable");
    }

private:
    void InitializeSelf() override { IsInitializedSelf = true; }
    void DeInitializeSelf() override { _constants.clear(); }

    Constants _constants;
};

}

std::unique_ptr<core::IGameConstants> MakeGameConstants() { return std::make_unique<GameConstants>(); }

}
