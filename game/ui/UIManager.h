#pragma once

#include "core/MessageBus.h"
#include "core/Services.h"
#include "engine/base/Event.h"
#include "world/InputManager.h"

#include <memory>

namespace ui {

// The place in the queue of one thing that wants to be shown, and from TakeTurn on its turn. Both last until
// its holder lets go of the ticket; nobody else can end them.
class UITicket {
public:
    UITicket() = default;
    UITicket(int number, engine::Subscription place)
        : _number(number)
        , _place(std::move(place))
    {
    }

    // It is gone from the screen, or is not to be shown any more.
    void UIElementRemoved() { _place.End(); }

    int Number() const { return _number; }
    explicit operator bool() const { return static_cast<bool>(_place); }

private:
    int _number = 0;
    engine::Subscription _place;
};

// A source of things that come before the player by themselves and cover the game: popups, dialogues, the
// presentation of an unlocked feature.
class IUIProvider {
public:
    virtual ~IUIProvider() = default;

    // Shows its next one, after IUIManager::TakeTurn with the ticket of that. False when it cannot now.
    virtual bool ShowNext() = 0;
};

// Interrupts: a fatal error does not wait for a dialogue to end, only for what its own source shows.
enum class Urgency { Waits, Interrupts };

// Lets those sources have their turns one after the other, in the order in which they asked. It works from
// the first frame on, and goes on when the services are stopped: the player must learn why the game ends.
class IUIManager : public core::IService {
public:
    // Fills the ticket, one for each thing to show; its turn may come before this returns.
    virtual void AddToQueue(IUIProvider& provider, UITicket& ticket, Urgency urgency = Urgency::Waits) = 0;
    virtual void TakeTurn(const UITicket& ticket) = 0;
    // To be called when a source that refused may now accept.
    virtual void ShowNext() = 0;
    virtual bool IsIdle() const = 0; // Nothing is shown, and nothing waits.
};

std::unique_ptr<IUIManager> MakeUIManager(
    core::Service<core::IMessageBus>, core::Service<world::IInputManager>);

}
