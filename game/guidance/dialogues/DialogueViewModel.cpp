/*
 * Binds the view to the player that was announced last and turns its events into bubbles. The
 * announcement comes before the first line, so Bind subscribes in time to hear it. From then on
 * control runs in a circle: a bubble reports its line as read, the view asks the player to go on,
 * and the next line comes back as an event that fills a bubble. When the player stops, the view
 * lets go of it and hides.
 */
#include "engine/canvas/Group.h"
#include "guidance/dialogues/DialogueBubble.h"
#include "guidance/dialogues/DialogueMessages.h"
#include "guidance/dialogues/DialoguePlayer.h"
#include "ui/ViewModelBehavior.h"

#include <vector>

namespace guidance {
namespace {

// The one view of all dialogues. While one plays, its `Screen` covers the game and shows one of two bubbles.
class DialogueViewModel final : public ui::ViewModelBehavior {
public:
    void OnClick()
    {
        (_leftDialogueBubble->IsActiveAndEnabled() ? _leftDialogueBubble : _rightDialogueBubble)->OnClick();
    }

    void OnSkipDialogue()
    {
        // Without a player there is nothing to skip. Passing false lets a skipped dialogue end as
        // finished, not as canceled.
        if (_player)
            _player->StopDialogue(false);
    }

    static const engine::Table kTable;

private:
    void Init() override
    {
        ViewModelBehavior::Init();
        On<DialoguePlayerStartedMessage>([this](auto& message) { Bind(*message.Player); });
        for (const auto& bubble : {_leftDialogueBubble, _rightDialogueBubble})
            AddSubscribtionForCleanup(bubble->OnLineRead.Subscribe([this] { ProgressDialogue(); }));
    }

    void Bind(DialoguePlayer& player)
    {
        _player = &player;
        // Drops the subscriptions to an earlier player, whose events would otherwise still move
        // the bubbles.
        _bindings.clear();
        _bindings.push_back(player.OnSpeakerChanged.Subscribe(
            [this](auto& speaker, SpeakerPosition side) { BubbleAt(side).UpdateSpeaker(speaker); }));
        _bindings.push_back(
            player.OnNewTextStarted.Subscribe([this](auto& line) { OnNewDialogueStarted(line); }));
        _bindings.push_back(player.OnDialogueStopped.Subscribe([this](auto&) { OnDialogueStopped(); }));
        SetShown(true);
    }

    void OnNewDialogueStarted(const DialogueLine& line)
    {
        const SpeakerPosition side = line.Text->Position;
        _clickArea->SetActive(!line.DialogueTemplate->AutoProgress);
        // The other side is hidden first, so one bubble at most is in sight. OnClick relies on
        // that when it picks its target.
        BubbleAt(side == SpeakerPosition::left ? SpeakerPosition::right : SpeakerPosition::left).Hide();
        BubbleAt(side).DisplayText(line);
    }

    void ProgressDialogue()
    {
        // No single next line means the end or a fork, and End tells the two apart. It leads back
        // into OnDialogueStopped, which empties _player, so nothing may use the player after this
        // call.
        if (!_player->ProgressDialogue())
            _player->End();
    }

    void OnDialogueStopped()
    {
        _bindings.clear();
        _player = nullptr;
        _leftDialogueBubble->Hide();
        _rightDialogueBubble->Hide();
        SetShown(false);
    }

    void SetShown(bool isShown)
    {
        _screen->SetActive(isShown);
        // The menus become transparent but are not deactivated here.
        for (const engine::Handle<engine::Group>& menu : _menus)
            menu->SetAlpha(isShown ? 0 : 1);
    }

    DialogueBubble& BubbleAt(SpeakerPosition side) const
    {
        // A side other than right falls to the left bubble.
        return side == SpeakerPosition::right ? *_rightDialogueBubble : *_leftDialogueBubble;
    }

    engine::Handle<engine::Object> _screen, _clickArea;
    engine::Handle<DialogueBubble> _leftDialogueBubble, _rightDialogueBubble;
    std::vector<engine::Handle<engine::Group>> _menus; // They would shine through, so they are not drawn.

    engine::Handle<DialoguePlayer> _player;
    std::vector<engine::Subscription> _bindings;
};

const engine::Table DialogueViewModel::kTable =
    engine::Describe<DialogueViewModel, ui::ViewModelBehavior>("DialogueViewModel",
        {
            {"Screen", &DialogueViewModel::_screen},
            {"ClickArea", &DialogueViewModel::_clickArea},
            {"LeftDialogueBubble", &DialogueViewModel::_leftDialogueBubble},
            {"RightDialogueBubble", &DialogueViewModel::_rightDialogueBubble},
            {"Menus", &DialogueViewModel::_menus},
        },
        {
            {"OnClick", &DialogueViewModel::OnClick},
            {"OnSkipDialogue", &DialogueViewModel::OnSkipDialogue},
        });

}
}
