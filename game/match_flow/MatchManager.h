#pragma once

#include "match_flow/GameManager.h"
#include "model/match_flow/VOGameTemplate.h"

#include <memory>
#include <vector>

namespace match_flow {

class IMatchSearch;

// The quick matches, which are played for a stake.
class IMatchManager : public core::IService {
public:
    virtual std::vector<engine::Ref<VOMatchTemplate>> Templates() const = 0;
    // Opens the matchmaking window and looks for an opponent.
    virtual void SearchMatch(const engine::Ref<VOMatchTemplate>& gameTemplate) = 0;
};

std::unique_ptr<IMatchManager> MakeMatchManager(core::Service<IGameManager>, core::Service<IMatchSearch>);

}
