#include "ui/UIManager.h"

#include "core/InitializableService.h"
#include "ui/LoadingScreenMessages.h"

#include <algorithm>
#include <vector>

namespace ui {
namespace {

class UIManager final : public IUIManager, public core::InitializableService {
public:
    UIManager(core::Service<core::IMessageBus> bus, core::Service<world::IInputManager> input)
        : _bus(bus)
        , _input(input)
    {
    }

    void AddToQueue(IUIProvider& provider, UITicket& ticket, Urgency urgency) override
    {
        const int number = ++_lastNumber;
        ticket = UITicket(number, engine::Subscription([this, life = std::weak_ptr(_life), number] {
            if (!life.expired())
                Remove(number);
        }));
        _places.push_back({number, &provider, urgency});
        ShowNext();
    }

    void TakeTurn(const UITicket& ticket) override
    {
        Place* const place = ticket ? Find(ticket.Number()) : nullptr;
        if (!place)
            throw engine::ArgumentError("ticket");
        place->HasTurn = true;
    }

    void ShowNext() override
    {
        if (!Ask(Urgency::Interrupts))
            Ask(Urgency::Waits);
    }

    bool IsIdle() const override { return _places.empty(); }

private:
    struct Place {
        int Number;
        IUIProvider* Provider;
        ui::Urgency Urgency;
        bool HasTurn = false;
    };

    void InitializeSelf() override
    {
        AddSubscribtionForCleanup(_input->OnInputModeChanged.Subscribe([this] { ShowNext(); }));
        On<LoadingScreenHiddenMessage>([this](auto&) { ShowNext(); });
        IsInitializedSelf = true;
    }

    // Whoever has the turn now may never give it back.
    void DeInitializeSelf() override
    {
        std::erase_if(
            _places, [](const Place& place) { return place.HasTurn && place.Urgency == Urgency::Waits; });
        ShowNext();
    }

    // Whether one of them showed something.
    bool Ask(Urgency urgency)
    {
        const std::vector<Place> asked = _places; // they come and go meanwhile
        for (const Place& place : asked) {
            if (place.Urgency == urgency && Find(place.Number) && IsFreeFor(place)
                && place.Provider->ShowNext())
                return true;
        }
        return false;
    }

    bool IsFreeFor(const Place& place) const
    {
        return std::ranges::none_of(_places, [&](const Place& other) {
            return other.HasTurn && (place.Urgency == Urgency::Waits || other.Provider == place.Provider);
        });
    }

    void Remove(int number)
    {
        std::erase_if(_places, [number](const Place& place) { return place.Number == number; });
        ShowNext();
    }

    Place* Find(int number)
    {
        const auto found = std::ranges::find(_places, number, &Place::Number);
        return found == _places.end() ? nullptr : &*found;
    }

    core::Service<core::IMessageBus> _bus;
    core::Service<world::IInputManager> _input;
    std::vector<Place> _places; // of those who wait, and of those whose turn it is
    int _lastNumber = 0;
    std::shared_ptr<int> _life = std::make_shared<int>(); // tickets may outlast the service
};

}

std::unique_ptr<IUIManager> MakeUIManager(
    core::Service<core::IMessageBus> bus, core::Service<world::IInputManager> input)
{
    return std::make_unique<UIManager>(bus, input);
}

}
