#pragma once

#include "model/app/LevelChanges.h"
#include "model/economy/BalanceRules.h"

// Money and experience that nobody has earned. Game and server refuse them outside development runs.
namespace economy {

template <Currency kCurrency>
struct GrantFreeCommand {
    static constexpr bool kForDevelopers = true;
    int Amount = 0;

    void Apply(model::Club& club) { ChangeBalance(club, kCurrency, Amount); }
    static const engine::Table kTable;
};

using GrantFreeDefaultCommand = GrantFreeCommand<Currency::Default>;
using GrantFreePremiumCommand = GrantFreeCommand<Currency::Premium>;
using GrantFreeBoosterCommand = GrantFreeCommand<Currency::Booster_point>;

template <>
const engine::Table GrantFreeDefaultCommand::kTable;
template <>
const engine::Table GrantFreePremiumCommand::kTable;
template <>
const engine::Table GrantFreeBoosterCommand::kTable;

struct GrantFreeXpCommand {
    static constexpr bool kForDevelopers = true;
    int Amount = 0;

    void Apply(model::Club& club) { app::GrantXp(club, Amount); }
    static const engine::Table kTable;
};

}
