#include "core/Localization.h"
#include "engine/canvas/Control.h"
#include "engine/draw/ParticleSystem.h"
#include "engine/movement/Tween.h"
#include "engine/scene/Object.h"
#include "feedback/sound/Sounds.h"
#include "feedback/tooltips/ToolTipTrigger.h"
#include "triggers/UnlockManager.h"
#include "ui/Pieces.h"
#include "ui/UIManager.h"

#include <utility>
#include <vector>

namespace triggers {
namespace {

constexpr float kLockFalls = 0.2f; // seconds after the sound has begun

// Hides its object while a feature is locked.
class UnlockableGameObject : public engine::Component {
public:
    static const engine::Table kTable;

protected:
    enum class Moment { Initial, Now };

    bool IsUnlocked() const { return _unlocks.Ensured() && _unlocks->IsFeatureUnlocked(_feature); }
    virtual void OnUnlockedSet(Moment) { GetObject().SetActive(IsUnlocked()); }

    UnlockableFeature _feature{};
    core::EnsuredService<IUnlockManager> _unlocks;

private:
    // It listens for its whole life, because it has to show its object again.
    void Created() override
    {
        if (!_bus.Ensured())
            return;
        _tokens.push_back(
            _bus->Subscribe<UnlockedObjectsReceivedMessage>([this](auto&) { Set(Moment::Initial); }));
        _tokens.push_back(_bus->Subscribe<UnlockedObjectMessage>(
            [this](auto& message) { OnChange(message.UnlockedObjectId); }));
        _tokens.push_back(_bus->Subscribe<LockedFeatureMessage>(
            [this](auto& message) { OnChange(message.LockedFeatureId); }));
    }

    void Enabled() override { Set(Moment::Initial); }

    void OnChange(UnlockableFeature feature)
    {
        if (feature == _feature)
            Set(Moment::Now);
    }

    void Set(Moment moment)
    {
        OnUnlockedSet(moment);
        _onLockedStateChanged();
    }

    engine::Binding _onLockedStateChanged;
    core::EnsuredService<core::IMessageBus> _bus;
    std::vector<engine::Subscription> _tokens;
};

// Shows a lock on a button while a feature is locked, and lets the lock fall when it is the button's turn.
//     Bank < styles/Button + ButtonWithGraphic OnInactiveClick=.:UnlockableButton.OnInactiveClick
//         + UnlockableButton Feature=Bank Button=. LockImage=Lock
class UnlockableButton final : public UnlockableGameObject,
                               public feedback::ITextToolTipProvider,
                               public ui::IUIProvider {
public:
    std::string ToolTipTitle() const override
    {
        return IsUnlocked() ? Translated(_titleLocaKey) : FeatureLockedTitle();
    }
    std::string ToolTipText() const override
    {
        return IsUnlocked() ? Translated(_textLocaKey) : FeatureLockedText(_feature);
    }

    void OnInactiveClick() { _unlocks->Require(_feature); }

    static const engine::Table kTable;

private:
    static std::string Translated(const std::string& key) { return key.empty() ? key : core::Loca::Get(key); }

    void OnUnlockedSet(Moment moment) override
    {
        if (_ticket && IsUnlocked())
            _ui->ShowNext(); // It may have waited to be shown.
        else if (moment == Moment::Initial || !IsUnlocked() || !(IsActiveAndEnabled() || _waitsWhileHidden))
            Finish();
        else
            _ui->AddToQueue(*this, _ticket);
    }

    bool ShowNext() override
    {
        if (!IsActiveAndEnabled() || !_input->IsDefaultInputMode())
            return false;
        _ui->TakeTurn(_ticket);
        _isFalling = true;
        feedback::Sounds::PlaySound(feedback::Sounds::UNLOCK);
        if (_impulseEffect)
            _impulseEffect->Play();
        engine::Tween::PunchScale(GetObject(), glm::vec3(0.1f), kLockFalls).OnDone([this] { Finish(); });
        return true;
    }

    void Disabled() override
    {
        if (std::exchange(_isFalling, false) || !_waitsWhileHidden)
            _ticket.UIElementRemoved();
    }

    void Destroyed() override { _ticket.UIElementRemoved(); }

    // Shows the state as it is and gives the turn back, if it has one.
    void Finish()
    {
        if (_button)
            _button->SetInteractable(IsUnlocked());
        ui::SetShown(_lockImage, !IsUnlocked());
        _isFalling = false;
        _ticket.UIElementRemoved();
    }

    engine::Handle<engine::Control> _button; // Without it, the button stays usable and has to ask by itself.
    engine::Handle<engine::Object> _lockImage;
    engine::Handle<engine::ParticleSystem> _impulseEffect;
    std::string _titleLocaKey, _textLocaKey; // of its tooltip while it is open
    // With this, a lock that opens out of sight keeps its place in the queue and falls when it is shown
    // again.
    bool _waitsWhileHidden = false;
    bool _isFalling = false;
    ui::UITicket _ticket;
    core::EnsuredService<ui::IUIManager> _ui;
    core::EnsuredService<world::IInputManager> _input;
};

const engine::Table UnlockableGameObject::kTable =
    engine::Describe<UnlockableGameObject, engine::Component>("UnlockableGameObject",
        {
            {"Feature", &UnlockableGameObject::_feature},
            {"OnLockedStateChanged", &UnlockableGameObject::_onLockedStateChanged},
        });

const engine::Table UnlockableButton::kTable =
    engine::Describe<UnlockableButton, UnlockableGameObject>("UnlockableButton",
        {
            {"Button", &UnlockableButton::_button},
            {"LockImage", &UnlockableButton::_lockImage},
            {"ImpulseEffect", &UnlockableButton::_impulseEffect},
            {"TitleLocaKey", &UnlockableButton::_titleLocaKey},
            {"TextLocaKey", &UnlockableButton::_textLocaKey},
            {"WaitsWhileHidden", &UnlockableButton::_waitsWhileHidden},
        },
        {{"OnInactiveClick", &UnlockableButton::OnInactiveClick}});

}
}
