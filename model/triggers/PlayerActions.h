#pragma once

#include "model/club/VOPlayer.h"
#include "model/triggers/VOAction.h"

#include <optional>

// The actions that change footballers.
namespace triggers {

// The base of the effects of consumables. They act on the footballer of the run, if he has their quality.
struct IPlayerEffectAction : VOAction {
    int Amount = 0;
    club::PlayerQuality PlayerQuality{};

    static const engine::Table kTable;
};

struct GrantPlayerXPAction : IPlayerEffectAction {
    void Execute(model::Club& club, ActionRun& run) const override;
    std::optional<Refusal> MayExecute(const model::Club& club, const club::VOPlayer& player) const override;
    static const engine::Table kTable;
};

struct GrantStatPointAction : IPlayerEffectAction {
    club::PlayerStat Stat{};

    void Execute(model::Club& club, ActionRun& run) const override;
    std::optional<Refusal> MayExecute(const model::Club& club, const club::VOPlayer& player) const override;
    static const engine::Table kTable;
};

// The amount counts matches.
struct IncreaseContractTimeAction : IPlayerEffectAction {
    void Execute(model::Club& club, ActionRun& run) const override;
    std::optional<Refusal> MayExecute(const model::Club& club, const club::VOPlayer& player) const override;
    static const engine::Table kTable;
};

struct RefillStaminaAction : IPlayerEffectAction {
    void Execute(model::Club& club, ActionRun& run) const override;
    std::optional<Refusal> MayExecute(const model::Club& club, const club::VOPlayer& player) const override;
    static const engine::Table kTable;
};

// Gives experience to one footballer of the line-up.
struct GrantRandomPlayerXpAction : VOAction {
    int Amount = 0;

    void Execute(model::Club& club, ActionRun& run) const override;
    static const engine::Table kTable;
};

struct RefillAllPlayerStaminaAction : VOAction {
    int Amount = 0;
    bool TeamPlayersOnly = false;

    void Execute(model::Club& club, ActionRun& run) const override;
    static const engine::Table kTable;
};

}
