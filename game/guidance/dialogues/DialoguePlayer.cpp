/*
 * Walks a script from line to line, where the current line is the whole state: while it is empty,
 * nothing plays. Starting sets the owner, announces the player and speaks the first line. Progress
 * and the end both work from the current line, so without a start they do nothing.
 */
#include "guidance/dialogues/DialoguePlayer.h"

#include "feedback/sound/Sounds.h"
#include "guidance/dialogues/DialogueManager.h"

#include <utility>

namespace guidance {

void DialoguePlayer::StartDialogue(const DialogueLine& first, engine::Handle<IDialogueSpeaker> owner)
{
    _owner = owner;
    _bus->Publish(DialoguePlayerStartedMessage{this, this});
    Speak(first);
}

bool DialoguePlayer::ProgressDialogue()
{
    const std::vector<DialogueLine> next = _line ? _line->Following() : std::vector<DialogueLine>();
    if (next.size() == 1)
        Speak(next.front());
    return next.size() == 1;
}

void DialoguePlayer::Speak(DialogueLine line)
{
    const SpeakerName name = line.Text->Speaker;
    const engine::Handle<IDialogueSpeaker> speaker =
        name == SpeakerName::Owner ? _owner : _manager->GetSpeaker(name);
    // A speaker whom nobody has registered is null and counts as new on each of his lines, so the
    // listeners are told again.
    const bool isNewSpeaker = !speaker || speaker != _speaker;
    const bool changesSides = _line && _line->Text->Position != line.Text->Position;
    _line = line;
    _speaker = speaker;
    if (isNewSpeaker || changesSides)
        OnSpeakerChanged(speaker, line.Text->Position);
    OnNewTextStarted(line);
    if (isNewSpeaker && speaker && speaker->SpeakerName() != SpeakerName::Owner)
        feedback::Sounds::PlaySound(engine::NameOf(speaker->SpeakerName()) + "_hi");
}

void DialoguePlayer::StopDialogue(bool canceled)
{
    if (!_line)
        return;
    // The line is emptied before the events are raised, so a listener that calls StopDialogue
    // again finds nothing to stop.
    const engine::Ref<VODialogueTemplate> dialogue = std::exchange(_line, {})->DialogueTemplate;
    OnDialogueStopped(dialogue);
    (canceled ? OnDialogueCanceled : OnDialogueFinished)(dialogue);
}

void DialoguePlayer::End() { StopDialogue(_line && _line->Following().size() > 1); }

}
