#pragma once

#include "engine/canvas/Toggle.h"
#include "feedback/sound/SoundManager.h"
#include "tasks/Task.h"
#include "triggers/ActionViewModel.h"
#include "triggers/ConditionViewModel.h"

namespace tasks {

// Which drawing of the sponsor a view shows.
NAMED_ENUM(CharVariation, Big, Small, Happy, Medium)

// Shows one task and keeps up with it. Every part may be missing. A press is reported upwards as
// "OnTaskClicked", and one on the countdown as "OnTaskBuyTime".
class TaskViewModel : public ui::ViewModelBehavior {
public:
    const TaskRef& Task() const { return _task; }
    void SetTask(const TaskRef& task); // Without one, the view is hidden.

    static const engine::Table kTable;

protected:
    void Init() override;
    void DeInit() override;
    void OnTimerTick() override;

    virtual void Refresh();
    std::string TimeLeft() const; // Returns an empty text unless the task runs against the clock.
    virtual std::string CountdownText() const { return TimeLeft(); } // An empty one hides the countdown.

    TaskRef _task;

private:
    template <class M>
    void RefreshOn();
    void RefreshCountdown();
    void SetTicking(bool isTicking);

    void OnClick();
    void OnBuyTimeClicked();
    void OnToggleFollow(bool follow);

    engine::Handle<engine::Label> _taskTitle, _taskDescription, _taskRedeemText, _providerName;
    engine::Handle<engine::Image> _providerIcon;
    CharVariation _providerVariation{};
    engine::Handle<ui::ProgressButton> _progressButton; // It counts the fulfilled conditions.
    engine::Handle<engine::Object> _fulfilledIcon;
    std::vector<engine::Handle<engine::Object>> _hiddenForOffer;
    engine::Handle<engine::Toggle> _followToggle;
    engine::Handle<triggers::ConditionViewModel> _condition;
    engine::Handle<triggers::ActionViewModel> _action;
    engine::Handle<engine::Object> _countdownArea;
    engine::Handle<engine::Label> _countdownLabel;
    bool _ticks = false; // A clock is heard while it shows a running challenge.

    bool _isTicking = false;
    core::EnsuredService<feedback::ISoundManager> _sounds;
};

}
