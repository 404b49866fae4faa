/*
 * Holds the plain declarations for dialogues that belong to an entity: an interface with its
 * lists, and three messages that carry lines and templates. There is no logic here beyond the
 * default values.
 */
#pragma once

#include "core/MessageBus.h"
#include "model/guidance/VODialogueTemplate.h"

#include <string>
#include <vector>

namespace world {
class GameEntity;
}

// The words for an entity that offers dialogues of its own. No entity of the game does.
namespace guidance {

NAMED_ENUM(DialogueProviderType, Villager)

struct VODialogue {
    // Refers to a dialogue by its id, while the read mark is kept beside it and starts as unread.
    core::MongoId Id;
    bool Read = false;
};

class IDialogueProvider {
public:
    virtual ~IDialogueProvider() = default;

    virtual void DialogueStarted() = 0;
    virtual void DialogueEnded() = 0;
    virtual guidance::DialogueProviderType DialogueProviderType() const = 0;
    virtual core::MongoId DialogueProviderId() const = 0;
    virtual std::string DialogueProviderName() const = 0;

    // Nothing here ties an entry of one list to an entry of the other.
    std::vector<engine::Ref<VODialogueTemplate>> ActiveDialogueTemplates;
    std::vector<VODialogue> ActiveDialogues;
};

struct StartDialogueMessage : core::MessageBase {
    DialogueLine DialogueText;
    engine::Handle<world::GameEntity> Owner;
};

struct DialogueAddedMessage : core::MessageBase {
    engine::Ref<VODialogueTemplate> Dialogue;
    engine::Handle<IDialogueProvider> DialogueProvider;
};

struct RefreshDialogueOptionsMessage : core::MessageBase {
    std::vector<DialogueLine> DialogueTexts;
    engine::Handle<IDialogueProvider> DialogueProvider;
};

}
