#include "guidance/dialogues/DialogueManager.h"

#include "core/InitializableService.h"
#include "economy/BalanceWidget.h"
#include "engine/base/Log.h"
#include "feedback/popups/PopupManager.h"
#include "guidance/dialogues/DialoguePlayer.h"
#include "match_flow/GameManager.h"
#include "model/guidance/GuidanceChanges.h"
#include "net/Changes.h"
#include "park_view/marks/ContextMenuMessages.h"
#include "ui/Navigator.h"
#include "ui/over_world/WorldGUIUtils.h"

#include <algorithm>
#include <list>

namespace guidance {
namespace {

using feedback::PopupFlag;

struct DialogueSpeakerConfig {
    SpeakerName Name;
    float R, G, B; // of his bubble, from 0 to 255
};

constexpr DialogueSpeakerConfig kSpeakers[] = {
    {SpeakerName::Countess, 122, 200, 182},
    {SpeakerName::Mayor, 159, 146, 255},
    {SpeakerName::Manni, 221, 181, 93},
    {SpeakerName::Velkeeper, 100, 210, 152},
    {SpeakerName::Advisor, 207, 220, 235},
    {SpeakerName::Photographer, 133, 229, 221},
    {SpeakerName::Veterinarian, 150, 185, 255},
    {SpeakerName::Ranger, 204, 229, 114},
    {SpeakerName::Visitor, 220, 153, 200},
    {SpeakerName::Garbageman, 255, 175, 74},
    {SpeakerName::Gardener, 150, 192, 61},
    {SpeakerName::AdvisorContemplative, 207, 220, 235},
    {SpeakerName::AdvisorHappy, 207, 220, 235},
    {SpeakerName::AdvisorSurprised, 207, 220, 235},
};

class DialogueManager final : public IDialogueManager,
                              public core::InitializableService,
                              public ui::IUIProvider {
public:
    DialogueManager(core::Service<core::IMessageBus> bus, core::Service<net::IChanges> changes,
        core::Service<ui::IUIManager> uiManager, core::Service<world::IInputManager> input)
        : _bus(bus)
        , _changes(changes)
        , _uiManager(uiManager)
        , _input(input)
    {
        for (const auto& [name, r, g, b] : kSpeakers)
            RegisterDialogueSpeaker(&_cast.emplace_back(name, engine::Colour{r / 255, g / 255, b / 255, 1}));
    }

    // Each ticket that is given back lets the others be asked.
    ~DialogueManager() override { const auto dropped = std::exchange(_queue, {}); }

    int PriorityNum() const override { return 3; }

    engine::Ref<VODialogueTemplate> GetDialogueById(const core::MongoId& id) const override
    {
        return FindDialogue(_changes->Club(), id);
    }

    bool StartDialogue(const core::MongoId& id, PopupFlag allowedIn) override
    {
        const engine::Ref<VODialogueTemplate> dialogue = GetDialogueById(id);
        if (!dialogue || !dialogue->Text) {
            engine::Log(engine::LogKind::Warning, "there is no dialogue '" + id.Value() + "'");
            return false;
        }
        _queue.push_back({dialogue, allowedIn});
        _uiManager->AddToQueue(*this, _queue.back().Ticket);
        return true;
    }

    bool HasNext() const override { return !_queue.empty(); }
    bool DialoguesBlocked() const override { return IsBlocked(PopupFlag::Default); }
    bool InDialogue() const override { return _inDialogue; }
    bool MayInterrupt(const engine::Ref<VODialogueTemplate>&) const override
    {
        return !_player || _player->DialogueFinished();
    }
    bool IsDialogueFinished(const core::MongoId& id) const override
    {
        return std::ranges::count(_changes->Club().User->FinishedDialogues, id.Value()) > 0;
    }
    engine::Handle<guidance::DialoguePlayer> DialoguePlayer() const override { return _player.get(); }
    engine::Handle<engine::Camera> DialogueCamera() const override { return _camera; }

    void RegisterDialogueSpeaker(engine::Handle<IDialogueSpeaker> speaker) override
    {
        if (std::ranges::count(_speakers, speaker) == 0)
            _speakers.push_back(speaker);
    }

    void DeregisterDialogueSpeaker(engine::Handle<IDialogueSpeaker> speaker) override
    {
        std::erase(_speakers, speaker);
    }

    engine::Handle<IDialogueSpeaker> GetSpeaker(SpeakerName name) const override
    {
        const auto found = std::ranges::find_if(
            _speakers, [name](const auto& speaker) { return speaker && speaker->SpeakerName() == name; });
        return found == _speakers.end() ? nullptr : *found;
    }

    bool ShowNext() override
    {
        const auto next = std::ranges::find_if(
            _queue, [this](const Request& request) { return !IsBlocked(request.AllowedIn); });
        if (next == _queue.end())
            return false;
        // A dialogue hides the purse, so it lets flying rewards reach it first. Nothing else comes meanwhile.
        if (economy::IsMoneyFlying())
            return true;
        const engine::Ref<VODialogueTemplate> dialogue = next->Dialogue;
        _turn = std::move(next->Ticket);
        _queue.erase(next);
        _uiManager->TakeTurn(_turn);
        if (!engine::Guard([&] { Play(dialogue); }))
            Abort(dialogue);
        return true;
    }

private:
    struct Request {
        engine::Ref<VODialogueTemplate> Dialogue;
        PopupFlag AllowedIn;
        ui::UITicket Ticket{};
    };

    void InitializeSelf() override
    {
        const auto askAgain = [this](auto&) {
            if (!_queue.empty())
                _uiManager->ShowNext();
        };
        On<ui::WindowOpenedMessage>(askAgain);
        On<economy::MoneyLandedMessage>(askAgain);
        IsInitializedSelf = true;
    }

    void DeInitializeSelf() override
    {
        const auto dropped = std::exchange(_queue, {});
        if (_player && !_player->DialogueFinished())
            _player->StopDialogue(!_player->CurrentDialogueText()->Following().empty());
    }

    bool IsBlocked(PopupFlag allowedIn) const
    {
        if (!_input->IsDefaultInputMode() || !_popups.Ensured() || !_popups->IsActiveAndEnabled()
            || (static_cast<int>(_popups->ShowFlags()) & ~static_cast<int>(allowedIn)) != 0)
            return true;
        // Behind any other window the world is dark.
        const std::optional<ui::Navigate>& window = _navigator->CurrentNavigate();
        return _games->GetCurrentGame() || !window || window->ScreenType != "MainWindow";
    }

    void Play(const engine::Ref<VODialogueTemplate>& dialogue)
    {
        _player = std::make_unique<guidance::DialoguePlayer>();
        _finished = _player->OnDialogueFinished.Subscribe([this](auto& ended) { FinishDialogue(ended); });
        _canceled = _player->OnDialogueCanceled.Subscribe([this](auto& ended) { GiveTurnBack(ended); });
        _camera = &ui::WorldGUIUtils::MainCamera();
        _inDialogue = !dialogue->AutoProgress;
        _bus->Publish(park_view::SetContextMenuVisibilityMessage{this, false, ""});
        _changes->Make(DialogueFinishedCommand{dialogue->Id}, net::IChanges::Send::WithTheOthers, {},
            net::LogRefusal, net::IChanges::Kind::Hint);
        _player->StartDialogue(DialogueLine::FirstOf(dialogue));
    }

    // Nobody waits for a dialogue that cannot be shown.
    void Abort(const engine::Ref<VODialogueTemplate>& dialogue)
    {
        if (_player->DialogueFinished())
            GiveTurnBack(dialogue);
        else
            _player->StopDialogue(true);
    }

    void FinishDialogue(const engine::Ref<VODialogueTemplate>& dialogue)
    {
        _inDialogue = false;
        engine::Guard([&] {
            _bus->Publish(DialogueFinishedMessage{this, dialogue});
            OnDialogueFinished(dialogue);
        });
        GiveTurnBack(dialogue);
    }

    void GiveTurnBack(const engine::Ref<VODialogueTemplate>& dialogue)
    {
        const ui::UITicket turn = std::exchange(_turn, {});
        _inDialogue = false;
        _bus->Publish(DialogueStoppedMessage{this, dialogue});
    }

    core::Service<core::IMessageBus> _bus;
    core::Service<net::IChanges> _changes;
    core::Service<ui::IUIManager> _uiManager;
    core::Service<world::IInputManager> _input;
    core::EnsuredService<feedback::PopupManager> _popups;
    core::EnsuredService<ui::INavigator> _navigator;
    core::EnsuredService<match_flow::IGameManager> _games;

    std::list<DialogueSpeaker> _cast; // the speakers of kSpeakers
    std::vector<engine::Handle<IDialogueSpeaker>> _speakers;
    std::list<Request> _queue; // in the order in which they came
    ui::UITicket _turn; // while one plays
    std::unique_ptr<guidance::DialoguePlayer> _player;
    engine::Subscription _finished, _canceled;
    engine::Handle<engine::Camera> _camera;
    bool _inDialogue = false;
};

}

std::unique_ptr<IDialogueManager> MakeDialogueManager(core::Service<core::IMessageBus> bus,
    core::Service<net::IChanges> changes, core::Service<ui::IUIManager> uiManager,
    core::Service<world::IInputManager> input)
{
    return std::make_unique<DialogueManager>(bus, changes, uiManager, input);
}

}
