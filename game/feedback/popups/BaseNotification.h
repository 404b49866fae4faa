#pragma once

#include "engine/movement/Animator.h"
#include "feedback/popups/NotificationFrame.h"
#include "ui/ViewModelBehavior.h"

#include <string>

namespace feedback {

class PopupManager;

// Base of all popups. One is a .cpp with a hidden class and content/Prefabs/UI/Notifications/CLASS.prefab
// that begins with "< styles/Popup"; what it adds to the frame stands below Body/Panel/More. It is made once
// and shown again and again: ProcessData must set everything anew.
class BaseNotification : public ui::ViewModelBehavior, public INotification {
public:
    std::string PopupType() const { return GetTable().Name; }
    const engine::Ref<INotificationData>& GetData() const override { return _data; }

    // And not answered yet: what it asks may be asked again from then on.
    bool IsOpen() const { return _state == State::Open; }

    // These two last until the popup is opened anew.
    void HideButtons() { _frame->SetButtonsShown(false); }
    void ShowButtons() { _frame->SetButtonsShown(true); }

    // For the manager.
    void Open(PopupManager& manager, const NotificationConfig& config);
    void Hide();

    // The player is done with it: runs its closing action, once, and lets it fade.
    void Close() override;
    void OnClosed(); // it has faded

    static const engine::Table kTable;

protected:
    void OnAwake() override;
    void Init() override;

    virtual void ReadData(INotificationData& data) = 0;

    engine::Handle<NotificationFrame> _frame;
    NotificationDelegate _onClose; // taken from the data by those that have one

private:
    // Answered: a button was pressed, the others are dead.
    enum class State { Hidden, Open, Answered, Closing };

    void Press(const NotificationButton& button);
    bool Run(NotificationDelegate action);

    engine::Handle<PopupManager> _manager;
    engine::Handle<engine::Animator> _animator;
    engine::Ref<INotificationData> _data;
    State _state = State::Hidden;
    int _showing = 0; // counts them
};

// A popup that shows a T.
template <class T>
class AbstractNotification : public BaseNotification {
protected:
    virtual void ProcessData(const T& data) = 0;

private:
    void ReadData(INotificationData& data) final
    {
        const T* const own = dynamic_cast<const T*>(&data);
        if (!own)
            throw engine::InvalidCast(PopupType() + " does not show such data");
        ProcessData(*own);
    }
};

}
