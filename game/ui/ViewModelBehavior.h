#pragma once

#include "core/MessageBus.h"
#include "core/Services.h"
#include "engine/scene/Component.h"

#include <string>
#include <vector>

namespace ui {

// Base of every screen and of each part of one that has a life of its own. Services are members of the kind
// core::EnsuredService<T>. An override calls its base first.
//
//     void Init() override
//     {
//         ViewModelBehavior::Init();
//         On<BalanceChanged>([this](auto&) { Refresh(); });
//         Refresh();
//     }
class ViewModelBehavior : public engine::Component {
public:
    static const engine::Table kTable;

protected:
    virtual void OnAwake() { } // once, when it is created
    virtual void Init() { } // whenever it is shown
    virtual void LateInit() { } // 0.1 s later, when it is laid out; not if it was hidden meanwhile
    virtual void DeInit() { } // whenever it is hidden
    virtual void Dipose() { } // when it is destroyed
    virtual void OnTimerTick() { }

    // Calls the handler with each such message until this is hidden. An optional filter follows it.
    template <class M, class... Handlers>
    void On(Handlers... handlers)
    {
        AddSubscribtionForCleanup(_bus->Subscribe<M>(std::move(handlers)...));
    }
    void AddSubscribtionForCleanup(engine::Subscription subscription); // ends when this is hidden

    // Ticks now and then every so many seconds, until it is stopped or this is hidden.
    void StartTimer(float seconds);
    void StopTimer();

    // Tells the player something; without a title it is an error.
    void ShowPopup(
        const std::string& text, const std::string& title = {}, const std::string& icon = "icon_error");

    core::EnsuredService<core::IMessageBus> _bus;

private:
    void Created() final { OnAwake(); }
    void Enabled() final;
    void Disabled() final;
    void Destroyed() final { Dipose(); }

    engine::Routine InitLate();
    engine::Routine TickOnAndOn();

    std::vector<engine::Subscription> _tokens;
    float _timerInterval = 0; // seconds
};

}
