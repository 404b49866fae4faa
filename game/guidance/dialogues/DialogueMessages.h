#pragma once

#include "core/MessageBus.h"
#include "model/guidance/VODialogueTemplate.h"

namespace guidance {

class DialoguePlayer;

// Whoever wants to show the dialogue binds to the player now, before its first line.
struct DialoguePlayerStartedMessage : core::MessageBase {
    engine::Handle<DialoguePlayer> Player;
};

// A dialogue was heard to its last line, or skipped.
struct DialogueFinishedMessage : core::MessageBase {
    engine::Ref<VODialogueTemplate> Dialogue;
};

// A dialogue is over, however it has ended. It follows DialogueFinishedMessage.
struct DialogueStoppedMessage : core::MessageBase {
    engine::Ref<VODialogueTemplate> Dialogue;
};

}
