#pragma once

#include "model/club/VOPlayer.h"
#include "model/match_flow/VOGameTemplate.h"
#include "model/triggers/VOCondition.h"

#include <string>

// The conditions on the club's matches, level, footballers, league and friends.
namespace triggers {

struct AllMatchesPlayedCondition : VOCondition {
    int CalcProgress(const model::Club& club) const override;
    static const engine::Table kTable;
};

struct MatchesWonCondition : VOCondition {
    int CalcProgress(const model::Club& club) const override;
    static const engine::Table kTable;
};

struct MatchesPlayedCondition : VOCondition {
    std::string MatchTemplateId;

    int CalcProgress(const model::Club& club) const override;
    static const engine::Table kTable;
};

struct MatchesWonPerTemplateCondition : VOCondition {
    std::string MatchTemplateId;

    int CalcProgress(const model::Club& club) const override;
    static const engine::Table kTable;
};

struct MatchesInCategoryPlayedCondition : VOCondition {
    match_flow::GameType MatchType{};

    int CalcProgress(const model::Club& club) const override;
    static const engine::Table kTable;
};

struct MatchesInCategoryWonCondition : VOCondition {
    match_flow::GameType MatchType{};

    int CalcProgress(const model::Club& club) const override;
    static const engine::Table kTable;
};

// Its target is the club's level.
struct LevelReachedCondition : VOCondition {
    int CalcProgress(const model::Club& club) const override;
    static const engine::Table kTable;
};

// It is fulfilled whenever the club reaches one of a row of levels.
struct RepeatingLevelReachedCondition : VOCondition {
    int StartLevel = 0;
    int RepeatSteps = 0; // With 0, only the start level counts.
    int MaxLevel = 0; // Below 1 there is no limit.

    Source ProgressSource() const override { return Source::Events; }
    int CalcProgress(const model::Club& club) const override;
    bool MayBeFulfilled(const model::Club& club) const override;
    bool IsPassed(int oldLevel, int newLevel) const; // Returns whether one of them lies on this way up.
    static const engine::Table kTable;
};

struct LevelPercentReachedCondition : VOCondition {
    int Level = 0;
    int Percent = 0; // of the way to the next level

    int CalcProgress(const model::Club& club) const override;
    static const engine::Table kTable;
};

// Its target is the level that some footballer must have.
struct PlayerOnLevelCondition : VOCondition {
    int CalcProgress(const model::Club& club) const override;
    static const engine::Table kTable;
};

struct PlayerWithRarityOnLevelCondition : VOCondition {
    club::PlayerQuality Quality{};

    int CalcProgress(const model::Club& club) const override;
    static const engine::Table kTable;
};

struct PlayerInTeamStaminaDepletedCondition : VOCondition {
    int CalcProgress(const model::Club& club) const override;
    static const engine::Table kTable;
};

// Its count is 1000 minus the league's number, so it grows by one with each promotion.
struct LeaguePromotionCondition : VOCondition {
    int CalcProgress(const model::Club& club) const override;
    static const engine::Table kTable;
};

struct UserInLeagueCondition : VOCondition {
    int LeagueToReach = 0;

    int CalcProgress(const model::Club& club) const override;
    static const engine::Table kTable;
};

// The record does not know the friends, so the game counts these two from its list of them.
struct FriendsInListCondition : VOCondition {
    Source ProgressSource() const override { return Source::Events; }
    int CalcProgress(const model::Club& club) const override;
    static const engine::Table kTable;
};

struct FriendsInvitedCondition : VOCondition {
    Source ProgressSource() const override { return Source::Events; }
    int CalcProgress(const model::Club& club) const override;
    static const engine::Table kTable;
};

}
