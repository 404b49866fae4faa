#include "match_flow/MatchManager.h"

#include "match_flow/search/MatchSearch.h"

namespace match_flow {
namespace {

class MatchManager final : public IMatchManager {
public:
    MatchManager(core::Service<IGameManager> games, core::Service<IMatchSearch> search)
        : _games(games)
        , _search(search)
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
        _search->SearchMatch(gameTemplate);
    }

private:
    core::Service<IGameManager> _games;
    core::Service<IMatchSearch> _search;
};

}

std::unique_ptr<IMatchManager> MakeMatchManager(
    core::Service<IGameManager> games, core::Service<IMatchSearch> search)
{
    return std::make_unique<MatchManager>(games, search);
}

}
