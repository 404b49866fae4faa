#pragma once

#include "feedback/popups/NotificationData.h"
#include "guidance/dialogues/DialogueMessages.h"
#include "guidance/dialogues/DialogueSpeaker.h"

#include <memory>

namespace engine {
class Camera;
}
namespace net {
class IChanges;
}
namespace ui {
class IUIManager;
}
namespace world {
class IInputManager;
}

namespace guidance {

// Plays dialogues one after the other on the main window, each in its turn with popups and falling locks. A
// dialogue waits whenever a plain popup would, and while an input mode runs.
//     _dialogues->StartDialogue("dialogue_career_1");
class IDialogueManager : public core::IService {
public:
    // Returns an empty Ref for an unknown id.
    virtual engine::Ref<VODialogueTemplate> GetDialogueById(const core::MongoId& id) const = 0;
    // Asks for a turn. An unknown id is logged, starts nothing and returns false. The dialogue does not wait
    // for the end of the situations in `allowedIn`.
    virtual bool StartDialogue(
        const core::MongoId& id, feedback::PopupFlag allowedIn = feedback::PopupFlag::Default) = 0;

    virtual bool HasNext() const = 0; // One waits for its turn.
    virtual bool DialoguesBlocked() const = 0;
    virtual bool InDialogue() const = 0; // One plays that waits for the player's presses.
    // Whether a new dialogue would cut no other short.
    virtual bool MayInterrupt(const engine::Ref<VODialogueTemplate>& dialogue) const = 0;
    virtual bool IsDialogueFinished(const core::MongoId& id) const = 0; // It is from its start on.
    virtual engine::Handle<guidance::DialoguePlayer> DialoguePlayer() const = 0; // of the last dialogue
    virtual engine::Handle<engine::Camera> DialogueCamera() const = 0; // the main camera at its start

    virtual void RegisterDialogueSpeaker(engine::Handle<IDialogueSpeaker> speaker) = 0;
    virtual void DeregisterDialogueSpeaker(engine::Handle<IDialogueSpeaker> speaker) = 0;
    // Returns the first who was registered with that name, or null.
    virtual engine::Handle<IDialogueSpeaker> GetSpeaker(SpeakerName name) const = 0;

    engine::Event<const engine::Ref<VODialogueTemplate>&> OnDialogueFinished;
};

std::unique_ptr<IDialogueManager> MakeDialogueManager(core::Service<core::IMessageBus>,
    core::Service<net::IChanges>, core::Service<ui::IUIManager>, core::Service<world::IInputManager>);

}
