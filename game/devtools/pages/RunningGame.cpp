#include "devtools/pages/RunningGame.h"

#include "core/Initializer.h"
#include "match_flow/GameManager.h"
#include "net/Changes.h"

namespace devtools {

const model::Club* RunningClub()
{
    const core::EnsuredService<core::IInitializer> initializer;
    const core::EnsuredService<net::IChanges> changes;
    return initializer.Ensured() && initializer->AllInitialized() && changes.Ensured() ? &changes->Club()
                                                                                       : nullptr;
}

engine::Ref<match::Game> RunningMatch()
{
    const core::EnsuredService<match_flow::IGameManager> games;
    return games.Ensured() ? games->GetCurrentGame() : nullptr;
}

}
