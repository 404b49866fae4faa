#pragma once

#include "core/Flags.h"
#include "core/MessageBus.h"
#include "engine/base/Handle.h"
#include "engine/base/Ref.h"

namespace match_flow {
struct GameResult;
}

namespace match {

class BasePlayerDataProvider;
class Game;
struct GameTeam;

// How far a turn has come. The start of a turn leaves TurnActive alone set: the player may plan.
NAMED_FLAGS(TurnFlags, None = 0, TurnActive = 1, ActionsReceived = 2, Executing = 4, OwnTurnFinished = 8,
    OpponentTurnFinished = 16, SelfReadyForNextTurn = 32, OpponentReadyForNextTurn = 64, ExecutingGoal = 128,
    TurnEnded = 256, GoalScoredThisTurn = 512, ExecutingThrowIn = 1024, ThrowInThisTurn = 2048,
    ExecutingGoalkeeperSave = 4096)

struct GameStartingMessage : core::MessageBase { };

// One flag was set or cleared.
struct GameTurnFlagChangedMessage : core::MessageBase {
    engine::Handle<match::Game> Game;
    TurnFlags Flag;
};

// The player's planning begins or ends.
struct TurnStartedEndedMessage : core::MessageBase {
    bool Started;
    int TurnNumber;
};

// The goal that decides the match is told by GameEndedMessage alone.
struct GoalScoredMessage : core::MessageBase {
    engine::Ref<GameTeam> ScoringTeam;
};

// The pieces stay on the pitch until somebody calls the match's CleanUp.
struct GameEndedMessage : core::MessageBase {
    engine::Ref<match::Game> Game;
    engine::Ref<match_flow::GameResult> Result;
};

// Shows or hides the controls of the match screen.
struct ToggleGameUIMessage : core::MessageBase {
    bool Visible;
};

// Every footballer but one drops his selection.
struct DeselectPlayersMessage : core::MessageBase {
    engine::Handle<BasePlayerDataProvider> Exclude;
};

}
