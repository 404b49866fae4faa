/*
 * Ties the registration of a speaker to the life of a module: the constructor registers it and
 * Dispose takes it out again. In between, the manager can find it by its name.
 */
#pragma once

#include "guidance/dialogues/DialogueManager.h"
#include "world/EntityModules.h"

namespace guidance {

// Makes an entity a speaker of dialogues, until it is disposed.
class DialogueSpeakerModule final : public world::IGameEntityModule, public IDialogueSpeaker {
public:
    DialogueSpeakerModule(
        const engine::Colour& colour, guidance::SpeakerName name, core::Service<IDialogueManager> manager)
        : _colour(colour)
        , _name(name)
        , _manager(manager)
    {
        // Stands in the body, when the name is already set.
        _manager->RegisterDialogueSpeaker(this);
    }

    engine::Colour SpeakerColor() const override { return _colour; }
    guidance::SpeakerName SpeakerName() const override { return _name; }
    void Dispose() override { _manager->DeregisterDialogueSpeaker(this); }

private:
    engine::Colour _colour;
    guidance::SpeakerName _name;
    core::Service<IDialogueManager> _manager;
};

}
