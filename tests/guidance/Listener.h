#pragma once

#include "engine/canvas/Label.h"
#include "engine/canvas/Pointers.h"
#include "feedback/popups/BaseNotification.h"
#include "guidance/dialogues/DialogueManager.h"
#include "guidance/dialogues/DialoguePlayer.h"
#include "support/Visitor.h"

#include <string>
#include <vector>

namespace test {

// A visitor who also sees what the advisor puts above the windows.
class Listener : public Visitor {
public:
    using Visitor::Visitor;

    template <class M>
    void Publish(const M& message)
    {
        Game.Get<core::IMessageBus>()->Publish(message);
    }

    // Calls the handler with each such message for as long as the visitor lives.
    template <class M, class F>
    void Hear(F handler)
    {
        _tokens.push_back(Game.Get<core::IMessageBus>()->Subscribe<M>(handler));
    }

    core::Service<guidance::IDialogueManager> Dialogues() const
    {
        return Game.Get<guidance::IDialogueManager>();
    }

    // Returns the object of that path in the start scene, shown or not.
    engine::Object& InScene(const std::string& path)
    {
        return *engine::Handle(Game.Runtime.FindObject("Start")->FindChild(path));
    }
    engine::Object& InDialogue(const std::string& path) { return InScene("UI/Dialogue/Screen/" + path); }

    // Returns the key of the line that is on the screen, or nothing.
    std::string Line()
    {
        const auto player = Dialogues()->DialoguePlayer();
        return InDialogue(".").IsActive() ? player->CurrentDialogueText().value().TextKey() : "";
    }

    bool CanPress(const std::string& path) const { return engine::Pointers::Current().CanBeHit(At(path)); }

private:
    std::vector<engine::Subscription> _tokens;
};

}
