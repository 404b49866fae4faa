#pragma once

#include "engine/base/Ref.h"
#include "model/core/Message.h"
#include "model/core/MongoId.h"

// What changes tell about the squad and the club's look.
namespace club {

struct VOPlayer;

// The squad has changed, or something that its lists show about a footballer.
struct RefreshPlayersMessage : core::MessageBase { };

// A footballer has joined the squad.
struct PlayerAddedMessage : core::MessageBase {
    core::MongoId PlayerId;
};

struct PlayerSoldMessage : core::MessageBase {
    int Price; // of the default currency, which is in the balance already
};

// A footballer has gained experience. The level that it may give him is a change of its own.
struct PlayerXpGainedMessage : core::MessageBase {
    core::MongoId PlayerId;
};

struct PlayerLevelUpMessage : core::MessageBase {
    engine::Ref<VOPlayer> Player;
};

struct StaminaDecreasedMessage : core::MessageBase {
    core::MongoId PlayerId;
};

// A refill has left every footballer of the lineup fully rested.
struct TeamStaminaFullMessage : core::MessageBase { };

// The club has got a pattern, a pair of colours or a part of the emblem that it did not have.
struct LookUnlockedMessage : core::MessageBase {
    core::MongoId ProductId;
};

// The kit or the emblem is another one.
struct LookChangedMessage : core::MessageBase { };

}
