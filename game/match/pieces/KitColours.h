#pragma once

#include "engine/base/Ref.h"

namespace club {
struct VOAvatar;
struct VOColour;
}

// The colours by which the footballers of a match are told apart at a glance.
namespace match {

// Returns whether two colours are hard to tell apart. An empty one is like no other.
bool ColoursLookAlike(const engine::Ref<club::VOColour>& a, const engine::Ref<club::VOColour>& b);

// Returns whether one side's shirt could be taken for the other's. A first colour must differ from both
// colours of the other shirt. A kit without a shirt is like no other.
bool ShirtsLookAlike(const club::VOAvatar& first, const club::VOAvatar& second);

// Returns the opponent's kit, in one other colour if it could be taken for the user's. Either may be empty.
engine::Ref<club::VOAvatar> ChangeKit(
    const engine::Ref<club::VOAvatar>& opponents, const engine::Ref<club::VOAvatar>& users);

// Returns a side's kit as its keeper wears it, with a plain shirt. That has the side's second colour if
// nobody else wears it, and otherwise one that neither side's field players have. Either kit may be empty.
engine::Ref<club::VOAvatar> KeeperKit(
    const engine::Ref<club::VOAvatar>& own, const engine::Ref<club::VOAvatar>& other);

}
