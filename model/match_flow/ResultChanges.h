#pragma once

#include "model/Club.h"
#include "model/economy/BalanceRules.h"
#include "model/match_flow/VOGameReward.h"
#include "model/triggers/VOAction.h"

#include <vector>

// A match that counts leaves a result with the club, and collecting that result pays for the match.
namespace match_flow {

struct GameRewardsGrantedMessage : core::MessageBase {
    engine::Ref<VOGameReward> Reward;
    triggers::Actions GrantedRewards;
};

// Returns the club's rating and record in matches of a template; before the first one, those of a newcomer.
VOElo RatingOf(const model::Club& club, const core::MongoId& gameTemplate);

// Returns the experience that a result gives one of its footballers, with the trainer's bonus.
int PlayerXpOf(const model::Club& club, const VOGameReward& result, const core::MongoId& player);

// Returns whether a match can have given these footballers this experience.
bool IsPossibleXp(
    const model::Templates& templates, const XpList& xp, const std::vector<core::MongoId>& lineup);

// Adds a result to those of the club. Of a hundred, the oldest that was collected gives way to it.
void KeepResult(model::Club& club, const engine::Ref<VOGameReward>& result);

// Reports a match against the computer. The server did not see it: it refuses what cannot have happened and
// believes the rest. A second report of the same match does nothing.
struct CreateOfflineGameResultCommand {
    core::MongoId GameTemplateId;
    GameResult Outcome;
    bool IsHomeTeam = false;
    std::vector<core::MongoId> PlayerIds;
    int OpponentGoals = 0;

    VOGameReward Result() const;
    void Apply(model::Club& club);
    void TakeBack(model::Club& club) const; // Undoes it in the game when the server has refused it.
    static const engine::Table kTable;
};

// The base of the two changes that collect a result. They cost the stake of the match, compute everything
// from the result, and throw when it is missing or collected.
struct GrantGameRewardsRequest : economy::Paid {
    core::MongoId ResultId;
    triggers::ActionParams ActionParams;

    static const engine::Table kTable;
};

// For a quick match; every so many wins bring a further reward.
struct GrantMatchRewardsRequest : GrantGameRewardsRequest {
    economy::Price Price(const model::Club& club) const;
    void Apply(model::Club& club);
    static const engine::Table kTable;
};

// For a league match, whose points go into the run.
struct GrantLeagueRewardsRequest : GrantGameRewardsRequest {
    economy::Price Price(const model::Club& club) const;
    void Apply(model::Club& club);
    static const engine::Table kTable;
};

}
