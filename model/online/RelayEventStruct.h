#pragma once

#include "engine/base/Enum.h"
#include "engine/base/Values.h"
#include "model/core/MongoId.h"

#include <optional>
#include <string>

namespace online {

// The three from 150 on are no events: they are what a notice says. Only the relay sends a notice.
NAMED_ENUM(EventCode, GameStart = 1, GameEnd = 2, RematchWanted = 25, RematchAccepted = 26, Emote = 50,
    EventAck = 75, TurnStartNext = 100, TurnFinished = 101, TurnExecute = 102, GoalScored = 103,
    GameConceded = 104, GameCreationFinished = 150, GameRewardsAvailable = 151, GameVoid = 152, Notice = 251)

// One event of a match: as it waits to be sent, as it travels, and as the server keeps it.
struct RelayEventStruct {
    online::EventCode EventCode{};
    // The sender's running number, from 1 in each room. An acknowledgement names the event that it is for.
    int Id = 0;
    engine::JsonText Content; // nothing, a whole number or a text
    int SenderId = 0; // The relay fills in the sender's actor number; that of a notice is 0.
    core::MongoId UserId; // Only stored events name the sender's club.

    // Both return nothing when the content is of another type.
    std::optional<int> Number() const;
    std::optional<std::string> Text() const;

    static const engine::Table kTable;
};

// Returns the event whose text is "ResultCode='150'" or the like.
RelayEventStruct NoticeOf(EventCode result);

}
