#include "match_flow/MatchManager.h"

namespace match_flow {
namespace {

class MatchManager final : public IMatchManager {
public:
    explicit MatchManager(core::Service<IGameManager> games)
        : _games(games)
    {
    }

    std::vector<engine::Ref<VOMatchTemplate>> Templates() const override
    {
        std::vector<engine::Ref<VOMatchTemplate>> templates;
        for (const engine::Ref<VOGameTemplate>& game : _games->GameTemplates()) {
            if (const auto quick = engine::RefCast<VOMatchTemplate>(game))
                templates.push_back(quick);
        }
        return templates;
    }

    void SearchMatch(const engine::Ref<VOMatchTemplate>& gameTemplate) override
    {
        _games->ShowMatchMakingWindow(gameTemplate, Opposition::Online);
        _games->SearchMatch(gameTemplate, Opposition::Online);
    }

private:
    core::Service<IGameManager> _games;
};

}

std::unique_ptr<IMatchManager> MakeMatchManager(core::Service<IGameManager> games)
{
    return std::make_unique<MatchManager>(games);
}

}
