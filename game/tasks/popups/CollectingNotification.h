/*
 * Delays the closing of a popup until its reward cards have played their effects. Close starts the
 * routine Collect, which asks the derived class for its Cards and at the end calls the base Close
 * itself.
 */
#pragma once

#include "feedback/popups/BaseNotification.h"
#include "triggers/ActionDisplay.h"
#include "triggers/ActionViewModel.h"

#include <utility>
#include <vector>

namespace tasks {

// A popup whose rewards fly off their cards, one after the other, before it closes.
template <class T>
class CollectingNotification : public feedback::AbstractNotification<T> {
public:
    void Close() override
    {
        // A second call during the flight finds _closing true and starts no second routine.
        if (this->IsOpen() && !std::exchange(_closing, true))
            this->StartRoutine(Collect());
    }

protected:
    void Init() override
    {
        feedback::BaseNotification::Init();
        _closing = false;
    }

    virtual std::vector<triggers::ActionViewModel*> Cards() const = 0;

private:
    static constexpr float kBetweenCards = 0.2f, kBeforeClosing = 0.25f; // seconds

    engine::Routine Collect()
    {
        bool hasFlown = false;
        const std::vector<triggers::ActionViewModel*> cards = Cards(); // They live as long as the popup.
        for (const triggers::ActionViewModel* const card : cards) {
            // The pause follows only a card that has just flown. Three that all fly wait 0.2 + 0.2
            // + 0.25 seconds in total.
            if (hasFlown)
                co_await engine::RealSeconds(kBetweenCards);
            hasFlown = card->Action()
                && triggers::PlayExecuteEffect(*this->_bus.Service(), *card->Action(), card->IconPosition());
        }
        co_await engine::RealSeconds(kBeforeClosing);
        feedback::BaseNotification::Close();
    }

    bool _closing = false;
};

}
