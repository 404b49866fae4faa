// What the game adds to the items of a timeline.
#include "core/Localization.h"
#include "engine/draw/Light.h"
#include "feedback/sound/SoundManager.h"
#include "guidance/cutscenes/WaitForPlayerClick.h"
#include "guidance/dialogues/DialogueManager.h"
#include "ui/over_world/ScreenFader.h"
#include "ui/text/FadingText.h"

#include <optional>
#include <utility>

namespace guidance {

NAMED_ENUM(AmbientLight, Day, Night)

namespace {

using engine::Colour;
using engine::Describe;

constexpr Colour kClear{0, 0, 0, 0}, kBlack{0, 0, 0, 1};
constexpr float kMusicFade = 0.5f;

// Sets the soft light of the lamp that lights the world.
class ChangeAmbientLighting final : public engine::TimelineEvent {
public:
    void Trigger() override
    {
        if (engine::Light::All().empty())
            return;
        _lamp = engine::Light::All().front();
        _before = *_lamp;
        if (_light == AmbientLight::Day)
            Set({0.5f, 0.5f, 0.4f, 1}, {0.7f, 0.7f, 0.7f, 1}, {0.1f, 0.4f, 0.16f, 1});
        else if (_light == AmbientLight::Night)
            Set({0.1f, 0, 0.5f, 1}, {0, 0.2f, 0.7f, 1}, {0, 0, 0.3f, 1});
    }

    void Stop() override
    {
        if (_lamp)
            Set(_before.Above, _before.Around, _before.Below);
        _lamp = nullptr;
    }

    static const engine::Table kTable;

private:
    void Set(const Colour& above, const Colour& around, const Colour& below)
    {
        _lamp->Above = above;
        _lamp->Around = around;
        _lamp->Below = below;
    }

    AmbientLight _light{};
    engine::Handle<engine::Light> _lamp; // while it is changed
    engine::Lighting _before;
};

const engine::Table ChangeAmbientLighting::kTable = Describe<ChangeAmbientLighting, engine::TimelineEvent>(
    "ChangeAmbientLighting", {{"Light", &ChangeAmbientLighting::_light}});

// Covers the picture, and leaves it covered. In a scene without a fader it does nothing.
class FadeToBlack : public engine::TimelineAction {
public:
    void Start() override { UpdateTime(0); }
    void UpdateTime(float seconds) override
    {
        if (ui::ScreenFader::Instance)
            ui::ScreenFader::Instance->Cover(engine::Mixed(_from, _to, Share(seconds)));
    }
    void Stop() override
    {
        if (ui::ScreenFader::Instance)
            ui::ScreenFader::Instance->Uncover();
    }

    static const engine::Table kTable;

protected:
    Colour _from = kClear, _to = kBlack;
};

const engine::Table FadeToBlack::kTable = Describe<FadeToBlack, engine::TimelineAction>(
    "FadeToBlack", {{"From", &FadeToBlack::_from}, {"To", &FadeToBlack::_to}});

class FadeToClear final : public FadeToBlack {
public:
    FadeToClear() { std::swap(_from, _to); }

    void End() override { Stop(); }
    void ReverseStart() override { Stop(); }

    static const engine::Table kTable;
};

const engine::Table FadeToClear::kTable = Describe<FadeToClear, FadeToBlack>("FadeToClear");

// A title, which is gone when the action ends.
class ShowFadingText final : public engine::TimelineAction {
public:
    void Start() override
    {
        _bus->Publish(ui::ShowFadingTextMessage{this, core::Loca::Get(_loca), _hold, Duration - _hold,
            ui::FadingTextSortLayer::Overlay, "CutsceneTitle"});
    }

    static const engine::Table kTable;

private:
    std::string _loca;
    float _hold = 0; // the seconds of the duration before it begins to fade
    core::EnsuredService<core::IMessageBus> _bus;
};

const engine::Table ShowFadingText::kTable = Describe<ShowFadingText, engine::TimelineAction>(
    "ShowFadingText", {{"loca", &ShowFadingText::_loca}, {"Hold", &ShowFadingText::_hold}});

// Holds the cutscene until its dialogue is over, however that ends. An unknown dialogue holds nothing.
class PlayDialogueAndWaitForIt final : public engine::TimelineEvent {
public:
    void Trigger() override
    {
        GetTimeline().Pause();
        _waiting = _bus->Subscribe<DialogueStoppedMessage>([this](auto& message) {
            if (message.Dialogue->Id == _dialogueId)
                PlayOn();
        });
        if (!_dialogues->StartDialogue(_dialogueId, feedback::PopupFlag::HideEveryWhere))
            PlayOn();
    }

    void Stop() override { _waiting.End(); }

    static const engine::Table kTable;

private:
    void PlayOn()
    {
        _waiting.End();
        GetTimeline().Play();
    }

    core::MongoId _dialogueId;
    engine::Subscription _waiting;
    core::EnsuredService<core::IMessageBus> _bus;
    core::EnsuredService<IDialogueManager> _dialogues;
};

const engine::Table PlayDialogueAndWaitForIt::kTable =
    Describe<PlayDialogueAndWaitForIt, engine::TimelineEvent>(
        "PlayDialogueAndWaitForIt", {{"DialogueId", &PlayDialogueAndWaitForIt::_dialogueId}});

// Plays other music for as long as it lasts.
class TVPlayMusic final : public engine::TimelineAction {
public:
    void Start() override
    {
        _before = _music->GetCurrentSoundLoop();
        _music->SetSoundLoop(_musicId, kMusicFade);
    }

    void End() override
    {
        if (_before && _before->empty())
            _music->StopMusicLoop();
        else if (_before)
            _music->SetSoundLoop(*_before, kMusicFade);
        _before.reset();
    }

    void Stop() override { End(); }

    static const engine::Table kTable;

private:
    std::string _musicId;
    std::optional<std::string> _before; // while its own music plays
    core::EnsuredService<feedback::IMusicManager> _music;
};

const engine::Table TVPlayMusic::kTable =
    Describe<TVPlayMusic, engine::TimelineAction>("TVPlayMusic", {{"MusicID", &TVPlayMusic::_musicId}});

}

const engine::Table WaitForPlayerClick::kTable = Describe<WaitForPlayerClick, engine::TimelineEvent>(
    "WaitForPlayerClick", {{"RequiredClicks", &WaitForPlayerClick::_requiredClicks}});

void WaitForPlayerClick::Trigger()
{
    _missing = _requiredClicks;
    if (IsWaiting())
        GetTimeline().Pause();
}

void WaitForPlayerClick::OnClick()
{
    if (IsWaiting() && --_missing == 0)
        GetTimeline().Play();
}

}
