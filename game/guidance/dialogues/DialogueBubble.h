#pragma once

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "feedback/effects/EffectComponents.h"
#include "guidance/dialogues/DialogueSpeaker.h"

namespace guidance {

// One side of a dialogue: the speaker's picture, and the bubble in which his line is typed.
class DialogueBubble final : public engine::Component {
public:
    engine::Event<> OnLineRead; // The dialogue may go on.

    void UpdateSpeaker(const engine::Handle<IDialogueSpeaker>& speaker);
    void DisplayText(const DialogueLine& line);
    void OnClick(); // The first press completes the line, and the next one goes on.
    void Hide();

    static const engine::Table kTable;

private:
    engine::Routine Speak(bool goesOnByItself);
    void FinishLine();

    engine::Handle<engine::Label> _bubbleText;
    engine::Handle<engine::Object> _continueIcon, _pointer;
    engine::Handle<engine::Image> _speaker, _bubbleBase, _bubbleArrow;
    engine::Handle<feedback::AppearingEffects> _appearingEffect;

    engine::Ref<VODialogueText> _text;
    engine::Handle<IDialogueSpeaker> _lastSpeaker;
    engine::RoutineHandle _speaking;
};

}
