#include "model/economy/DeveloperGrants.h"

#include "model/Change.h"

namespace economy {

template <>
const engine::Table GrantFreeDefaultCommand::kTable = model::DescribeChange<GrantFreeDefaultCommand>(
    "grantDefault", {{"amount", &GrantFreeDefaultCommand::Amount}});

template <>
const engine::Table GrantFreePremiumCommand::kTable = model::DescribeChange<GrantFreePremiumCommand>(
    "grantPremium", {{"amount", &GrantFreePremiumCommand::Amount}});

template <>
const engine::Table GrantFreeBoosterCommand::kTable = model::DescribeChange<GrantFreeBoosterCommand>(
    "grantBooster", {{"amount", &GrantFreeBoosterCommand::Amount}});

const engine::Table GrantFreeXpCommand::kTable =
    model::DescribeChange<GrantFreeXpCommand>("grantXp", {{"amount", &GrantFreeXpCommand::Amount}});

}
