#include "app/account/UserManager.h"
#include "app/account/UserMessages.h"
#include "engine/movement/Tween.h"
#include "engine/scene/Object.h"
#include "feedback/popups/PopupMessages.h"
#include "park_view/marks/Pin.h"
#include "ui/ViewModelBehavior.h"

#include <utility>

// What lasts from the arrival of a new club's record to its first main window.
namespace match_flow {
namespace {

// The base of those that act while the tutorial is unfinished.
class UnfinishedTutorialBehavior : public ui::ViewModelBehavior {
protected:
    virtual void OnChanged(bool isUnfinished) = 0;

private:
    void Init() final
    {
        ViewModelBehavior::Init();
        On<app::UserDataReceivedMessage>(
            [this](auto& message) { Note(!message.UserData->TutorialFinished); });
        On<app::TutorialFinishedMessage>([this](auto&) { Note(false); });
    }

    void Note(bool isUnfinished)
    {
        if (std::exchange(_isUnfinished, isUnfinished) != isUnfinished)
            OnChanged(isUnfinished);
    }

    bool _isUnfinished = false;
};

// Lets every popup wait that is not made for a match, so that nothing interrupts the first day.
class TutorialPopupHold final : public UnfinishedTutorialBehavior {
public:
    static const engine::Table kTable;

private:
    void OnChanged(bool isUnfinished) override
    {
        _bus->Publish(
            feedback::SetPopupManagerFlagMessage{this, feedback::PopupFlag::HideEveryWhere, isUnfinished});
    }
};

const engine::Table TutorialPopupHold::kTable =
    engine::Describe<TutorialPopupHold, ui::ViewModelBehavior>("TutorialPopupHold");

// Draws the eye to the pins below it, every five seconds.
class TutorialPinWobble final : public UnfinishedTutorialBehavior {
public:
    static const engine::Table kTable;

private:
    void OnChanged(bool isUnfinished) override
    {
        _wobble.Stop();
        if (isUnfinished)
            _wobble = StartRoutine(WobbleChildren());
    }

    engine::Routine WobbleChildren()
    {
        while (true) {
            co_await engine::Seconds(5);
            for (park_view::Pin* const pin : GetObject().GetAllBelow<park_view::Pin>()) {
                if (!engine::Tween::IsAnyRunning(pin->GetObject())) // It is neither coming nor going.
                    engine::Tween::PunchScale(pin->GetObject(), glm::vec3(0.4f), 1);
            }
        }
    }

    engine::RoutineHandle _wobble;
};

const engine::Table TutorialPinWobble::kTable =
    engine::Describe<TutorialPinWobble, ui::ViewModelBehavior>("TutorialPinWobble");

}
}
