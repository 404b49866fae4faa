#include "app/account/UserMessages.h"
#include "core/Initializer.h"
#include "core/Localization.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Label.h"
#include "engine/movement/Animator.h"
#include "engine/scene/Object.h"
#include "feedback/sound/SoundManager.h"
#include "park/InstanceManager.h"
#include "ui/LoadingScreenMessages.h"
#include "ui/over_world/ScreenFader.h"

#include <fmt/format.h>

#include <cmath>
#include <vector>

namespace start {
namespace {

using namespace ui;

// Covers everything while the game starts or the club grounds change, until it is asked to hide and all is
// ready.
class LoadingScreen final : public engine::Component {
public:
    void AnimationFinished()
    {
        if (!_isShown)
            GetObject().SetActive(false);
    }

    static const engine::Table kTable;

private:
    void Created() override
    {
        _label->SetText(core::Loca::GetAlways("loading_text"));
        if (!_bus.Ensured())
            return; // It is the first picture, which is shown before there are services.
        const auto listen = [this](engine::Subscription token) { _tokens.push_back(std::move(token)); };
        listen(_bus->Subscribe<core::AllInitializedMessage>([this](auto&) {
            _allInitialized = true;
            HideWhenReady();
        }));
        listen(_bus->Subscribe<core::DeInitializeApplicationMessage>(
            [this](auto&) { _allInitialized = false; }));
        listen(_bus->Subscribe<ShowLoadingScreenMessage>([this](auto& message) { Show(message.Message); }));
        listen(_bus->Subscribe<HideLoadingScreenMessage>([this](auto&) {
            _doHide = _isShown;
            HideWhenReady();
        }));
        listen(_bus->Subscribe<app::UserDataReceivedMessage>([this](auto& message) {
            _supportIdText->SetText(
                core::Loca::GetAlways("loading_support_id") + " " + message.UserData->SupportId);
        }));
        GetObject().SetActive(false);
    }

    void Enabled() override
    {
        _laidOut = _leftArea->Canvas()->LaidOut.Subscribe([this] { CoverScreen(); });
        StartRoutine(MoveDots());
    }
    void Disabled() override { _laidOut.End(); }

    void Show(const std::string& message)
    {
        _isShown = true;
        _doHide = false;
        PlayMusic("lr_matchmarking_loop", 0.5f);
        GetObject().SetActive(true);
        _animator->SetBool("Open", true);
        if (!message.empty())
            _label->SetText(message);
    }

    // Two halves, turned by 45 degrees, that meet in the middle.
    void CoverScreen()
    {
        const glm::vec2 size = _leftArea->Canvas()->Size();
        const float side = (size.x + size.y) / std::sqrt(2.0f);
        _leftArea->SetSize({side / 2, side});
        _rightArea->SetSize({side / 2, side});
    }

    void HideWhenReady()
    {
        if (!_doHide || !_allInitialized || (_instanceManager.Ensured() && _instanceManager->Switching()))
            return;
        _doHide = _isShown = false;
        _animator->SetBool("Open", false);
        _screenFader->FadeToClear();
        PlayMusic("lr_menu_loop", 1);
        _bus->Publish(LoadingScreenHiddenMessage{this});
    }

    void PlayMusic(const std::string& name, float fadeSpeed)
    {
        if (_musicManager.Ensured())
            _musicManager->SetSoundLoop(name, fadeSpeed);
    }

    engine::Routine MoveDots()
    {
        for (int dots = 0;; dots = dots < _dotCount ? dots + 1 : 0) {
            std::string text = _label->Text();
            text.resize(text.find_last_not_of(" .") + 1);
            _label->SetText(text + std::string(dots, '.') + std::string(_dotCount - dots, ' '));
            co_await engine::Seconds(_dotDelay);
        }
    }

    int _dotCount = 3;
    float _dotDelay = 0.4f; // seconds
    engine::Handle<engine::Label> _label, _supportIdText;
    engine::Handle<ScreenFader> _screenFader;
    engine::Handle<engine::Rect> _leftArea, _rightArea;
    engine::Handle<engine::Animator> _animator;

    core::EnsuredService<core::IMessageBus> _bus;
    core::EnsuredService<park::IInstanceManager> _instanceManager;
    core::EnsuredService<feedback::IMusicManager> _musicManager;
    std::vector<engine::Subscription> _tokens;
    engine::Subscription _laidOut; // the player may resize the window meanwhile
    bool _isShown = false;
    bool _allInitialized = false;
    bool _doHide = false; // as soon as all is ready
};

const engine::Table LoadingScreen::kTable =
    engine::Describe<LoadingScreen, engine::Component>("LoadingScreen",
        {
            {"DotCount", &LoadingScreen::_dotCount},
            {"DotDelay", &LoadingScreen::_dotDelay},
            {"Label", &LoadingScreen::_label},
            {"SupportIdText", &LoadingScreen::_supportIdText},
            {"ScreenFader", &LoadingScreen::_screenFader},
            {"LeftArea", &LoadingScreen::_leftArea},
            {"RightArea", &LoadingScreen::_rightArea},
            {"WindowAnimator", &LoadingScreen::_animator},
        },
        {
            {"AnimationFinished", &LoadingScreen::AnimationFinished},
        });

// The small sign that a match is being prepared.
class LoadingIndicator final : public engine::Component {
public:
    static const engine::Table kTable;

private:
    void Created() override
    {
        _tokens.push_back(
            _bus->Subscribe<ShowLoadingIndicatorMessage>([this](auto&) { _indicator->SetActive(true); }));
        _tokens.push_back(
            _bus->Subscribe<HideLoadingIndicatorMessage>([this](auto&) { _indicator->SetActive(false); }));
    }

    engine::Handle<engine::Object> _indicator;
    core::EnsuredService<core::IMessageBus> _bus;
    std::vector<engine::Subscription> _tokens;
};

const engine::Table LoadingIndicator::kTable = engine::Describe<LoadingIndicator, engine::Component>(
    "LoadingIndicator", {{"Indicator", &LoadingIndicator::_indicator}});

}
}
