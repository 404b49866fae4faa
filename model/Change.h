#pragma once

#include "engine/base/Json.h"
#include "engine/base/Table.h"
#include "model/Club.h"
#include "model/economy/BalanceRules.h"

#include <concepts>
#include <functional>
#include <string>

// A change of the club is a plain struct. Its fields are what the game tells the server, `Apply` does it:
//     struct SellPlayerCommand {
//         core::MongoId Id;
//
//         void Apply(model::Club& club);
//         static const engine::Table kTable;
//     };
// Its table is made by DescribeChange, which is all that the server needs to know it.
// `Apply` throws what is impossible before it has changed anything. It leaves the ids of new things in the
// fields, because the server must use the same ones. A change that grants what nobody earned says
// `static constexpr bool kForDevelopers = true;`.
namespace model {

// Notes in the record what follows from any change, without being a change itself: which tasks are
// finishable.
void Conclude(Club& club);

// Pays for a change that has a price, and applies it. Throws when the club cannot pay.
template <class C>
void Make(C& change, Club& club)
{
    if constexpr (requires { C::kForDevelopers; }) {
        if (!club.IsDevelopment)
            throw engine::Error("this change is for developers");
    }
    if constexpr (std::derived_from<C, economy::Paid>) {
        if (const economy::PaymentFailure failure = change.Check(club);
            failure != economy::PaymentFailure::None)
            throw engine::Error("this cannot be bought: " + engine::NameOf(failure));
        change.PricePayed = economy::Pay(club, change.Price(club));
    }
    change.Apply(club);
    Conclude(club);
}

// Repeats in the server's club what the game has done to its own. A change that cannot be paid leaves the
// club as it is, but its random numbers are drawn, because the game has drawn them.
using Repeat = economy::PaymentFailure (*)(const engine::JsonValue& entry, Club& club);
Repeat FindChange(const std::string& name); // null when no change has this name
void AddChange(const char* name, Repeat repeat);

// Applies a change to a copy of the club and keeps nothing but the state of the random numbers.
void KeepOnlyDraws(Club& club, const std::function<void(Club&)>& apply);

template <class C>
economy::PaymentFailure RepeatChange(const engine::JsonValue& entry, Club& club)
{
    C change;
    engine::ReadJson(entry, change);
    club.IsRepeating = true;
    if constexpr (std::derived_from<C, economy::Paid>) {
        // What is forbidden is not even tried: its amounts may be anything.
        if (const economy::PaymentFailure failure = change.Check(club);
            failure != economy::PaymentFailure::None)
            return failure;
        const economy::PaymentFailure failure = economy::CheckPrice(club, change.Price(club));
        if (failure != economy::PaymentFailure::None) {
            KeepOnlyDraws(club, [&](Club& copy) { change.Apply(copy); });
            return failure;
        }
    }
    Make(change, club);
    return economy::PaymentFailure::None;
}

template <class C, class... Bases>
engine::Table DescribeChange(const char* name, std::initializer_list<engine::FieldOf<C>> fields = {})
{
    AddChange(name, RepeatChange<C>);
    return engine::Describe<C, Bases...>(name, fields);
}

}
