#include "guidance/dialogues/DialogueBubble.h"

#include "core/Localization.h"
#include "engine/base/Text.h"
#include "engine/scene/Runtime.h"
#include "feedback/sound/Sounds.h"
#include "ui/Pieces.h"
#include "ui/over_world/WorldGUIUtils.h"

namespace guidance {
namespace {

// All in seconds.
constexpr double kTextSpeed = 0.01; // for a letter
constexpr double kUntilPointer = 3;
constexpr double kUntilNextLine = 2; // in a dialogue that moves on by itself

constexpr int kAll = -1;

}

const engine::Table DialogueBubble::kTable =
    engine::Describe<DialogueBubble, engine::Component>("DialogueBubble",
        {
            {"BubbleText", &DialogueBubble::_bubbleText},
            {"ContinueIcon", &DialogueBubble::_continueIcon},
            {"Pointer", &DialogueBubble::_pointer},
            {"Speaker", &DialogueBubble::_speaker},
            {"BubbleBase", &DialogueBubble::_bubbleBase},
            {"BubbleArrow", &DialogueBubble::_bubbleArrow},
            {"AppearingEffect", &DialogueBubble::_appearingEffect},
        },
        {{"OnClick", &DialogueBubble::OnClick}});

void DialogueBubble::UpdateSpeaker(const engine::Handle<IDialogueSpeaker>& speaker)
{
    using Entry = feedback::AppearingEffects::Entry;
    GetObject().SetActive(true);
    const engine::Ref<engine::Sprite> picture = speaker
        ? ui::IconUtils::GetIcon("char_" + engine::ToLower(engine::NameOf(speaker->SpeakerName())))
        : nullptr;
    _speaker->SetSprite(picture);
    _speaker->GetObject().SetActive(static_cast<bool>(picture));
    _bubbleArrow->GetObject().SetActive(static_cast<bool>(picture));
    const engine::Colour colour = speaker ? speaker->SpeakerColor() : ui::StyleColour("paper");
    _bubbleBase->SetColour(colour);
    _bubbleArrow->SetColour(colour);
    _appearingEffect->PopIn(speaker != _lastSpeaker ? Entry::Animated : Entry::AtOnce);
    _lastSpeaker = speaker;
}

void DialogueBubble::DisplayText(const DialogueLine& line)
{
    GetObject().SetActive(true);
    _text = line.Text;
    _bubbleText->SetText(core::Loca::Get(line.TextKey()));
    _continueIcon->SetActive(false);
    _pointer->SetActive(false);
    _speaking.Stop();
    _speaking = StartRoutine(Speak(line.DialogueTemplate->AutoProgress));
}

// The whole line is laid out at once, so that no word jumps while it is typed, and markup takes no time.
engine::Routine DialogueBubble::Speak(bool goesOnByItself)
{
    const engine::FrameTime& time = engine::Runtime::Current().Time();
    const double start = time.SinceStart;
    const int length = static_cast<int>(_bubbleText->Block().Characters().size());
    _bubbleText->SetVisibleCharacters(1);
    while (_bubbleText->VisibleCharacters() != kAll) {
        const int typed = 1 + static_cast<int>((time.SinceStart - start) / kTextSpeed);
        _bubbleText->SetVisibleCharacters(typed < length ? typed : kAll);
        if (typed < length)
            co_await engine::NextFrame();
    }
    if (goesOnByItself) {
        co_await engine::Seconds(kUntilNextLine);
        FinishLine();
        co_return;
    }
    _continueIcon->SetActive(true);
    co_await engine::Seconds(kUntilPointer);
    _pointer->SetActive(true);
}

void DialogueBubble::OnClick()
{
    if (!IsActiveAndEnabled())
        return;
    if (_bubbleText->VisibleCharacters() != kAll) {
        _bubbleText->SetVisibleCharacters(kAll);
        return;
    }
    feedback::Sounds::PlaySound("text_click");
    FinishLine();
}

void DialogueBubble::FinishLine()
{
    if (_text->HideSpeakerWhenFinished)
        _speaker->GetObject().SetActive(false);
    OnLineRead();
}

void DialogueBubble::Hide()
{
    _lastSpeaker = nullptr;
    GetObject().SetActive(false);
}

}
